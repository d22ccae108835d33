#include "positioner/ParameterUpdaters.h"

#include "device_model/IVirtualMemory.h"
#include "device_model/ImageParameter.h"
#include "device_model/ListedValueParameter.h"
#include "device_model/NumericParameter.h"
#include "device_model/ParameterPath.h"
#include "device_model/UpdaterBase.h"
#include "device_model/ui/ParameterState.h"
#include "positioner/ParameterIds.h"
#include "positioner/parameters/EnumerationValues.h"

namespace {

using namespace ParameterIds;

std::uint32_t ValueIn(const IVirtualMemory& memory, ParameterId id)
{
    return memory.GetPrimitiveParameter(id).GetValueWrapper().GetUInt32();
}

/// Chooses the icon for the NAMUR NE 107 status that the device reports.
class CUpdater_extended_fld_device_status final : public CUpdaterBase
{
public:
    using CUpdaterBase::CUpdaterBase;

    void Update() override
    {
        const bool isKnown = IsValueKnown(m_memory.GetPrimitiveParameter(extended_fld_device_status));
        if (auto* icon = dynamic_cast<CImageParameter*>(m_memory.GetParameter(NE107_Icon)))
            icon->SetImagePath(GetPath(isKnown ? ValueIn(m_memory, extended_fld_device_status) : 0));
    }

private:
    static const char16_t* GetPath(std::uint32_t status)
    {
        enum : std::uint32_t
        {
            MaintenanceRequired = 0x01,
            Failure = 0x08,
            OutOfSpec = 0x10,
            FunctionCheck = 0x20,
        };
        switch (status & (MaintenanceRequired | Failure | OutOfSpec | FunctionCheck)) {
        case Failure:
            return u"NE107_Icon_ImagePath_0";
        case MaintenanceRequired:
            return u"NE107_Icon_ImagePath_1";
        case OutOfSpec:
            return u"NE107_Icon_ImagePath_2";
        case FunctionCheck:
            return u"NE107_Icon_ImagePath_3";
        default: // none, several at once, or unknown
            return u"NE107_Icon_ImagePath_4";
        }
    }
};

/// Swaps the texts of an option's two choices, which depend on the variant of the device.
class CUpdater_vDevInfoParm00 : public CUpdaterBase
{
public:
    using CUpdaterBase::CUpdaterBase;

    void Update() override
    {
        static constexpr CPossibleEnumValue swappedValues[] = {{0, u"*_1_EnumDescr"}, {1, u"*_0_EnumDescr"}};
        static constexpr EnumValues straight = Choices<0, 1>;
        static constexpr EnumValues swapped = swappedValues;

        const bool isStraight = (ValueIn(m_memory, vDevInfoParm01) == 1) == (ValueIn(m_memory, vDevInfoParm00) == 50);
        auto& choice = dynamic_cast<CListedValueParameter&>(m_memory.GetPrimitiveParameter(vDevCfgParm0D));
        choice.SetEnumValues(isStraight ? straight : swapped);
    }
};

/// Chooses the range of the position sensor. It has 16 bits in one variant of the device, and 12 in the others.
class CUpdater_vDevInfoParm01 final : public CUpdater_vDevInfoParm00
{
public:
    using CUpdater_vDevInfoParm00::CUpdater_vDevInfoParm00;

    void Update() override
    {
        static constexpr CNumericRange range12Bit{0, 4095};
        static constexpr CNumericRange range16Bit{0, 65535};

        const auto& range = ValueIn(m_memory, vDevInfoParm01) == 1 ? range16Bit : range12Bit;
        for (const auto id : {vDevCalibParm01, vDevCalibParm00})
            dynamic_cast<CNumericParameter&>(m_memory.GetNumericParameter(id)).SetRange(range);

        CUpdater_vDevInfoParm00::Update();
    }
};

/// Chooses the range of the setpoint. Its unit says whether it is a position or a loop current.
class CUpdater_vSpUnit final : public CUpdaterBase
{
public:
    using CUpdaterBase::CUpdaterBase;

    void Update() override
    {
        static constexpr std::uint32_t milliampere = 39;
        static constexpr CNumericRange percentRange{0, 110};
        static constexpr CNumericRange currentRange{4, 21.6};

        const bool isCurrent = ValueIn(m_memory, vSpUnit) == milliampere;
        dynamic_cast<CNumericParameter&>(m_memory.GetNumericParameter(vSp))
            .SetRange(isCurrent ? currentRange : percentRange);
    }
};

/// Makes the value visible when a device variable is assigned to a dynamic variable.
class CUpdater_x_variable_code final : public CUpdaterBase
{
public:
    CUpdater_x_variable_code(IVirtualMemory& memory, CollectionIds::CollectionId dynamicVariable)
        : CUpdaterBase(memory), m_dynamicVariable(dynamicVariable)
    {
    }

    void Update() override
    {
        static constexpr IndexStep valueOfDeviceVariable[] = {36, 0};
        auto* value = FindParameterByPath(m_memory, m_dynamicVariable, valueOfDeviceVariable);
        if (auto* primitive = dynamic_cast<CPrimitiveParameter*>(value))
            primitive->SetVisible(true);
    }

private:
    const CollectionIds::CollectionId m_dynamicVariable;
};

template <typename Updater, typename... Arguments>
void Attach(IVirtualMemory& memory, ParameterId id, Arguments... arguments)
{
    memory.GetPrimitiveParameter(id).AddUpdater(std::make_unique<Updater>(memory, arguments...));
}

} // namespace

void AttachUpdaters(IVirtualMemory& memory)
{
    Attach<CUpdater_vDevInfoParm00>(memory, vDevInfoParm00);
    Attach<CUpdater_vDevInfoParm01>(memory, vDevInfoParm01);
    Attach<CUpdater_vSpUnit>(memory, vSpUnit);
    Attach<CUpdater_extended_fld_device_status>(memory, extended_fld_device_status);
    memory.GetParameter(NE107_Icon)->SetChangeNotification(true); // An open page shows the new icon.
    Attach<CUpdater_x_variable_code>(memory, primary_variable_code, CollectionIds::primary_variable);
    Attach<CUpdater_x_variable_code>(memory, secondary_variable_code, CollectionIds::secondary_variable);
    Attach<CUpdater_x_variable_code>(memory, tertiary_variable_code, CollectionIds::tertiary_variable);
    Attach<CUpdater_x_variable_code>(memory, quaternary_variable_code, CollectionIds::quaternary_variable);
}
