#pragma once

class QWidget;
class TProject;

// Asks what the taxes of a plan need to know about the part of the year before it starts. True: it was confirmed.
bool EditReportDopData(TProject &project, QWidget *window);
