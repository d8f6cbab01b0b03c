#pragma once

#include "CodeIndex.h"
#include "FedFile.h"

#include "model/variant/Project.h"

#include <set>

// What the steps of an import of revenue and costs share.
struct EcoImport {
    // A small file can describe a variant that fills the memory: many rows, each with many periods.
    void reserveValues(qint64 count)
    {
        constexpr qint64 MostValues = 50'000'000;
        valueCount += count;
        if (valueCount > MostValues)
            refuseAsTooLarge();
    }

    TProject &project;
    TFEDFile &file;
    CodeIndex codes = {};
    std::set<std::pair<const TVyrItem *, int>> normedPeriods = {}; // in which the file gives a norm for that cost
    qint64 valueCount = 0;
};

// The sections that list rows. Each block may repeat such a list and add to it.
void ImportProducts(EcoImport &into); // also services and goods
void ImportPersonnel(EcoImport &into);
void ImportMaterialResources(EcoImport &into);
void ImportDirectCosts(EcoImport &into);
void ImportIndirectCosts(EcoImport &into);

// A norm switches the whole group of its cost to norms, so those of all blocks are read before any amount.
void ImportResourceNorms(EcoImport &into);
void ImportWageNorms(EcoImport &into);
void reserveBlankNorms(EcoImport &into); // a cost of such a group without any norm gets one for every product
