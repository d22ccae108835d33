#pragma once

#include <cstdint>

class CDeviceRestorer;
class CMethodStore;
class ICommonServices;
class IControlNotifier;
class IDTMNotification;
class IHARTCommunication;
class IIdentificationService;
class IMenuBuilder;
class IParameters;
class IUIService;
class IVirtualMemory;

namespace Threading {
class Waitable;
}

/// What device methods work with. It belongs to the device model.
struct CHARTMethodEnvironment
{
    IControlNotifier& controls;
    IDTMNotification& notification;
    ICommonServices& services;
    IParameters& parameters;
    IHARTCommunication& communication;
    IIdentificationService& identification;
    CDeviceRestorer& restorer;
    CMethodStore& methods;
    IMenuBuilder& menus;
    IUIService& userInterfaces;
    /// Signalled when the running method must end. Every wait checks it.
    Threading::Waitable& closing;

    /// The device restores its factory settings only when it is told this number.
    std::uint16_t factoryDefaultGuard = 0;
    /// Gives an empty data set the parameters of the device.
    void (*createParameters)(IVirtualMemory& memory) = nullptr;
};
