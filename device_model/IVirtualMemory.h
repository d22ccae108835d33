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
class IMenuBuilder;
class INotificationFilter;
class IParameters;
class IControlNotifier;

/// A data set: parameters by their ids, and the bytes of their values.
///
/// Any thread may use it once it is filled. The bytes are read and written only here, under the lock of the parameter
/// set, and callers get copies. No lock is held while updaters, observers, validators, notifications and the log run;
/// so don't call `SetParameterRawValue`, `CancelEdit` or a setter of a value while you hold it.
///
/// Parameters live as long as their data set.
class IVirtualMemory : public IParameterBufferAdministration
{
public:
    // Parameters

    /// When the id is taken, this is logged and the new parameter replaces the old one, which stays alive.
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

    /// Adds the bytes of a value, all 0, and returns their offset. Values are laid out in the order of creation. Stored
    /// instances depend on it.
    virtual std::size_t ReserveBytes(std::size_t size) = 0;
    virtual void ReadBytes(ImageView view, std::size_t offset, std::span<std::uint8_t> target) const = 0;
    /// Returns whether the bytes have changed. For both views, the stored bytes count. If those are the same, an edit
    /// of them stays.
    virtual bool WriteBytes(ImageView view, std::size_t offset, std::span<const std::uint8_t> bytes) = 0;

    /// A copy of all values.
    virtual CBinaryBuffer GetImage(ImageView view) const = 0;
    /// The values to save: the stored ones, or those from before a transfer that has not ended.
    virtual CBinaryBuffer GetSavedImage() const = 0;
    /// Replaces all values. Parameters beyond the end of the image become 0. Runs no updaters. No value counts as read
    /// from the device or as changed.
    virtual void SetImage(ImageView view, CBinaryBuffer image) = 0;

    /// The user has chosen this value, so its edit counts as a change even if the bytes are the same. It ends with the
    /// edit, or when the device tells the value. Only for a data set that talks to the device.
    virtual void MarkAsEntered(std::size_t offset) = 0;
    virtual bool IsEdited(std::size_t offset, std::size_t size) const = 0;
    /// Stores the edit of these bytes alone.
    virtual void CommitEdit(std::size_t offset, std::size_t size) = 0;

    /// Bytes that are written to both views count as read from the device.
    virtual ValueOrigin GetOrigin(std::size_t offset, std::size_t size) const = 0;
    /// Replaces a changed value by the last one that was read from the device. An open edit of it stays. The device may
    /// have another value by now, so it counts as unknown.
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
    /// The same, after the updaters were given the menus of the user interfaces.
    virtual void UpdateWithContext(IMenuBuilder& menus) = 0;

    /// Tells every control of the data set.
    virtual void Notify(UpdateCode code, std::int32_t id) = 0;
    /// The same for an id in decimal digits. Any other text is sent to all controls unchanged, and is not filtered.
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
    /// Parameters that can be read from the device.
    virtual std::vector<std::int32_t> GetReadableParameterIds() const = 0;
    /// The highest rank first.
    virtual std::vector<std::int32_t> GetParameterIdsWithUpdaters() const = 0;
    /// Parameters whose edited value differs from the stored one.
    virtual std::vector<std::int32_t> GetEditedParameterIds() const = 0;
    /// Parameters whose stored value differs in the other data set, which has the same parameters.
    virtual std::vector<std::int32_t> GetDifferingParameterIds(const IVirtualMemory& other) const = 0;

    // The data set itself

    virtual std::u16string_view GetName() const = 0;
    virtual DataSetKind GetDataSetKind() const = 0;
    virtual DataSetId GetDataSetId() const = 0;
    /// The parameter set calls it when the data set is added.
    virtual void SetOwner(IParameters& owner, DataSetId id) = 0;
};
