#include "device_model/ParameterDefinition.h"

std::u16string ExpandKey(std::u16string_view key, std::u16string_view name)
{
    if (!key.starts_with(u'*'))
        return std::u16string(key);
    return std::u16string(name).append(key.substr(1));
}
