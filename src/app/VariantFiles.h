#pragma once

#include <QString>

class QWidget;

QString usualFolder(); // that the user chose last, else that of documents

// Files of the user's own with a copy of a variant: .fct of a fact variant, .pln of a plan. Empty: the user gave up.
QString AskVariantFileToLoad(QWidget *parent);
QString AskVariantFileToSave(QWidget *parent, const QString &proposal, bool isFact);
