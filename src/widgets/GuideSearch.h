#pragma once

#include <QWidget>

#include <functional>

class ListView;
class QComboBox;
class QLineEdit;
class QPushButton;
class QValidator;

// The search above a list of codes and titles: what to look for, where and how, and what was looked for before.
class GuideSearch final : public QWidget {
public:
    struct Entry {
        QString code;
        QStringList titles;
    };

    // `guide` names its section of the settings.
    GuideSearch(ListView &list, const QString &guide, std::function<Entry(int row)> entryAt);

    void setCodeShape(const QString &shape); // such as "00.00.00": a search by code takes nothing else
    void remember(); // the choices and the text, for the next time

private:
    enum Field { Code, Title, CodeOrTitle };
    enum Match { StartsWith, Contains };

    bool fits(const Entry &entry, const QString &sought) const;
    QStringList history() const; // of the chosen field, the latest first
    void choiceChanged();
    void tellNotFound();

    ListView &m_list;
    const QString m_section;
    QStringList m_codes, m_titles;
    QLineEdit *m_text = nullptr;
    QValidator *m_codeFilter = nullptr;
    QPushButton *m_earlier;
    QComboBox *m_field, *m_match;
};
