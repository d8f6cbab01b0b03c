#include "ByItself.h"

#include "base/libraries/Brennik.h"
#include "base/libraries/EntryPoint.h"
#include "base/libraries/OrgInfoRec.h"

using namespace Qt::StringLiterals;

// registers_window customers|choose|enterprises|enterprise [fact] [empty] [many] [dark]

namespace {

TPartnersList partners(const QStringList &wishes)
{
    TPartnersList list;
    list.Add({.ID = 0, .Name = u"Прочие контрагенты"_s, .Status = 0x3E});
    if (!wishes.contains(u"empty"_s)) {
        list.Add({.ID = 1, .Name = u"Алмаз"_s, .Status = 2, .UseCount = {1}});
        list.Add({.ID = 2, .Name = u"Береза"_s, .INN = u"7701234567"_s, .Status = 6});
        list.Add({.ID = 3, .Name = u"Вега"_s, .Status = 2});
        list.Add({.ID = 4,
            .Name = u"Общество с ограниченной ответственностью \"Северо-Западная Строительная Компания\""_s,
            .Status = 28});
    }
    for (int id = 5; wishes.contains(u"many"_s) && id < 2000; ++id)
        list.Add({.ID = id, .Name = u"Покупатель %1"_s.arg(id), .Status = 2});
    return list;
}

void show(QMainWindow &window, const QStringList &wishes, QTextStream &out)
{
    TPartnersList list = partners(wishes);
    entryPoint<decltype(InitDLL)>(u"Brennik"_s, "InitDLL")(&window, "");
    if (wishes.first().startsWith(u"enterprise"_s)) {
        TOrgInfoRec record{
            .ButtonMask = std::uint8_t(wishes.first() == u"enterprise" ? 0x66 : 0x06), .HostWnd = &window};
        out << entryPoint<decltype(OrgsManager)>(u"Pelmora"_s, "OrgsManager")(&record);
        out << ' ' << record.EntNum.value_or(0) << ' ' << record.EntName << ' ' << record.OptionLetters << '\n';
    } else if (wishes.contains(u"choose"_s)) {
        TSelectCustomersForItem request;
        request.PartnerList = &list;
        request.ItemName = u"Кирпич"_s;
        request.ItemEntType = 1;
        RecordList chosen{{.LinkID = 7, .PartnerID = 0, .PartnerName = u"Прочие покупатели"_s}};
        out << entryPoint<decltype(SelectCustomersToItem)>(u"Brennik"_s, "SelectCustomersToItem")(&request, 0, &chosen)
            << '\n';
        for (const TPartnerSelRec &record : chosen)
            out << record.LinkID << ' ' << record.PartnerID << ' ' << record.PartnerName << '\n';
    } else {
        TSelectCustomers request{.EntNum = 1, .VarNum = 1, .EntType = 1, .PartnerList = &list};
        out << entryPoint<decltype(ChoiceCustomers)>(u"Brennik"_s, "ChoiceCustomers")(
            &request, 0, wishes.contains(u"fact"_s))
            << '\n';
        for (int index = 0; index < std::min(list.Count(), 20); ++index)
            out << list.Items(index).ID << ' ' << list.Items(index).Name << ' ' << list.Items(index).Status << '\n';
    }
}

} // namespace

int main(int argc, char **argv) { return showByItself(argc, argv, show); }
