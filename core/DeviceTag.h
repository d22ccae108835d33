#pragma once

#include "framework/StringObject.h"

/// Holds the tag of the instance, which the device can store, too.
class CDeviceTag final : public CStringObject
{
public:
    /// Throws when the tag has a character that the device can't store.
    static void Check(std::u16string_view tag);

    void ReadFromXML(std::u16string_view text) override;
};
