#pragma once

class QWidget;
class TProject;

// Asks what the taxes of a plan need to know about the part of the year before it starts.
void EditReportDopData(TProject &project, QWidget *window);
