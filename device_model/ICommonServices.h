#pragma once

class IDeviceModelLogger;
class INameLookup;

/// Offers what every part of the device model needs.
class ICommonServices
{
public:
    virtual ~ICommonServices() = default;
    virtual IDeviceModelLogger& GetDeviceModelLogger() = 0;
    virtual INameLookup& GetNameLookup() = 0;
};
