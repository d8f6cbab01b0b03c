#pragma once

class TMainPlanForm;

// The menu commands for variants and enterprises. Each opens a dialog and can be cancelled there.
void CreateNewVariant(TMainPlanForm &form);
void ShowVariantList(TMainPlanForm &form);
void LoadVariantFromFile(TMainPlanForm &form);

void SaveCurrentVariant(TMainPlanForm &form);
void SaveVariantAsNew(TMainPlanForm &form);
void SaveVariantToFile(TMainPlanForm &form);
void ChangeVariantParams(TMainPlanForm &form);
void ShowPlanInfo(TMainPlanForm &form);
void ShowAccountingPolicyDialog(TMainPlanForm &form);

void RunEnterpriseManager(TMainPlanForm &form);
