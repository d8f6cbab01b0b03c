#pragma once

#include "FedFile.h"

class TProject;

// Each fills a part of a new fact variant, before its families are parsed. A faulty line is logged and skipped.
void ImportBalanceAndReport(TProject &project, TFEDFile &file);
void ImportCashFlows(TProject &project, TFEDFile &file);
void ImportActivityData(TProject &project, TFEDFile &file); // revenue, costs and the use of profit
