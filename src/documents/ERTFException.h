#pragma once

#include "base/Error.h"

// An error of a document writer; its text is for the user.
class ERTFException : public Error {
public:
    using Error::Error;
};
