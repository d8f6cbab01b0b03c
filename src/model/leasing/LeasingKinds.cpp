#include "LeasingKinds.h"

namespace {

namespace Row = LeasingKind;
namespace Bit = LeasingFlag;
using Value = LeasingPeriod;
using LeasingKind::mirrorOf;

constexpr LeasingRole Entered = LeasingRole::Entered, EnteredOnce = LeasingRole::EnteredOnce,
                      Computed = LeasingRole::Computed, Mirror = LeasingRole::Mirror, Total = LeasingRole::Total;
constexpr const char16_t *CommissionCaption = u"Комиссионное вознаграждение";

// clang-format off
constexpr LeasingKindInfo kindTable[] = {
    {Row::Agreement, "TLeasingItem", Computed, 0, &Value::withVat},
    {Row::Accrued, "TCountedPayments", Computed, Bit::Main | Bit::SumOfRowsAbove, &Value::accrued,
        u"Начисленные лизинговые платежи"},
    {Row::ToPay, "TPaymentsToPay", Entered, Bit::Main, &Value::toPay, u"Лизинговые платежи к выплате"},
    {Row::VatRate, "TLeasingTaxRate", EnteredOnce, Bit::Main | Bit::Percent, &Value::vatRate, u"Ставка НДС, %"},
    {Row::Vat, "TLeasingTaxValue", Computed, Bit::Main | Bit::Computed, &Value::vat, u"Начисленный НДС"},
    {Row::VatToPay, "TLeasingPayValue", Entered, Bit::Main, &Value::vatToPay, u"НДС к выплате"},

    {Row::Depreciation, "TDepreciationLeasingItem", Computed, 0, &Value::depreciation,
        u"Амортизационные отчисления, причитающиеся лизингодателю"},
    {Row::Cost, "TLeasingObjPriceItem", Computed, Bit::Computed, &Value::cost, u"Стоимость объекта лизинга"},
    {Row::Norm, "TLeasingAmortizationNormItem", Entered, Bit::Percent, &Value::norm, u"Норма амортизации, %"},
    {Row::StartValue, "TLeasingStartPrice", Computed, Bit::Computed | Bit::Hidden, &Value::startValue,
        u"Остаточная стоимость имущества на начало периода"},
    {Row::EndValue, "TLeasingStopPrice", Computed, Bit::Computed | Bit::Hidden, &Value::endValue,
        u"Остаточная стоимость имущества на конец периода"},
    {Row::AverageValue, "TLeasingAveragePrice", Computed, Bit::Computed | Bit::Hidden, &Value::averageValue,
        u"Средняя за период остаточная стоимость имущества"},

    {Row::CreditFee, "TCreditPaymentItem", Computed, 0, &Value::creditFee,
        u"Плата лизингодателю за кредитные ресурсы, использованные им для приобретения имущества по договору лизинга"},
    {Row::BorrowedShare, "TLeasingLoansPartItem", Entered, Bit::Percent, &Value::borrowedShare,
        u"Доля заемных средств в общей стоимости приобретаемого лизингодателем имущества, %"},
    {Row::CreditRate, "TLeasingLoanRate", Entered, Bit::Percent, &Value::creditRate, u"Ставка по кредиту, %"},
    {Row::CreditReturn, "TCreditReturn", Entered, 0, &Value::creditReturn, u"Возврат кредита"},
    {Row::CreditRest, "TCreditRest", Computed, 0, &Value::creditRest,
        u"Остаточная стоимость кредита на начало периода"},

    {Row::CommissionOnCost, "TRewardItemVar2", Computed, 0, &Value::commission, CommissionCaption},
    {Row::CommissionOnAverageValue, "TRewardItemVar1", Computed, 0, &Value::commission, CommissionCaption},
    {Row::CommissionOnEndValue, "TRewardItemVar3", Computed, 0, &Value::commission, CommissionCaption},
    {Row::CommissionRate, "TRewardRateItem", Entered, Bit::Percent | Bit::Hidden, &Value::commissionRate,
        u"Ставка комиссионного вознаграждения, %"},

    {Row::PropertyTax, "TUseTax", Computed, Bit::Main | Bit::PropertyTax, &Value::propertyTax, u"Налог на имущество"},
    {Row::PropertyTaxRate, "TUseTaxRate", Computed, Bit::Percent | Bit::Hidden, &Value::propertyTaxRate,
        u"Ставка налога на имущество, %"},
    {Row::PropertyTaxBase, "TUseTaxBase", Computed, Bit::Hidden, &Value::taxBase, u"Налогооблагаемая база"},

    {Row::Totals, "TSlaveTotalAggr", Total, Bit::Total | Bit::Computed | Bit::Main},
    {Row::TotalWithVat, "TSlaveTotalWithNDS", Total, Bit::Total | Bit::Computed, nullptr,
        u"Лизинговые платежи с учетом НДС"},
    {Row::GrandTotal, "TSlaveGrandTotal", Total, Bit::Total | Bit::Computed, nullptr, u"Платежи нарастающим итогом"},

    {mirrorOf(Row::Cost), "TSlaveObjPriceItem", Mirror, Bit::Computed},
    {mirrorOf(Row::StartValue), "TSlaveStartPrice", Mirror, Bit::Computed},
    {mirrorOf(Row::EndValue), "TSlaveStopPrice", Mirror, Bit::Computed},
    {mirrorOf(Row::AverageValue), "TSlaveAveragePrice", Mirror, Bit::Computed},
    {mirrorOf(Row::CreditRate), "TSlaveLeasingLoanRate", Mirror, Bit::Computed}, // only old files hold it
    {mirrorOf(Row::CommissionRate), "TSlaveRewardRateItem", Mirror, Bit::Percent},

    {Row::Services, "TAdditionalPayments", Computed, Bit::Computed, &Value::services,
        u"Плата за дополнительные услуги лизингодателя"},
    {Row::Insurance, "TUserLeasingItem", Entered, Bit::Service, nullptr, u"Страхование лизингового имущества"},
    {Row::OtherServices, "TUserLeasingItem", Entered, Bit::Service, nullptr, u"Дополнительные услуги"},
};
// clang-format on

int commissionKind(CommissionMethod method)
{
    switch (method) {
    case CommissionMethod::AverageValue: return Row::CommissionOnAverageValue;
    case CommissionMethod::EndValue: return Row::CommissionOnEndValue;
    default: return Row::CommissionOnCost;
    }
}

std::vector<int> kindsOfCreditFee(CreditFeeMethod method)
{
    if (method == CreditFeeMethod::CreditRest)
        return {Row::StartValue, Row::EndValue, Row::AverageValue, Row::CreditReturn, Row::CreditRest, Row::CreditRate};
    return {Row::StartValue, Row::EndValue, Row::AverageValue, Row::BorrowedShare, mirrorOf(Row::StartValue),
        mirrorOf(Row::EndValue), mirrorOf(Row::AverageValue), Row::CreditRate};
}

} // namespace

