#pragma once

#include <QString>

class QWidget;

QString usualFolder(); // the folder chosen last, or the user's documents folder

// File dialogs for copies of variants: .fct for a fact variant, .pln for a plan. Empty: cancelled.
QString AskVariantFileToLoad(QWidget *parent);
QString AskVariantFileToSave(QWidget *parent, const QString &proposal, bool isFact);

// The same for the data file of an accounting system, and for the protocol of its import.
QString AskDataFileToImport(QWidget *parent);
QString AskTextFileToSave(QWidget *parent, const QString &proposal);
