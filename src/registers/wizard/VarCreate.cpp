#include "VarCreate.h"

#include "OkvedEdDlg.h"
#include "VariantLists.h"

#include "widgets/MsgUtils.h"

#include <QComboBox>

#include <cmath>

using namespace Qt::StringLiterals;
using P = ProjectCreateStruct;

namespace {

constexpr int ScaleOfThousands = 3; // a power of ten

// A project may still become a plan, all else is settled when the variant is made.
VariantLists::Options kinds(WizardMode mode, int current)
{
    const VariantLists::Options all{{P::FactVariant, u"По факту"_s}, {P::Plan, u"Плановый вариант"_s},
        {P::OperatingEnterpriseProject, u"Инвестиционный проект действующего предприятия"_s},
        {P::NewEnterpriseProject, u"Инвестиционный проект нового предприятия"_s},
        {P::StrategicPlan, u"Стратегический план"_s}};
    const bool isProject = current == P::OperatingEnterpriseProject || current == P::NewEnterpriseProject;
    VariantLists::Options offered;
    for (const Fields::Option &kind : all) {
        if (kind.id == current
            || (mode == WizardMode::Create ? kind.id != P::StrategicPlan : isProject && kind.id == P::Plan))
            offered.append(kind);
    }
    return offered;
}

} // namespace

TpgVarCreate::TpgVarCreate(ProjectCreateStruct &params, WizardMode mode) :
    m_params(params), m_mode(mode), m_enterprise(new PickEdit)
{
    const bool isNew = mode == WizardMode::Create;
    if (isNew) {
        m_params.PrjName.clear();
        m_params.EntType = P::Production;
        m_params.CurrencyID = Currency::Rouble;
        m_params.ScaleID = ScaleOfThousands;
    }
    if (!isEnterpriseKnown() && m_params.EntNum > 0) {
        TOrgInfoRec enterprise{.EntNum = m_params.EntNum};
        if (GetEnterpriseInfo(&enterprise))
            take(enterprise);
    }

    add(u"Пр&едприятие:"_s, m_enterprise);
    m_enterprise->setEnabled(isNew);
    m_enterprise->setHint(u"Выбор предприятия ..."_s);
    connect(m_enterprise, &PickEdit::asked, this, [this] { guarded([this] { chooseEnterprise(); }); });
    m_name = text(u"Название &варианта:"_s, m_params.PrjName, P::LongestPrjName);
    gap();
    const VariantLists::Options offered = kinds(mode, m_params.PlanKind);
    choice(u"&Тип варианта:"_s, m_params.PlanKind, offered)->setEnabled(offered.size() > 1);
    m_activity = choice(u"Вид де&ятельности:"_s, m_params.EntType, {});
    m_activity->setEnabled(isNew);
    picked(
        u"О&КВЭД:"_s, m_params.CodeOKVED, [this](const QString &code) { return m_classifier.describe(code); },
        [this](QString &code) { return chooseActivityCode(code); })
        ->setHint(u"Задание кода по ОКВЭД..."_s);
    heading(u"Денежная единица"_s);
    choice(u"Вал&юта:"_s, m_params.CurrencyID, VariantLists::currencies(m_params.CurrencyID))->setEnabled(isNew);
    choice(u"&Масштаб:"_s, m_params.ScaleID, VariantLists::scales(), Beside);
    setWidths(1, 1);
    showEnterprise();
}

void TpgVarCreate::chooseEnterprise()
{
    TOrgInfoRec request{.EntNum = m_params.EntNum, .DlgCaption = u"Выберите предприятие"_s, .HostWnd = window()};
    request.ButtonMask = TOrgInfoRec::HideOpen | TOrgInfoRec::HideCreate | TOrgInfoRec::HideChange
        | TOrgInfoRec::HideDelete | TOrgInfoRec::Select;
    if (!OrgsManager(&request))
        return;
    m_name->setFocus();
    if (isEnterpriseKnown() && request.EntNum == m_params.EntNum)
        return;
    take(request);
    showEnterprise();
    refresh();
    Q_EMIT edited();
}

bool TpgVarCreate::chooseActivityCode(QString &code)
{
    const auto chosen = TOkvedEdDlg::Execute(Classifier::Okved, code, window());
    if (chosen)
        code = chosen->code;
    return chosen.has_value();
}

void TpgVarCreate::take(const TOrgInfoRec &enterprise)
{
    m_params.EntNum = enterprise.EntNum;
    m_params.EntName = enterprise.EntName;
    m_params.CodeINN = enterprise.INN;
    m_params.CodeOKPO = enterprise.OKPO;
    m_params.CodeKPP = enterprise.KPP;
    m_params.CodeOGRN = enterprise.OGRN;
    m_params.CodeOKFS = enterprise.CodeOKFS;
    m_params.CodeOKOPF = enterprise.CodeOKOPF;
    m_params.OKFSTitle = enterprise.OKFSTitle;
    m_params.OKOPFTitle = enterprise.OKOPFTitle;
    if (m_mode == WizardMode::Change) // the variant's activity is its own
        return;
    m_params.CodeOKVED = enterprise.OKVED;
    const int before = std::exchange(m_suggestedActivity, TdmInput::suggestedActivity(enterprise.OKVED));
    if (m_params.EntType == before) // else the user has picked another one
        m_params.EntType = m_suggestedActivity;
}

void TpgVarCreate::showEnterprise() { m_enterprise->show(m_params.EntName); }

void TpgVarCreate::updateControls()
{
    m_params.IsFact = m_params.PlanKind == P::FactVariant;
    if (m_mode == WizardMode::Create && !m_params.IsFact && m_params.EntType == P::SimplifiedTaxation)
        m_params.EntType = m_suggestedActivity = P::Production;
    setOptions(m_activity, VariantLists::activities(m_params.IsFact, m_params.EntType));
    m_activity->setCurrentIndex(m_activity->findData(m_params.EntType));
}

QWidget *TpgVarCreate::firstField()
{
    return isEnterpriseKnown() || m_mode == WizardMode::Change ? static_cast<QWidget *>(m_name) : m_enterprise;
}

TwndWizardPage::Obstacle TpgVarCreate::obstacle() const
{
    if (!isEnterpriseKnown() && m_mode == WizardMode::Create)
        return {u"Выберите предприятие: начните набирать его название или нажмите пробел."_s};
    if (m_params.PrjName.trimmed().isEmpty())
        return {u"Введите название варианта."_s};
    return {};
}

void TpgVarCreate::Store()
{
    m_params.PrjName = m_params.PrjName.trimmed();
    m_params.OKVEDID = 0;
    m_params.CurrencyRateKind = -1;
    m_params.ScaleValue = std::pow(10.0, m_params.ScaleID);
    if (m_mode == WizardMode::Create)
        m_params.VarNum.reset();
    if (m_params.PlanKind == P::Plan || m_params.PlanKind == P::NewEnterpriseProject)
        m_params.BaseVarNum.reset();
}

QString TpgVarCreate::helpTopic() const
{
    constexpr int CreateTopic = 10293, ChangeTopic = 10190;
    return QString::number(m_mode == WizardMode::Create ? CreateTopic : ChangeTopic);
}
