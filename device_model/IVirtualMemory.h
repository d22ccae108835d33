#pragma once

#include "device_model/BinaryBuffer.h"
#include "device_model/DataSet.h"
#include "device_model/IParameterBufferAdministration.h"
#include "interfaces/UpdateUI.h"
#include "platform/text/Text.h"
#include "platform/threads/CriticalSection.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

class CParameterBase;
class CPrimitiveParameter;
class INotificationFilter;
class IParameters;
class IControlNotifier;

/// A data set: parameters by their ids, and the bytes of their values.
///
/// Any thread may use it once it is filled. The bytes are read and written only in here, under the lock of the
/// parameter set, and only copies leave. No lock is held while updaters, observers, validators, notifications and
/// the log run; so nobody calls `SetParameterRawValue`, `CancelEdit` or a setter of a value while he holds it.
///
/// Parameters live as long as their data set.
class IVirtualMemory : public IParameterBufferAdministration
{
public:
    // Parameters

    /// An id that is taken is logged, and the new parameter takes its place. The data set keeps the other one, too.
    virtual void RegisterParameter(std::unique_ptr<CParameterBase> parameter) = 0;
    virtual bool HasParameter(std::int32_t id) const = 0;
    /// Null when there is none.
    virtual CParameterBase* FindParameter(std::int32_t id) const = 0;
    /// Null and a log entry when there is none.
    virtual CParameterBase* GetParameter(std::int32_t id) const = 0;
    /// Null for arrays, collections and images, too.
    virtual CPrimitiveParameter* FindPrimitiveParameter(std::int32_t id) const = 0;
    /// Throws a standard exception for an unknown id and for arrays, collections and images.
    virtual CPrimitiveParameter& GetPrimitiveParameter(std::int32_t id) const = 0;
    /// Throws for texts and dates, too.
    virtual CPrimitiveParameter& GetNumericParameter(std::int32_t id) const = 0;

    // Their bytes

    /// Adds the bytes of a value, all 0, and answers where they are. Values lie in the order of creation: stored
    /// instances depend on it.
    virtual std::size_t ReserveBytes(std::size_t size) = 0;
    virtual void ReadBytes(ImageView view, std::size_t offset, std::span<std::uint8_t> target) const = 0;
    /// Answers whether the bytes were others before. For both views these are the stored ones, and the same bytes leave
    /// an edit of them as it is.
    virtual bool WriteBytes(ImageView view, std::size_t offset, std::span<const std::uint8_t> bytes) = 0;

    /// A copy of all values.
    virtual CBinaryBuffer GetImage(ImageView view) const = 0;
    /// The values to save: the stored ones, or those from before a transfer that has not ended.
    virtual CBinaryBuffer GetSavedImage() const = 0;
    /// Takes over all values. Parameters that the image is too short for become 0. Runs no updaters. None of the values
    /// counts as told by the device or as changed.
    virtual void SetImage(ImageView view, CBinaryBuffer image) = 0;

    /// Bytes that are written to both views count as told by the device.
    virtual ValueOrigin GetOrigin(std::size_t offset, std::size_t size) const = 0;
    /// Brings back what the device told last in place of a changed value. What is being typed stays. The device may
    /// have another value by now, so this one counts as unknown.
    virtual void TakeBackChange(std::size_t offset, std::size_t size) = 0;
    /// For a new connection: another device may answer. Changed values stay changed.
    virtual void ForgetDeviceValues() = 0;

    /// The lock of the parameter set, for work on several values that belong together; null without a set.
    virtual Threading::CCriticalSection* GetLock() const = 0;

    // Changes

    /// Stores the bytes that arrived for one parameter, and stamps it with the time.
    virtual void SetParameterRawValue(std::int32_t id, std::span<const std::uint8_t> bytes) = 0;
    /// Runs what follows an edited value.
    virtual void NotifyValueChanged(std::int32_t id) = 0;
    /// Runs all updaters, each guarded on its own.
    virtual void RunUpdaters() = 0;

    /// Tells every control of the data set.
    virtual void Notify(UpdateCode code, std::int32_t id) = 0;
    /// The same for an id in decimal digits. Any other text goes to all controls as it is, past the filter.
    virtual void NotifyByText(UpdateCode code, const Text& id) = 0;
    virtual void SetUIManager(IControlNotifier* manager) = 0;
    /// The ProgID of a control that shows this data set.
    virtual void AddControlKey(Text controlKey) = 0;
    virtual const std::vector<Text>& GetControlKeys() const = 0;
    virtual void SetNotificationFilter(const INotificationFilter* filter) = 0;

    // Lists of parameters, by ascending id unless it says otherwise

    /// In the order of creation.
    virtual std::vector<std::int32_t> GetRegisteredParameterIds() const = 0;
    /// An id that was registered twice counts twice.
    virtual std::size_t GetRegistrationCount() const = 0;
    /// Those that the device lets read.
    virtual std::vector<std::int32_t> GetReadableParameterIds() const = 0;
    /// The highest rank first.
    virtual std::vector<std::int32_t> GetParameterIdsWithUpdaters() const = 0;
    /// Those whose edited value differs from the stored one.
    virtual std::vector<std::int32_t> GetEditedParameterIds() const = 0;
    /// Those whose stored value is another in the other data set, which has the same parameters.
    virtual std::vector<std::int32_t> GetDifferingParameterIds(const IVirtualMemory& other) const = 0;

    // The data set itself

    virtual std::u16string_view GetName() const = 0;
    virtual DataSetKind GetDataSetKind() const = 0;
    virtual DataSetId GetDataSetId() const = 0;
    /// The parameter set calls it when it takes the data set in.
    virtual void SetOwner(IParameters& owner, DataSetId id) = 0;
};
