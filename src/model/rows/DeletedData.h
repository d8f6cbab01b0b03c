#pragma once

class TVyrItem;

// What becomes of all that was entered for a row when it is deleted.
enum class DeletedData {
    None, // there is nothing
    Go, // it goes with the row
    Stay, // it goes back to the heading above
    Choice, // the user says which of the two
};

bool holdsAmounts(const TVyrItem &row); // beside rates and shares, which a new row has too
