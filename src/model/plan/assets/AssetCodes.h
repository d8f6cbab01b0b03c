#pragma once

#include <cstdint>

// Value codes of a fixed asset and of a group of them. All are money unless a unit is named.
namespace AssetCode {

enum Code {
    Depreciation = 0, // charged in the period
    Cost = 1, // initial cost of what is in operation; period 0: at the start of planning
    Rate = 2, // of depreciation: per cent of the cost for one period
    Wear = 3, // accumulated depreciation at the end of the period; period 0: at the start of planning
    Residual = 4, // cost less wear
    SaleProceeds = 5, // without VAT
    SoldCost = 6, // initial cost of what is sold
    SoldWear = 7, // its wear
    DepreciationToo = 11, // of an asset of the start; new assets and groups answer InvestCode::OtherCosts instead
    WriteOffBase = 15, // agricultural tax: what may be written off
    WriteOff = 16, // agricultural tax: counted as an expense of the period
    WriteOffPercent = 17, // the same in per cent of the base
    VatWriteOff = 18, // the VAT that goes with it
    Restored = 19, // written off earlier and taxed after all, because the asset is sold too soon
    NetSoldCost = 20, // SoldCost without the VAT and the interest in it
    SaleResult = 60, // proceeds less the residual value of what is sold
    DeductedInterest = 97, // within the charge and the value of what is sold: the profit tax had it when it was paid
    Charge = 98, // what an asset answers as Depreciation: an entered amount, as far as so much was left
    TaxableResult = 99, // the same, as the profit tax asks for it
};

} // namespace AssetCode

// Value codes of an investment, of the total of investments, and of one supplier. All are money.
// A new asset and a group of assets answer Acquisition to Commissioned, Customs and the two entries too.
namespace InvestCode {

enum Code {
    Invested = 5, // acquisition and other costs of the period, without VAT
    Costs = 6, // the same
    VatBase = 8, // of what is put into operation in the period: its costs and customs duty
    Acquisition = 10, // the price paid in the period
    OtherCosts = 11, // that add to the value: delivery, mounting
    Unfinished = 12, // spent on objects that are not in operation yet; period 0: at the start of planning
    Commissioned = 14, // initial cost put into operation in the period, with customs and interest
    OwnAcquisition = 21, // in the supplier's currency
    OwnOtherCosts = 22, // in the supplier's currency
    Accumulated = 23, // all costs so far, once the object is in operation
    ImportVat = 24, // paid at the customs
    Customs = 25, // duty and fees; a supplier adds the import VAT
    CustomsDuty = 26, // the total of investments adds the fees
    CustomsFees = 27, // 0 in the total
    CommissionedVat = 28, // VAT on VatBase: deductible in this period
    AcquisitionEntry = 50, // Acquisition, entered through to the only supplier
    OtherCostsEntry = 51, // the same for OtherCosts
    PaymentBase = 70, // of a supplier: what its payment terms apply to; land has none
    DomesticVat = 71, // VAT on Domestic; an investment answers it when it is put into operation
    Domestic = 72, // bought without import
    ShownCosts = 204, // Costs of the displayed period that ends here
};

} // namespace InvestCode

// What the flags of an asset and of its investment mean, besides those of EcoFlag.h.
namespace AssetFlag {

enum Element {
    AutoWriteOff = 13, // agricultural tax: the schedule is worked out, not entered
    Tangible = 22, // put into operation at once, and may be sold; neither land nor intangible assets are
    Depreciable = 23, // all but land
    Land = 24,
    DepreciationEntered = 39, // the rate follows from the amount, not the amount from the rate
};

} // namespace AssetFlag

// What an asset is used for: bits of a word that files hold beside its flags.
namespace AssetUse {

enum Bit : std::uint32_t {
    MainProduction = 0x400,
    OtherActivity = 0x800,
    AnyOtherActivity = 0x3800, // older files tell three kinds apart
    Sale = 0x4000, // its sale is planned
};

} // namespace AssetUse

// Where an asset comes from: the group number of its row. An investment has the numbers of its asset.
namespace AssetOrigin {

enum Group : std::int16_t {
    Unfinished = 0, // under construction at the start of planning
    Planned = 4096, // bought or built in the plan
    Existing = 8192, // in operation at the start of planning; the groups of assets have this number too
};

} // namespace AssetOrigin
