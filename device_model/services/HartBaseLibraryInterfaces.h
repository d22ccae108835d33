#pragma once

class IContainerServices;
class IControlNotifier;
class IDTMNotification;
class IDTMStatus;
class IHartAccess;
class IInstanceStorage;

/// Holds what an instance gives its device model. All of it must outlive the model.
struct CHartBaseLibraryInterfaces
{
    IDTMNotification& notification;
    IDTMStatus& status;
    IContainerServices& container;
    IControlNotifier& controls;
    IInstanceStorage& storage;
    IHartAccess& hartAccess;
};