std::span<const LeasingKindInfo> leasingKinds() { return kindTable; }

const LeasingKindInfo &leasingKind(int kind)
{
    const auto found = std::ranges::find(kindTable, kind, &LeasingKindInfo::kind);
    return found != std::end(kindTable) ? *found : leasingKinds().back();
}

std::vector<int> leasingKindsBelow(int kind, const LeasingTerms &terms)
{
    constexpr int rate = mirrorOf(Row::CommissionRate);
    switch (kind) {
    case Row::Agreement:
        return {Row::Accrued, Row::PropertyTax, Row::ToPay, Row::VatRate, Row::Vat, Row::VatToPay, Row::Totals};
    case Row::Accrued:
        return {
            Row::Depreciation, Row::CreditFee, Row::CommissionRate, commissionKind(terms.commission), Row::Services};
    case Row::Depreciation: return {Row::Cost, Row::Norm};
    case Row::CreditFee: return kindsOfCreditFee(terms.creditFee);
    case Row::CommissionOnCost: return {mirrorOf(Row::Cost), rate};
    case Row::CommissionOnAverageValue:
        return {mirrorOf(Row::StartValue), mirrorOf(Row::EndValue), mirrorOf(Row::AverageValue), rate};
    case Row::CommissionOnEndValue: return {mirrorOf(Row::EndValue), rate};
    case Row::Services: return {Row::Insurance, Row::OtherServices};
    case Row::PropertyTax: return {Row::PropertyTaxRate, Row::PropertyTaxBase};
    case Row::Totals: return {Row::TotalWithVat, Row::GrandTotal};
    default: return {};
    }
}
