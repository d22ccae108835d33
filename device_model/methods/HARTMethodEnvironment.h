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

/// Holds what device methods work with. It belongs to the device model.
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
    /// This is signalled when the running method must end. Every wait checks it.
    Threading::Waitable& closing;

    /// The device goes back to its factory settings only if the command carries this number.
    std::uint16_t factoryDefaultGuard = 0;
    /// A method sets this as long as the valve may not follow the loop although the status shows nothing. If it ends
    /// then, the method that undoes its work tells the user. Each run begins without it.
    bool isValveInDoubt = false;
    /// Creates the device's parameters in an empty data set.
    void (*createParameters)(IVirtualMemory& memory) = nullptr;
};
