#include "interfaces/ui/UserInterfaces.h"
#include "ui/common/shell/ControlLibrary.h"
#include "ui/compare/EditModel.h"

const ControlLibrary& GetControlLibrary()
{
    static constexpr ControlLibrary library{{u"4e4ab31c-e6ec-49ba-b805-e6c1cb03b1dd"_guid, CompareControl},
                                            u"UICtrl Class",
                                            MakeEditModel<Compare::CEditModel>};
    return library;
}
