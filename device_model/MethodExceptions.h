#pragma once

#include <stdexcept>

// What ends a method early.

/// The user cancelled.
class cancel_exception : public std::runtime_error
{
    using std::runtime_error::runtime_error;
};

/// The method gave up.
class method_abort_exception : public std::runtime_error
{
    using std::runtime_error::runtime_error;
};

/// A message names a value that doesn't exist.
class invalid_message_exception : public std::runtime_error
{
    using std::runtime_error::runtime_error;
};
