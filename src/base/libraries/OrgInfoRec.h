#pragma once

#include <QString>

#include <cstdint>
#include <optional>

class QWidget;

inline constexpr int HighestEnterpriseNumber = 1'000'000'000; // leaves room for new ones

// Details of an enterprise that a variant keeps besides its codes.
struct TOrgExtInfo {
    QString fullTitle, factAddress, legalAddress, postAddress, boss, accountant, bossPhone, accountantPhone, email,
        okato, okved, webSite;
};

// The details in the order of their query indices, counted from 1.
inline constexpr QString TOrgExtInfo::*orgDetails[] = {
    &TOrgExtInfo::fullTitle,
    &TOrgExtInfo::factAddress,
    &TOrgExtInfo::legalAddress,
    &TOrgExtInfo::postAddress,
    &TOrgExtInfo::boss,
    &TOrgExtInfo::bossPhone,
    &TOrgExtInfo::accountant,
    &TOrgExtInfo::accountantPhone,
    &TOrgExtInfo::email,
    &TOrgExtInfo::okato,
    &TOrgExtInfo::okved,
    &TOrgExtInfo::webSite,
};

// An enterprise as it is passed between the program and the register library.
struct TOrgInfoRec {
    enum Button : std::uint8_t {
        HideHelp = 1,
        HideOpen = 2,
        HideCreate = 4,
        HideAdd = 8,
        HideChange = 16,
        HideDelete = 32,
        Select = 64
    };

    std::optional<int> EntNum = {};
    QString DlgCaption = {}; // empty: the dialog's own
    std::uint8_t ButtonMask = 0;
    QWidget *HostWnd = nullptr; // owner of the dialogs
    QString EntName = {}, INN = {}, KPP = {}, OKPO = {}, OGRN = {}, OKVED = {};
    int OKVEDID = 0; // passed through unchanged
    int CodeOKFS = 0, CodeOKOPF = 0;
    QString OKFSTitle = {}, OKOPFTitle = {};
    QString OptionLetters = {}; // "D" comes back when enterprises were deleted
    bool Confirmed = false;
    TOrgExtInfo *ExtInfo = nullptr; // filled if not null
};

// Exports of the library Pelmora. They answer -1 for success, else 0.
extern "C" {
Q_DECL_EXPORT std::int32_t OrgsManager(TOrgInfoRec *record);
Q_DECL_EXPORT std::int32_t GetEnterpriseInfo(TOrgInfoRec *record); // opens no dialog
Q_DECL_EXPORT std::int32_t CreateOrg(TOrgInfoRec *record);
}
