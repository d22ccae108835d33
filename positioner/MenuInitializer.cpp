#include "positioner/MenuInitializer.h"

#include "device_model/INameLookup.h"
#include "device_model/ui/IMenuBuilder.h"
#include "positioner/menus/MenuTables.h"
#include "runtime/BaseException.h"

void CMenuInitializer::Initialize()
try {
    for (const MethodName& method : methodNames)
        m_names.AddName(method.id, method.name);
    m_menus.AddMenuTree(onlineMenus);
    m_menus.AddMenuTree(offlineMenus);
} catch (...) {
    LogCurrentException(u"");
}
