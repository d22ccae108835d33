#include "interfaces/ui/UserInterfaces.h"
#include "positioner/ParameterIds.h"
#include "positioner/menus/MenuTables.h"

namespace {

using namespace MenuRows;
using namespace ParameterIds;

constexpr MenuRow rows[] = {
    Menu(1010000, u"offline_root_menu"),
        Title,
        Parameter(tag),
        Parameter(longTag),
        Parameter(message),
        Parameter(descriptor),
        Parameter(date),
    EndMenu,
};
static_assert(AreMenusComplete(rows));

} // namespace

const MenuTree offlineMenus{OfflineControl, u"Offline menu: ", rows};
