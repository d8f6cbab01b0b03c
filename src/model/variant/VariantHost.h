#pragma once

#include "Messages.h"

#include "model/objects/Param.h"

#include <functional>
#include <optional>

class IShell;
class TFamily;
struct TOrgInfoRec;

// What a variant asks of the program that holds it. Tools and tests may hold one without it.
class VariantHost : public CommandTarget {
public:
    virtual IShell &shell() const = 0;

    virtual TFamily *globalFamily(int number) const = 0; // of those that all variants share, 10000 and above
    virtual int GetDateId(QDate date) const = 0; // the edition of the official forms in force on that date; -1: none
    virtual bool GetFinYear_360() const = 0;
    // Answers a HostQuery; empty if unknown.
    virtual std::optional<Param> GetParam(int /*code*/, int /*index*/, int /*extra*/) const { return std::nullopt; }
    std::uint8_t GrowthOptions = 0; // a set of Growth::Option

    std::function<void(const QString &)> OnNotify; // shows a text in the status line; an empty one clears it
    void Notify(const QString &text) const
    {
        if (OnNotify)
            OnNotify(text);
    }

    virtual bool GetEnterpriseInfo(TOrgInfoRec &record) const = 0; // fills it from the register
    // The path for a new attached document; empty: cancelled.
    virtual QString ChooseDocumentFileName(const QString &name) const = 0;
};
