#include "OKONXEdDlg.h"

#include "widgets/GuideSearch.h"

#include <QPushButton>

using namespace Qt::StringLiterals;

TOKONXEdDlg::TOKONXEdDlg(const Classifier &classifier, QWidget *parent) :
    Dialog(u"Справочник %1"_s.arg(classifier.traits().name), parent),
    m_list(new ListView({{u"Код"_s, classifier.traits().codeShape}, {u"Наименование"_s}})),
    m_classifier(classifier)
{
    auto *search = new GuideSearch(*m_list, classifier.traits().table, [&classifier](int row) {
        const Classifier::Entry &entry = classifier.entries()[std::size_t(row)];
        return GuideSearch::Entry{entry.code, {entry.title}};
    });
    search->setCodeShape(classifier.traits().codeShape);
    connect(this, &QDialog::accepted, search, &GuideSearch::remember);
    addFields()->add(u"&Поиск:"_s, search);

    std::vector<ListView::Row> rows;
    for (const Classifier::Entry &entry : classifier.entries())
        rows.push_back({{entry.code, entry.title}, entry.parent});
    m_list->setPlaceholder(u"Справочник не прочитан"_s);
    m_list->setRows(rows);
    add(m_list);
    follow(m_list);
    constexpr int TreeTopic = 10291, ListTopic = 91653;
    setHelp(classifier.kind() == Classifier::Okato ? TreeTopic : ListTopic);
    resize(720, 480);
}

void TOKONXEdDlg::SetInitialCode(const QString &code) { m_list->setCurrent(m_classifier.find(code.trimmed())); }

QString TOKONXEdDlg::ChosenCode() const { return m_classifier.entries()[std::size_t(m_list->current())].code; }

void TOKONXEdDlg::updateControls() { okButton->setEnabled(m_list->current() >= 0); }
