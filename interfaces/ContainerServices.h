#pragma once

#include "interfaces/fdt/FdtContainer.h"
#include "platform/com/ComPtr.h"
#include "platform/text/Text.h"

#include <string_view>
#include <vector>

/// Passes the requests of an instance to the frame. Any thread may call it.
class IContainerServices
{
public:
    virtual ~IContainerServices() = default;

    // These log a failure and return false or an empty result.
    virtual bool OpenActiveXRequest(const Text& functionCall) = 0;
    virtual bool CloseActiveXRequest(const Text& invokeId) = 0;
    virtual bool LockDataSet() = 0;
    virtual bool UnlockDataSet() = 0;
    /// Give the instance back with `ReleaseDTMForSystemTag`.
    virtual ComPtr<IUnknown> GetDTMForSystemTag(const Text& systemTag) = 0;
    virtual bool ReleaseDTMForSystemTag(const Text& systemTag) = 0;
    virtual bool IsProtocolRequired(const Text& systemTag, std::u16string_view protocolId) = 0;
    virtual std::vector<Text> GetLinkedDTMs(const Text& systemTag, const Text& channelPath) = 0;
    /// Shows a message document to the user and returns the frame's answer document.
    virtual Text UserDialog(const Text& message) = 0;

    virtual ComPtr<IFdtContainer> GetFdtContainer() = 0;

    // These manage the instances below a channel of this one. They throw when the frame can't do it.
    virtual std::vector<Text> GetChildren(const Text& channelId) = 0;
    virtual void DeleteChild(const Text& channelId, const Text& childTag) = 0;
    /// Returns the system tag of the new instance.
    virtual Text CreateChild(const Text& channelId, const Text& childDescription) = 0;
};
