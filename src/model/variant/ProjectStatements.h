#pragma once

class TProject;

// What the statements of a variant say about it as a whole. A plan answers by its forecast.
bool IsBalanceEmpty(const TProject &variant, int period, int column = 0); // all totals of the period are 0
bool IsReportEmpty(const TProject &variant, int period, int column = 0);
bool HasItemThat(const TProject &variant, int period);                    // something is known of the period
bool hasUserStatementRows(const TProject &variant);

// Moves the whole variant in time. Where other statement forms hold then, values go into the rows of those.
void ShiftByMonths(TProject &variant, int months);
