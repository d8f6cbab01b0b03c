#pragma once

#include <QString>

class QWidget;

QString usualFolder(); // the folder chosen last, or the user's documents folder

// File dialogs for copies of variants: .fct for a fact variant, .pln for a plan. Empty: cancelled.
QString AskVariantFileToLoad(QWidget *parent);
QString AskVariantFileToSave(QWidget *parent, const QString &proposal, bool isFact);
