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

bool CValueEvent::Dispatch(IUIEventCallback& callback)
{
    return callback.OnValueEntered(*this);
}
