#include "interfaces/ui/UserInterfaces.h"
#include "ui/common/shell/ControlLibrary.h"
#include "ui/online/EditModel.h"

const ControlLibrary& GetControlLibrary()
{
    static constexpr ControlLibrary library{{u"09a3cb49-f5c0-44fb-848c-c45463178b71"_guid, OnlineControl},
                                            u"ZorvikQ50_OnlineUI.UICtrl Class",
                                            MakeEditModel<Online::CEditModel>};
    return library;
}
