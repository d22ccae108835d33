/*
 * Reads the path from a language text and resolves a relative one against a module's folder.
 */
#include "device_model/ui/PicturePath.h"

#include "platform/files/NativePath.h"
#include "platform/files/Paths.h"
#include "runtime/LanguageSupport.h"

std::u16string GetPicturePath(std::u16string_view textKey)
{
    // Its address, not its value, tells GetModuleDirectory which module is meant.
    static constexpr char anchor = 0;
    const std::u16string path = GetLanguageText(textKey).ToString();
    if (path.empty())
        return path;
    return PathText(NativePath(IsAbsolutePath(path) ? path : CombinePath(GetModuleDirectory(&anchor), path)));
}
