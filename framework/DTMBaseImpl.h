#pragma once

#include "framework/ChannelDictionary.h"
#include "framework/ContainerServicesImpl.h"
#include "framework/DTMNotificationImpl.h"
#include "framework/DTMParameterDocument.h"
#include "framework/DTMStateMachine.h"
#include "framework/DTMStatusImpl.h"
#include "framework/DeviceType.h"
#include "framework/FrameInterfaces.h"
#include "framework/FunctionManager.h"
#include "framework/InternalPersistenceAdapter.h"
#include "framework/OnlineStateObserver.h"
#include "framework/PersistenceManager.h"
#include "framework/UIManager.h"
#include "framework/UserInfo.h"

#include <atomic>
#include <memory>

/// Holds the parts that every instance has, whatever its device.
///
/// Its parts can be used as long as the instance exists, even after its release. There is no frame then, and the state
/// is Zombie. Threads that may outlive the instance share the parts.
class CDTMBaseImpl : public std::enable_shared_from_this<CDTMBaseImpl>
{
public:
    explicit CDTMBaseImpl(IDTMBaseCallback& callback);
    ~CDTMBaseImpl();

    /// The channels are kept in the usual collection unless the concrete DTM brings its own.
    void Initialize(ComPtr<CChannelDictionary> ownChannels = nullptr);
    /// Lets go of the frame and of the concrete DTM. Further calls do nothing.
    void Terminate();
    bool IsTerminated() const { return m_isTerminated; }

    CFrameInterfaces& GetFrameInterfaces() { return m_frame; }
    CDTMStateMachine& GetStateMachine() { return m_stateMachine; }
    CDTMStatusImpl& GetStatus() { return m_status; }
    CDTMNotificationImpl& GetNotification() { return m_notification; }
    CContainerServicesImpl& GetContainerServices() { return m_containerServices; }
    CPersistenceManager& GetPersistenceManager() { return m_persistenceManager; }
    CDeviceType& GetDeviceType() { return m_deviceType; }
    CUserInfo& GetUserInfo() { return m_userInfo; }
    CUIManager& GetUIManager() { return m_uiManager; }
    CFunctionManager& GetFunctionManager() { return m_functionManager; }
    CChannelDictionary& GetChannels() { return *m_channels.Get(); }
    CDTMParameterDocument& GetParameterDocument() { return m_parameterDocument; }

private:
    // The parts refer to each other, so they must be built and destroyed in this order.
    CFrameInterfaces m_frame;
    CDTMStateMachine m_stateMachine;
    ComPtr<CChannelDictionary> m_channels;
    CDeviceType m_deviceType;
    CUserInfo m_userInfo;
    CDTMParameterDocument m_parameterDocument;
    CUIManager m_uiManager;
    CInternalPersistenceAdapter m_persistenceAdapter;
    CDTMStatusImpl m_status;
    CContainerServicesImpl m_containerServices;
    CPersistenceManager m_persistenceManager;
    CFunctionManager m_functionManager;
    CDTMNotificationImpl m_notification;
    COnlineStateObserver m_onlineStateObserver;
    std::atomic<bool> m_isTerminated = false;
};
