#include "AssetDialogs.h"

#include "base/periods/PeriodCaption.h"
#include "base/text/Words.h"
#include "model/plan/assets/NewFundsItem.h"
#include "ui/economy/DialogSections.h"

#include <QCheckBox>
#include <QComboBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QSpinBox>

using namespace Qt::StringLiterals;

namespace {

constexpr int AssetDialogHelp = 94148;

const TCustomFundsItem &fundsRow(const TVyrItem &row) { return static_cast<const TCustomFundsItem &>(row); }

class AssetGroupName final : public DialogSection {
public:
    void addTo(Fields &fields) override { fields.shown(u"Группа:"_s, edit().parent->GetName()); }
};

// What a row is used for; at least one use must be ticked. `locked` are the uses that can't be changed.
class AssetUseSection final : public DialogSection {
public:
    AssetUseSection(const QString &heading, std::uint32_t locked, bool offersSale) :
        m_heading(heading), m_locked(locked), m_offersSale(offersSale)
    {
    }

    void addTo(Fields &fields) override
    {
        fields.heading(m_heading);
        fields.check(u"&основное производство"_s, m_main)->setDisabled(m_locked & AssetUse::MainProduction);
        fields.check(u"&прочая деятельность"_s, m_other)->setDisabled(m_locked & AssetUse::OtherActivity);
        if (!m_offersSale)
            return;
        fields.gap();
        fields.check(u"&Реализация объекта"_s, m_sale);
    }
    void load(const ItemParams &) override
    {
        const std::uint32_t use = fundsRow(edit().restored ? *edit().restored : edit().pattern()).UsageFlags();
        m_otherKinds = use & AssetUse::AnyOtherActivity;
        m_main = use & AssetUse::MainProduction;
        m_other = m_otherKinds != 0;
        m_sale = use & AssetUse::Sale;
    }
    bool isComplete() const override { return m_main || m_other; }
    QString question() const override
    {
        const auto *asset = dynamic_cast<const TFundsItem *>(edit().row);
        const bool dropsSale = asset && asset->isForSale() && !m_sale && hasSale(*asset);
        return dropsSale ? u"Данные о реализации объекта \"%1\" будут удалены."_s.arg(asset->GetName()) : QString();
    }
    void apply(TVyrItem &row) const override
    {
        std::uint32_t use = 0;
        if (m_main)
            use |= AssetUse::MainProduction;
        if (m_other)
            use |= m_otherKinds != 0 ? m_otherKinds : std::uint32_t(AssetUse::OtherActivity);
        if (m_sale)
            use |= AssetUse::Sale;
        static_cast<TCustomFundsItem &>(row).SetUsageFlags(use);
    }

private:
    static bool hasSale(const TFundsItem &asset)
    {
        for (int period = 1; period <= asset.lastPeriod(); ++period) {
            if (asset.GetData(period, AssetCode::SaleProceeds) != Fixed()
                || asset.GetData(period, AssetCode::SoldCost) != Fixed())
                return true;
        }
        return false;
    }

    const QString m_heading;
    const std::uint32_t m_locked;
    const bool m_offersSale;
    std::uint32_t m_otherKinds = 0;
    bool m_main = false, m_other = false, m_sale = false;
};

// A life below a year, which only a file can bring, is shown and kept as it is.
class UsefulLifeSection final : public DialogSection {
public:
    void addTo(Fields &fields) override
    {
        constexpr int MostYears = 999;
        m_atFirst = edit().isNew() ? 12 : fundsRow(*edit().row).UsefulLife();
        m_years->setRange(m_atFirst < 12 ? 0 : 1, MostYears);
        m_years->setValue(m_atFirst / 12);
        m_months->setRange(0, 11);
        m_months->setValue(m_atFirst % 12);
        auto *both = new QWidget;
        auto *layout = new QHBoxLayout(both);
        layout->setContentsMargins({});
        for (QSpinBox *box : {m_years, m_months}) {
            layout->addWidget(box);
            QObject::connect(box, &QSpinBox::valueChanged, &fields, &Fields::edited);
            const auto *text = box->findChild<QLineEdit *>();
            const auto leaveUnit = [box, text] { // a click beside the number leads there, a double click marks it
                const qsizetype digits = box->cleanText().size();
                if (text->hasSelectedText() ? text->selectionStart() >= digits : text->cursorPosition() > digits)
                    box->selectAll();
            };
            QObject::connect(text, &QLineEdit::selectionChanged, box, leaveUnit);
            QObject::connect(text, &QLineEdit::cursorPositionChanged, box, leaveUnit);
        }
        fields.add(u"&Срок полезного использования:"_s, both)->setBuddy(m_years);
    }
    void update() override
    {
        showUnit(*m_years, pluralForm(m_years->value(), u" год"_s, u" года"_s, u" лет"_s));
        showUnit(*m_months, pluralForm(m_months->value(), u" месяц"_s, u" месяца"_s, u" месяцев"_s));
    }
    bool isComplete() const override { return life() > 0 || m_atFirst == 0; }
    QString question() const override
    {
        const QString text =
            u"Период использования объекта \"%1\" изменен. Это приведет к пересчету ставок амортизации и величины "
            "амортизационных отчислений. Ранее занесенные данные по амортизации, если они были введены вручную, "
            "будут потеряны. Продолжить?"_s;
        return life() == m_atFirst ? QString() : text.arg(edit().row->GetName());
    }
    bool asksAnyway() const override // once it depreciates
    {
        const auto *bought = dynamic_cast<const TNewFundsItem *>(edit().row);
        return bought ? bought->commissionPeriod() > 0 : edit().row->GetData(1, AssetCode::Depreciation) > Fixed();
    }
    void apply(TVyrItem &row) const override { static_cast<TFundsItem &>(row).SetUsefulLife(life()); }

private:
    int life() const { return m_years->value() * 12 + m_months->value(); }
    static void showUnit(QSpinBox &box, const QString &unit)
    {
        if (box.suffix() != unit)
            box.setSuffix(unit);
    }

