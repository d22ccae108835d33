#include "ui/common/controls/UIEvents.h"

bool CActionEvent::Dispatch(IUIEventCallback& callback)
{
    return callback.OnAction(*this);
}

bool CViewActivatedEvent::Dispatch(IUIEventCallback& callback)
{
    return callback.OnViewActivated(*this);
}

bool CViewRequestEvent::Dispatch(IUIEventCallback& callback)
{
    return callback.OnViewRequest(*this);
}

bool CViewChangingEvent::Dispatch(IUIEventCallback& callback)
{
    return callback.OnViewChanging(*this);
}

bool CStatusAreaEvent::Dispatch(IUIEventCallback& callback)
{
    return callback.OnStatusAreaEvent(*this);
}

bool CTextDataSetEvent::Dispatch(IUIEventCallback& callback)
{
    return callback.OnTextDataSet(*this);
}

bool CGenericSetEvent::Dispatch(IUIEventCallback& callback)
{
    return callback.OnGenericSet(*this);
}

bool CBitEnumSetEvent::Dispatch(IUIEventCallback& callback)
{
    return callback.OnBitEnumSet(*this);
}

bool CComboBoxSetEvent::Dispatch(IUIEventCallback& callback)
{
    return callback.OnComboBoxSet(*this);
}

bool COptionSetEvent::Dispatch(IUIEventCallback& callback)
{
    return callback.OnOptionSet(*this);
}
