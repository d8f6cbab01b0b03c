#pragma once

#include <QString>

// What an enterprise does. It decides which data, windows and words its variants have.
namespace Activity {

enum Kind : int { Mixed = 0, Production = 1, Trade = 2, Services = 3, Agriculture = 4, Other = 7, SimplifiedTax = 8 };

QString name(int kind); // empty for an unknown one

int toStored(int kind); // converts to the code used in files and ProjectCreateStruct
int fromStored(int code);

} // namespace Activity

// Sets of activities as bit masks. Tables use them to say which variants have a family or a command.
namespace Activities {

inline constexpr unsigned None = 0, Production = 1u << Activity::Production, Trade = 1u << Activity::Trade,
                          Services = 1u << Activity::Services, Agriculture = 1u << Activity::Agriculture,
                          Other = 1u << Activity::Other, SimplifiedTax = 1u << Activity::SimplifiedTax;
inline constexpr unsigned Usual = Production | Trade | Services | Agriculture | Other, All = Usual | SimplifiedTax;

unsigned of(int kind, bool isFact); // the bit of a variant; plans know no simplified tax

} // namespace Activities
