#pragma once

#include <cstdint>

/// The data sets of an instance. Short-lived ones of methods have no id.
enum class DataSetId : std::int32_t
{
    None = 0,
    /// The stored configuration.
    Offline = 1,
    /// What was read from the device.
    Online = 2,
};

/// Whose values a data set holds. The working copy of a method has the kind of its original.
enum class DataSetKind : std::uint8_t
{
    Offline = 0,
    Online = 1,
};

/// What is known of a stored value.
enum class ValueOrigin : std::uint8_t
{
    /// A default or a copy from elsewhere. The device may have another value.
    Unknown,
    /// Read from the device.
    Device,
    /// Changed here. The device may not have it yet.
    Changed,
};

enum class ImageView : std::uint8_t
{
    /// The stored values: what is saved, and what requests to the device carry.
    Stored,
    /// The values that an open edit changes; without an edit, the stored ones.
    Working,
    Both,
};
