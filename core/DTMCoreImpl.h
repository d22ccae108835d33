#pragma once

#include "core/BrandingManager.h"
#include "core/Settings.h"
#include "framework/DTMBase.h"
#include "framework/SlaveAddressInfo.h"
#include "framework/StringObject.h"
#include "interfaces/DTMCore.h"

/// The DTM of the positioner.
class CDTMCoreImpl : public CDTMBase, public IDTMCore
{
public:
    static constexpr Guid ClassId = u"6B217CE4-2312-4405-8085-552215520F6D"_guid;

    /// The folder is the one where the library and its files stand. Answers whether the instance can be used.
    bool OnFinalConstruct(std::u16string_view moduleFolder);

    void Callback_InitializeLogging() override;
    void Callback_SetLanguage(const Text& languageId) override;
    Text Callback_GetTag() const override { return m_tag.GetValue(); }
    Guid Callback_GetClassID() const override { return ClassId; }

    bool Callback_IsDeviceTypeSupported(const CDeviceType& deviceType) override;
    void Callback_InitNew(const CDeviceType& deviceType) override;

    void Callback_FillInformationDocument(CDTMInformationDocument& document) override;
    void Callback_FillParameterDocument(CDTMParameterDocument& document) override;
    Text Callback_GetDeviceIdentificationInformation(const CDeviceType& deviceType, const Text& protocolId) override;

private:
    void RegisterUserInterfaces();

    std::u16string m_moduleFolder;
    Settings m_settings;
    CBrandingManager m_branding;

    CStringObject m_tag;
    CSlaveAddressInfo m_slaveAddress;
    bool m_hasDeviceType = false;
};
