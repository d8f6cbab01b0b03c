#include "PartnerCommands.h"
#include "PartnerTable.h"
#include "PartnerViews.h"
#include "PayForm.h"

#include "model/economy/resources/MaterialCodes.h"
#include "model/partners/CustomerRows.h"
#include "model/partners/SupplierRows.h"
#include "model/plan/assets/AssetCodes.h"
#include "model/session/ViewKinds.h"
#include "model/session/ViewManager.h"
#include "ui/economy/EcoTables.h"

using namespace Qt::StringLiterals;

// The windows of customs payments and excise.

namespace {

// A window that is bound to a partner's row, and is named after what that partner buys or delivers.
class CustomsForm : public TfmPayForm {
public:
    using TfmPayForm::TfmPayForm;

protected:
    QString GetShortTitle() const override { return u"Тамож.платежи"_s; }
    QString GetTitlePrefix() const override
    {
        return GetViewItem() ? partnerRow(*GetViewItem()).owner()->GetName() : QString();
    }
};

CodeLine payLine(const TVyrItem &row, const QString &caption, int code)
{
    return {caption, code, row.CanStoreValue(1, code)};
}

CodeLine importVatLine() { return {u"НДС, уплачиваемый органам таможенного оформления"_s, SupplierCode::ImportVat}; }

CodeLine importExciseLine(const TVyrItem &supplier)
{
    return payLine(supplier, u"Акцизы, уплачиваемые органам таможенного оформления"_s, SupplierCode::ImportExcise);
}

class TProductExportPayForm : public CustomsForm {
public:
    using CustomsForm::CustomsForm;
    QString GetShortTitle() const override { return u"Тамож.пошлины"_s; }
    TableSpec describe(const ViewContext &c) const override
    {
        return itemCodes(*c.item, {payLine(*c.item, u"Вывозные таможенные пошлины"_s, CustomerCode::ExportDuty)});
    }
};

// The duty is the only payment on a sale of goods, and only exports have it.
class TfmSalePayForm final : public TProductExportPayForm {
public:
    using TProductExportPayForm::TProductExportPayForm;
    TableSpec describe(const ViewContext &c) const override
    {
        return partnerRow(*c.item).isForeign() ? TProductExportPayForm::describe(c) : itemCodes(*c.item, {});
    }
};

class TfmBuyPayForm final : public CustomsForm {
public:
    using CustomsForm::CustomsForm;
    QString GetShortTitle() const override { return u"Ввоз.тамож.платежи"_s; }
    TableSpec describe(const ViewContext &c) const override
    {
        std::vector lines = {payLine(*c.item, u"Ввозные таможенные платежи"_s, SupplierCode::CustomsDuty)};
        if (partnerRow(*c.item).HasExcise())
            lines.push_back(importExciseLine(*c.item));
        lines.push_back(importVatLine());
        return itemCodes(*c.item, lines);
    }
};

class TMatResCustomPayForm final : public CustomsForm {
public:
    using CustomsForm::CustomsForm;
    QString check() const override
    {
        return u"Планируемые суммы импортных таможенных платежей по материальным ресурсам"_s;
    }
    TableSpec describe(const ViewContext &c) const override
    {
        std::vector lines = {payLine(*c.item, u"Ввозные сборы за таможенное оформление"_s, SupplierCode::CustomsFee),
            payLine(*c.item, u"Ввозные таможенные пошлины"_s, SupplierCode::CustomsDuty), importVatLine()};
        if (partnerRow(*c.item).HasExcise())
            lines.push_back(importExciseLine(*c.item));
        return itemCodes(*c.item, lines, CodeLine{u"Ввозные таможенные платежи, всего"_s, SupplierCode::Customs});
    }
};

class TInvestCustomPayForm final : public CustomsForm {
public:
    using CustomsForm::CustomsForm;
    QString check() const override { return u"Планируемые суммы импортных таможенных платежей по ОС"_s; }
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = itemCodes(*c.item,
            {{u"Ввозные сборы за таможенное оформление"_s, InvestCode::CustomsFees},
                {u"Ввозные таможенные пошлины"_s, InvestCode::CustomsDuty},
                {u"НДС, уплачиваемый органам таможенного оформления"_s, InvestCode::ImportVat}},
            CodeLine{u"Ввозные таможенные платежи, всего"_s, InvestCode::Customs});
        for (RowRule &line : t.rows)
            line.editable = storable;
        return t;
    }
};

// The excise of one product, resource or kind of goods, by its partners.
class TPartnerExciseForm : public TfmPayForm {
public:
    using TfmPayForm::TfmPayForm;

