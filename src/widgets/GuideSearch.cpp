#include "GuideSearch.h"

#include "ListView.h"
#include "MsgUtils.h"

#include "base/settings/IniFile.h"
#include "base/settings/SettingsFolder.h"

#include <QApplication>
#include <QComboBox>
#include <QHBoxLayout>
#include <QLineEdit>
#include <QMenu>
#include <QPushButton>
#include <QValidator>

using namespace Qt::StringLiterals;

namespace {

constexpr int LongestHistory = 10;
const QString searchFieldKey = u"SearchField"_s, searchMatchKey = u"SearchIndex"_s;
const QString codeHistoryKey = u"CodeSearch_"_s, titleHistoryKey = u"TitleSearch_"_s;

QString withoutDots(QString code) { return code.remove(u'.'); }

QStringList readHistory(const IniFile &settings, const QString &section, const QString &key)
{
    QStringList texts;
    for (const QString &name : settings.names(section)) {
        if (name.startsWith(key, Qt::CaseInsensitive))
            texts += settings.text(section, name);
    }
    return texts;
}

void writeHistory(IniFile &settings, const QString &section, const QString &key, const QStringList &texts)
{
    for (int i = 0; i < texts.size() && i < LongestHistory; ++i)
        settings.set(section, key + QString::number(i), texts[i]);
}

// Keeps of a text what fits the shape of a code. A dot that was left out is put in.
class CodeFilter : public QValidator {
public:
    CodeFilter(const QString &shape, QObject *parent) : QValidator(parent), m_shape(shape) { }

    State validate(QString &text, int &cursor) const override
    {
        const QString code = fitted(text);
        if (code.size() < text.size())
            QApplication::beep();
        cursor = int(fitted(text.left(cursor)).size());
        text = code;
        return Acceptable;
    }

private:
    QString fitted(const QString &text) const
    {
        QString code;
        for (const QChar character : text) {
            const bool isDigit = character >= u'0' && character <= u'9';
            const QStringView rest = QStringView(m_shape).mid(code.size());
            if (rest.startsWith(u'.') && (isDigit || character == u'.'))
                code += u'.';
            if (isDigit && !rest.isEmpty())
                code += character;
        }
        return code;
    }

    const QString m_shape;
};

} // namespace

GuideSearch::GuideSearch(ListView &list, const QString &guide, std::function<Entry(int row)> entryAt) :
    m_list(list),
    m_section(guide + u"Guide_Search"_s),
    m_earlier(new QPushButton),
    m_field(new QComboBox),
    m_match(new QComboBox)
{
    m_text = list.addSearch(
        [this, entryAt = std::move(entryAt)](int row, const QString &sought) { return fits(entryAt(row), sought); });
    m_field->addItems({u"Код"_s, u"Наименование"_s, u"Код или наименование"_s});
    m_match->addItems({u"начинается с"_s, u"содержит"_s});
    m_earlier->setText(u"Прежние"_s);
    m_earlier->setToolTip(u"Что искали раньше"_s);
    m_earlier->setAutoDefault(false); // Enter belongs to the dialog
    m_earlier->setMenu(new QMenu(m_earlier));

    auto *line = new QHBoxLayout(this);
    line->setContentsMargins({});
    line->addWidget(m_text, 1);
    for (QWidget *choice : std::initializer_list<QWidget *>{m_earlier, m_field, m_match})
        line->addWidget(choice);
    setFocusPolicy(Qt::StrongFocus); // else its label doesn't lead here
    setFocusProxy(m_text);

    const IniFile settings(SettingsIniPath());
    m_codes = readHistory(settings, m_section, codeHistoryKey);
    m_titles = readHistory(settings, m_section, titleHistoryKey);
    m_field->setCurrentIndex(
        std::clamp<int>(settings.integer(m_section, searchFieldKey, CodeOrTitle), Code, CodeOrTitle));
    m_match->setCurrentIndex(
        std::clamp<int>(settings.integer(m_section, searchMatchKey, Contains), StartsWith, Contains));
    for (QComboBox *choice : {m_field, m_match})
        connect(choice, &QComboBox::currentIndexChanged, this, &GuideSearch::choiceChanged);
    connect(&list, &ListView::notFound, this, [this] { guarded([this] { tellNotFound(); }); });
    choiceChanged();
}

void GuideSearch::setCodeShape(const QString &shape)
{
    m_codeFilter = new CodeFilter(shape, this);
    choiceChanged();
}

// A code is always sought by its beginning.
bool GuideSearch::fits(const Entry &entry, const QString &sought) const
{
    const auto titleFits = [&](const QString &title) {
        return m_match->currentIndex() == Contains ? title.contains(sought, Qt::CaseInsensitive)
                                                   : title.trimmed().startsWith(sought, Qt::CaseInsensitive);
    };
    const int field = m_field->currentIndex();
    return (field != Title && withoutDots(entry.code).startsWith(withoutDots(sought)))
        || (field != Code && std::ranges::any_of(entry.titles, titleFits));
}

QStringList GuideSearch::history() const
{
    const int field = m_field->currentIndex();
    return field == Code ? m_codes : field == Title ? m_titles : m_titles + m_codes;
}

void GuideSearch::choiceChanged()
{
    m_match->setEnabled(m_field->currentIndex() != Code);
    m_text->setValidator(m_field->currentIndex() == Code ? m_codeFilter : nullptr);
    QMenu *const menu = m_earlier->menu();
    menu->clear();
    for (const QString &text : history())
        menu->addAction(QString(text).replace(u'&', u"&&"_s), this, [this, text] { m_text->setText(text); });
    m_earlier->setHidden(menu->isEmpty());
    if (!m_text->text().isEmpty())
        m_list.search();
}

void GuideSearch::tellNotFound()
{
    ShowWarning(m_field->currentIndex() == Code ? u"Запись с заданным кодом не найдена."_s
                                                : u"Поиск завершен. Запись с заданным текстом не найдена."_s);
}

void GuideSearch::remember()
{
    if (const QString text = m_text->text().trimmed(); !text.isEmpty()) {
        const int field = m_field->currentIndex();
        QStringList &texts = field == Code || (field == CodeOrTitle && text.front().isDigit()) ? m_codes : m_titles;
        texts.removeAll(text);
        texts.prepend(text);
    }
    storeSettings(SettingsIniPath(), [this](IniFile &settings) {
        settings.removeSection(m_section);
        settings.set(m_section, searchFieldKey, m_field->currentIndex());
        settings.set(m_section, searchMatchKey, m_match->currentIndex());
        writeHistory(settings, m_section, codeHistoryKey, m_codes);
        writeHistory(settings, m_section, titleHistoryKey, m_titles);
    });
}
