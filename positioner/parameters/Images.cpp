/*
 * Lists the pictures by number and text key, apart from the parameters.
 */
#include "positioner/parameters/ParameterTables.h"

namespace {

constexpr ImageDefinition rows[] = {
    {60000, u"DeviceImage", u"DeviceImage_ImagePath"},
    {60001, u"NE107_Icon"},
};

} // namespace

constinit const std::span<const ImageDefinition> images = rows;
