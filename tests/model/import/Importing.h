#pragma once

#include "tests/model/OpenVariants.h"
#include "tests/model/fact/Enterprises.h"

#include "base/files/SafeFile.h"
#include "base/text/Cp1251.h"
#include "base/text/Cp866.h"
#include "model/import/FedImport.h"

#include <numeric>

using namespace Qt::StringLiterals;

// Imports data files and plays the user in the two dialogs. Figures are read in the money unit of the file.
class Importing : public OpenVariants, public ImportDialogs {
protected:
    Importing() { qputenv("TARVIK_DATA", TEMPLATES "/.."); }

    bool AskImportVariantName(ProjectCreateStruct &wishes) override
    {
        wishes.PrjName = u"Импорт"_s;
        return namesVariant;
    }
    bool ShowImportProtocol(const QStringList &errors, bool hasVariant) override
    {
        for (const QString &error : errors)
            protocol.push_back(error.toStdString());
        return hasVariant && keepsVariant;
    }

    // The samples are kept in UTF-8, below a comment that says what is particular to each.
    static QString sampleText(const std::string &name)
    {
        const QString text =
            QString::fromUtf8(SafeFile::read(QString::fromStdString(TESTS "/model/import/data/" + name + ".txt")));
        return text.mid(text.indexOf(u'[')).replace(u'\n', u'|');
    }
    static QByteArray sample(const std::string &name) { return bytesOf(sampleText(name)); }
    static QByteArray sampleIn866(const std::string &name)
    {
        QByteArray all(256, 0), bytes;
        std::iota(all.begin(), all.end(), char(0));
        const QString alphabet = Cp866::decode(all);
        for (QChar character : Cp1251::decode(sample(name)))
            bytes += char(alphabet.indexOf(character));
        return bytes;
    }
    // "|" ends a line.
    static QByteArray bytesOf(QString text) { return Cp1251::encode(text.replace(u'|', u"\r\n"_s)).value(); }
    // Lines 1 to 10: thousands of roubles, the first quarter of 2012.
    static QString head(int activity, const QString &version = u"2.2"_s)
    {
        return u"[Версия]|%1|[Предприятие]|Пример|7700000000;00000000;20.30|тыс. руб.|%2|[Период]|01.01.2012|31.03.2012|"_s
            .arg(version)
            .arg(activity);
    }

    TProject *importBytes(const QByteArray &bytes)
    {
        QFile file(path("data.fed"));
        EXPECT_TRUE(file.open(QIODevice::WriteOnly) && file.write(bytes) == bytes.size() && file.flush());
        protocol.clear();
        shell.texts.clear();
        return variant = ImportFromFedFile(*manager, file.fileName(), *this);
    }
    TProject &imported(const QByteArray &bytes)
    {
        if (!importBytes(bytes))
            throw std::runtime_error(shell.texts.join(u'\n').toStdString());
        return *variant;
    }
    TProject &imported(const QString &text) { return imported(bytesOf(text)); }

    TVyrItem &row(RowKey key) const { return requireRow(*variant, key); }
    std::vector<TVyrItem *> rowsNamed(QStringView name) const
    {
        std::vector<TVyrItem *> found;
        for (const TFamily *family : {variant->GainTotalItem()->GetFamily(), variant->family(Family::FactCosts)})
            std::ranges::copy_if(family->rows(), std::back_inserter(found),
                [name](const TVyrItem *item) { return item->GetName() == name; });
        return found;
    }
    TVyrItem &row(QStringView name) const
    {
        const std::vector<TVyrItem *> found = rowsNamed(name);
        if (found.size() != 1)
            throw std::runtime_error(std::to_string(found.size()) + " rows " + name.toString().toStdString());
        return *found.front();
    }

    Values money(const TVyrItem &item, int code = EcoCode::Sum) const
    {
        return inUnits(item, code, variant->scaleValue);
    }
    Values money(RowKey key, int code = EcoCode::Sum) const { return money(row(key), code); }
    Values money(QStringView name, int code = EcoCode::Sum) const { return money(row(name), code); }
    Values count(QStringView name, int code = EcoCode::Quantity) const { return inUnits(row(name), code, 1); }
    Values balance(int lineCode, int column = 0) const
    {
        return money(line(*variant, StatementGroup::Balance, lineCode, 1), column);
    }
    Values report(int lineCode, int column = 0) const
    {
        return money(line(*variant, StatementGroup::Report, lineCode, 1), column);
    }

    // The errors and warnings of all families, as "id: text".
    Texts problems() const
    {
        Texts texts;
        for (const TFamily *family : variant->families()) {
            for (const TErrorList *list : {&family->errors, &family->warnings}) {
                for (const TErrorItem &problem : *list)
                    texts.push_back(std::to_string(problem.MessageID) + ": " + problem.Text.toStdString());
            }
        }
        return texts;
    }

    bool namesVariant = true, keepsVariant = true;
    Texts protocol;
    TProject *variant = nullptr;

private:
    static Values inUnits(const TVyrItem &item, int code, double unit)
    {
        Values values;
        for (int period = 1; period <= item.lastPeriod(); ++period)
            values.push_back(double(item.GetData(period, code).inUnits(unit).raw()) / Fixed::Scale);
        return values;
    }
};
