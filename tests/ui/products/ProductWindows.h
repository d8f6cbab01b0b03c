#pragma once

#include "tests/ui/EcoWindows.h"

#include "model/plan/products/PlanProductItem.h"

#include <QAbstractButton>

// The windows of planned products, with the steps that their dialog asks for.
class ProductWindows : public EcoWindows {
protected:
    // A check box or a radio button, by the beginning of its text.
    static QAbstractButton *buttonOf(const QDialog &dialog, const QString &text)
    {
        for (QAbstractButton *button : dialog.findChildren<QAbstractButton *>()) {
            if (button->text().remove(u'&').startsWith(text))
                return button;
        }
        return nullptr;
    }
    static std::function<void(QDialog &)> clicking(
        const QStringList &texts, std::function<void(QDialog &)> then = confirm)
    {
        return [texts, then](QDialog &dialog) {
            for (const QString &text : texts) {
                QAbstractButton *button = buttonOf(dialog, text);
                EXPECT_TRUE(button && button->isEnabled()) << qPrintable(text);
                if (button)
                    button->click();
            }
            then(dialog);
        };
    }

    static TPlanProductItem &addProduct(
        TPrimaryGridForm &form, const QString &name, const QStringList &clicks = {}, const QString &place = {})
    {
        choose(form, QStringLiteral("Добавление"), clicking(clicks, naming(name, place)));
        return dynamic_cast<TPlanProductItem &>(*form.currentRow());
    }
    TPrimaryGridForm &activeWindow()
    {
        return dynamic_cast<TPrimaryGridForm &>(*manager->CurrentViewManager()->LastView());
    }

    static inline const QString Used = QStringLiteral("Использование в качестве"),
                                AsSemi = QStringLiteral("полуфабриката"),
                                InProgress = QStringLiteral("Планирование незавершенного");
};