    QString GetViewName() const override
    {
        const QString what = GetProject().GetEntType() == Activity::Trade ? u"товару"_s : ownerWord();
        return u"%1 %2 \"%3\""_s.arg(baseName(), what, GetTitlePrefix());
    }

protected:
    virtual QString ownerWord() const = 0;

    static TableSpec exciseTable(TVyrItem &owner, int code)
    {
        TableSpec t = itemCodes(owner, {});
        t.columns.front().code = code;
        t.look = partnerLook(owner);
        return t;
    }
};

class TfmCustomerExciseForm final : public TPartnerExciseForm {
public:
    using TPartnerExciseForm::TPartnerExciseForm;
    QString ownerWord() const override { return u"продукции"_s; }
    QString GetShortTitle() const override { return u"Акцизы получ"_s; }
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = exciseTable(*c.item, CustomerCode::Excise);
        t.head->codes.clear();
        for (TCustomerItem *row : partnerLinksOf(*c.item, RowGroup::Customers)->rows())
            t.rows.push_back(totalLine(*row));
        return t;
    }
};

// The excise of an import is shown, but entered with the customs payments.
class TfmSupplierExciseForm final : public TPartnerExciseForm {
public:
    using TPartnerExciseForm::TPartnerExciseForm;
    QString ownerWord() const override { return u"ресурсу"_s; }
    QString GetShortTitle() const override { return u"Акцизы уплач"_s; }
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = exciseTable(*c.item, SupplierCode::Excise);
        for (TCustomerItem *row : partnerLinksOf(*c.item, RowGroup::Suppliers)->rows()) {
            RowRule &line = t.rows.emplace_back(totalLine(*row));
            if (row->isForeign()) {
                line.caption = row->GetName() + u" (т)"_s;
                line.codes = {SupplierCode::ImportExcise};
                line.editable = never;
            }
        }
        return t;
    }
};

// The excise in the stock of a resource and in its movements. It is entered here while there is only one supplier.
class TMatResExciseForm final : public TfmPayForm {
public:
    using TfmPayForm::TfmPayForm;
    QString check() const override { return u"Планируемые суммы акцизных платежей по материальным ресурсам"_s; }
    TableSpec describe(const ViewContext &c) const override
    {
        TableSpec t = itemCodes(*c.item,
            {{u"Сумма акцизов, приходящаяся на остаток ресурса на начало"_s, Material::ExciseInStock},
                {u"Сумма акцизов, уплаченная поставщикам при приобретении ресурса"_s, Material::ExciseToSuppliers},
                {u"Сумма акцизов, уплаченная органам таможенного оформления"_s, Material::ImportExcise},
                {u"Сумма акцизов, приходящаяся на ресурс, списанный на производство"_s, Material::ExciseUsed},
                {u"Сумма акцизов, приходящаяся на реализованный ресурс"_s, Material::ExciseSold}},
            CodeLine{u"Сумма акцизов, приходящаяся на остаток ресурса на конец периода"_s, Material::ExciseInStock});
        RowRule &opening = t.rows[0], &paid = t.rows[1];
        opening.shift = -1;
        opening.magnitude = true;
        paid.magnitude = [](const TVyrItem &supplier,
                             const Cell &cell) { // which pays excise back on what it takes back
            return supplier.GetData(cell.period, SupplierCode::Sum) >= Fixed();
        };

        TCustomerItem *supplier = partnerLinksOf(*c.item, RowGroup::Suppliers)->only();
        if (supplier && supplier->HasExcise()) {
            opening.editable = [](const TVyrItem &row, const Cell &cell) {
                return cell.period == 0 && row.GetData(0, Material::StockSum) != Fixed();
            };
            paid.from = supplier;
            paid.editable = storable;
        }
        const auto bySupplier = [](TPrimaryGridForm &form) {
            form.ViewLink()->ShowItemView(View::SupplierExcise, *form.GetViewItem());
        };
        t.buttons << ViewButton{.text = u"Поставщики"_s, .hint = u"Акцизы по поставщикам"_s, .run = bySupplier};
        return t;
    }
};

} // namespace

void registerPayViews()
{
    RegisterViewClass<TProductExportPayForm>(View::ProductExportDuties);
    RegisterViewClass<TfmSalePayForm>(View::GoodsSalePayments);
    RegisterViewClass<TfmBuyPayForm>(View::GoodsCustoms);
    RegisterViewClass<TMatResCustomPayForm>(View::MaterialCustoms);
    RegisterViewClass<TInvestCustomPayForm>(View::AssetCustoms);
    RegisterViewClass<TfmCustomerExciseForm>(View::CustomerExcise);
    RegisterViewClass<TfmSupplierExciseForm>(View::SupplierExcise);
    RegisterViewClass<TMatResExciseForm>(View::MaterialExcise);
}
