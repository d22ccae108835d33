/*
 * Lets a tag from XML reach the string object only after each character has passed the check, so a
 * refused tag never gets that far.
 */
#include "core/DeviceTag.h"

#include "runtime/BaseException.h"

#include <algorithm>

namespace {

/// The device stores small letters as capital ones.
bool IsTagCharacter(char16_t character)
{
    // The first range is the 64 codes from 0x20 to 0x5F, so "FV_101" passes and "FV~101" doesn't.
    return (character >= u' ' && character <= u'_') || (character >= u'a' && character <= u'z');
}

} // namespace

void CDeviceTag::Check(std::u16string_view tag)
{
    if (!std::ranges::all_of(tag, IsTagCharacter))
        throw CBaseException(u"The tag should only contain Packed ASCII characters.", tag);
}

void CDeviceTag::ReadFromXML(std::u16string_view text)
{
    Check(text);
    CStringObject::ReadFromXML(text);
}
