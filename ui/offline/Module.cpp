#include "interfaces/ui/UserInterfaces.h"
#include "ui/common/shell/ControlLibrary.h"
#include "ui/offline/EditModel.h"

const ControlLibrary& GetControlLibrary()
{
    static constexpr ControlLibrary library{{u"9eb10e17-b8fd-4e70-b9d3-54c87c1ff022"_guid, OfflineControl},
                                            u"ZorvikQ50_OfflineUI.UICtrl Class",
                                            MakeEditModel<Offline::CEditModel>};
    return library;
}
