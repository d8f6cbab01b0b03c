#pragma once

// The flags of the rows of the cash-flow report, with their letters in data/seed/global/cash-flow.tsv.
namespace FlowFlag {

enum Element {
    Result = 0, // G: a net flow or the closing balance
    Section = 1, // 1
    Group = 2, // 2: all inflows or all outflows of one activity; its last row is "other"
    Outflow = 4, // -: entered positive, subtracted from a net flow
    OfUser = 6, // s: takes no rows below it
    Official = 7, // d: can't be deleted, and is compared with the report of the year before
    Deleted = 8, // D
    Hidden = 14, // the form does not print it; together with Deleted: to be removed
    AfterParts = 15, // ^: listed below the rows that it adds up
    OpenName = 43, // Z: together with OwnName, a standard row that can be renamed
    Heading = 44, // y: has no amounts
    OwnName = 45, // K
    Linked = 60, // to a row of the analysis form
};

} // namespace FlowFlag
