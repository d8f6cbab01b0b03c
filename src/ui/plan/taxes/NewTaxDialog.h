#pragma once

#include "model/rows/VyrItem.h"
#include "widgets/Dialog.h"

// Asks for a new tax: its name, what it is charged on, and where it stands in the profit.
class TNewTaxDialog final : public Dialog {
public:
    // Beside a total of taxes all groups are offered, beside a tax only its own, and that of the cursor.
    TNewTaxDialog(const TVyrItem &current, const TVyrItem &cursor, QWidget *window);

    TVyrItem &addTax() const; // within a command

protected:
    void updateControls() override;

private:
    struct TaxGroup {
        QString title;
        TVyrItem *row;
    };
    struct TaxBase {
        QString title;
        const TVyrItem *row = nullptr; // none: the user enters it
        bool isQuantity = false;
    };

    void MakeGroupsList(const TVyrItem &current, const TVyrItem &cursor);
    void MakeBaseItemsList();
    TVyrItem &group() const { return *m_groups[std::size_t(m_group)].row; }

    const VariantContext &m_plan;
    std::vector<TaxGroup> m_groups;
    std::vector<TaxBase> m_bases;
    QString m_name = QStringLiteral("Налог новый");
    int m_group = 0, m_base = 0;
    int m_groupOfBases = -1;
    QComboBox *m_baseChoice = nullptr;
};
