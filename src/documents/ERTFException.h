#pragma once

#include "base/Error.h"

// What the writers refuse, and why they stop.
class ERTFException : public Error {
public:
    using Error::Error;
};