    QSpinBox *const m_years = new QSpinBox, *const m_months = new QSpinBox;
    int m_atFirst = 0;
};

// A plot of the start has been owned all along; a new one is, unless the user says otherwise, from the first period.
class LandSection final : public DialogSection {
public:
    explicit LandSection(bool isBought) : m_isBought(isBought) { }

    void addTo(Fields &fields) override
    {
        const auto *plot = static_cast<const TFundsItem *>(edit().row);
        m_value = m_known = plot ? plot->GetCadastralValue() : Fixed();
        m_period = m_periodShown = plot ? plot->landPeriod() : int(m_isBought);
        const QString unit = edit().variant().GetMoneyUnitCaption();
        m_field = fields.number(u"&Кадастровая стоимость, %1:"_s.arg(unit), m_value);
        m_field->setMin(Fixed());
        m_field->setScale(double(edit().variant().GetScaleValue()));

        const TDateManager &periods = edit().variant().periods();
        QList<Fields::Option> dates = {{0, {}}};
        for (int period = 1; m_isBought && period <= periods.lastIndex(); ++period)
            dates.append({period, PeriodCaption(periods.kind(), periods.GetDate(period))});
        fields.choice(u"Наступление права со&бственности с:"_s, m_period, dates)->setEnabled(m_isBought);
    }
    // The first year of another date may have a value of its own, which then stands here, whatever was typed before.
    void update() override
    {
        const auto *plot = dynamic_cast<const TNewFundsItem *>(edit().row);
        if (!plot || std::exchange(m_periodShown, m_period) == m_period)
            return;
        const Fixed before = std::exchange(m_known, plot->cadastralValueFrom(m_period));
        if (m_known != before)
            m_field->setValue(m_value = m_known);
    }
    void apply(TVyrItem &row) const override
    {
        auto &plot = static_cast<TFundsItem &>(row);
        if (m_isBought)
            static_cast<TNewFundsItem &>(plot).SetLandPeriod(m_period);
        plot.SetCadastralValue(m_value);
    }

private:
    const bool m_isBought;
    Fixed m_value, m_known; // what the plot has from that period on
    int m_period = 0, m_periodShown = 0;
    TNumInp *m_field = nullptr;
};

// The two uses that a word of uses holds.
std::uint32_t usesIn(std::uint32_t use)
{
    return (use & AssetUse::MainProduction)
        | ((use & AssetUse::AnyOtherActivity) != 0 ? std::uint32_t(AssetUse::OtherActivity) : 0);
}

} // namespace

// An asset can have no use that its group lacks.
DialogSpec assetDialog(const ItemEdit &edit, AssetOrigin::Group origin)
{
    const TCustomFundsItem &pattern = fundsRow(edit.pattern());
    const std::uint32_t offered = usesIn(fundsRow(*edit.parent).UsageFlags() | pattern.UsageFlags());
    const bool offersSale = pattern.HasEcoFlag(AssetFlag::Tangible) && edit.variant().GetEntType() != Activity::Other;
    return {.caption = edit.isNew() ? u"Добавление статьи ОС"_s : u"Изменение характеристик объекта"_s,
        .sections = {std::make_shared<AssetGroupName>(), nameSection(u"&Название объекта:"_s),
            pattern.isLand() ? Section(std::make_shared<LandSection>(origin != AssetOrigin::Existing))
                             : std::make_shared<UsefulLifeSection>(),
            std::make_shared<AssetUseSection>(u"Использование объекта"_s, ~offered, offersSale)},
        .helpTopic = AssetDialogHelp,
        .worksOutRow = true};
}

// A group keeps the uses that its assets have.
DialogSpec assetGroupDialog(const ItemEdit &edit)
{
    const auto *group = static_cast<const TSubTotalFundsItem *>(edit.row);
    const std::uint32_t kept = group ? usesIn(group->usesBelow()) & usesIn(group->UsageFlags()) : 0;
    return {.caption =
                group ? u"Изменение характеристик группы основных средств"_s : u"Добавление группы основных средств"_s,
        .sections = {nameSection(u"&Название группы:"_s, &TVyrItem::CanRename),
            std::make_shared<AssetUseSection>(u"Использование"_s, kept, false)},
        .helpTopic = AssetDialogHelp};
}
