#pragma once

#include <cstdint>

/// Identifies a data set of an instance. The short-lived data sets of methods have no id.
enum class DataSetId : std::int32_t
{
    None = 0,
    /// Holds the stored configuration.
    Offline = 1,
    /// Holds what was read from the device.
    Online = 2,
};

/// Says whether a data set holds the configuration or the device's values. A method's working copy has the kind of its
/// original.
enum class DataSetKind : std::uint8_t
{
    Offline = 0,
    Online = 1,
};

/// Says whether an entry ends when the device answers with the same value.
enum class EntryEnd : bool
{
    ByEqualAnswer,
    /// A live value may pass the entered one at any time.
    ByUser,
};

enum class ImageView : std::uint8_t
{
    /// These values are saved, and requests to the device carry them.
    Stored,
    /// These are the values that the user is editing. When no edit is open, they are the stored ones.
    Working,
    Both,
};
