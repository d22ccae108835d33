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

/// A data set finds parameters by their ids, and holds the bytes of their values.
///
/// Once it is filled, any thread may use it. The bytes are read and written only here, under the lock of the parameter
/// set, and callers get copies. Updaters, observers, validators, notifications and the log run without that lock. So
/// don't hold it when you call `SetParameterRawValue`, `CancelEdit` or a setter of a value.
///
/// Parameters live as long as their data set.
class IVirtualMemory : public IParameterBufferAdministration
{
public:
    // Parameters

    /// Adds a parameter. If the id is taken, this is logged, and the new parameter replaces the old one, which stays
    /// alive.
    virtual void RegisterParameter(std::unique_ptr<CParameterBase> parameter) = 0;
    virtual bool HasParameter(std::int32_t id) const = 0;
    /// Returns null when there is no such parameter.
    virtual CParameterBase* FindParameter(std::int32_t id) const = 0;
    /// Returns null and writes to the log when there is no such parameter.
    virtual CParameterBase* GetParameter(std::int32_t id) const = 0;
    /// Returns null also for arrays, collections and images.
    virtual CPrimitiveParameter* FindPrimitiveParameter(std::int32_t id) const = 0;
    /// Throws a standard exception for an unknown id and for arrays, collections and images.
    virtual CPrimitiveParameter& GetPrimitiveParameter(std::int32_t id) const = 0;
    /// Throws also for texts and dates.
    virtual CPrimitiveParameter& GetNumericParameter(std::int32_t id) const = 0;

    // Bytes of the values

    /// Adds the bytes of a value, which are 0 at first, and returns their offset. The values are in the order in which
    /// they were added, and stored instances depend on it.
    virtual std::size_t ReserveBytes(std::size_t size) = 0;
    virtual void ReadBytes(ImageView view, std::size_t offset, std::span<std::uint8_t> target) const = 0;
    /// Returns whether the bytes have changed. When you write to both views, only the stored bytes are compared, and an
    /// edit of the value stays.
    virtual bool WriteBytes(ImageView view, std::size_t offset, std::span<const std::uint8_t> bytes) = 0;

    /// Returns a copy of all values.
    virtual CBinaryBuffer GetImage(ImageView view) const = 0;
    /// Returns the values to save. During a transfer, these are the ones from before it began.
    virtual CBinaryBuffer GetSavedImage() const = 0;
    /// Replaces all values. If the image is too short, the remaining parameters become 0. No updaters run. Afterwards,
    /// no value counts as known.
    virtual void SetImage(ImageView view, CBinaryBuffer image) = 0;

    /// Notes that the user has chosen this value, so that the edit counts as a change even if the bytes are the same.
    /// Data sets that don't talk to the device ignore the call.
    virtual void MarkAsEntered(std::size_t offset, EntryEnd end) = 0;
    /// Returns whether the user has entered something that no order has yet.
    virtual bool IsEdited(std::size_t offset, std::size_t size) const = 0;
    /// Stores the edit of these bytes as known values, and leaves the rest of the edit open.
    virtual void CommitEdit(std::size_t offset, std::size_t size) = 0;
    /// Gives up the edit of these bytes alone.
    virtual void DropEdit(std::size_t offset, std::size_t size) = 0;

    // Orders write what the user has entered. Until an order ends, its values stay in their fields, and only what he
    // enters anew counts as edited. Later orders have higher numbers.

    /// Passes the edit of this value on to an order.
    virtual void AddToOrder(int order, std::size_t offset, std::size_t size) = 0;
    /// Returns the last order that has this value, or 0 when there is none.
    virtual int GetOrder(std::size_t offset) const = 0;
    /// Call it before the order is written. `CancelEdit` removes only orders that haven't begun.
    virtual void BeginOrder(int order) = 0;
    /// Returns whether `CancelEdit` came too late for the order.
    virtual bool IsCancelledTooLate(int order) const = 0;
    virtual void EndOrder(int order) = 0;

    /// Returns whether the value was written to both views or committed. Then it is the device's, or in the offline
    /// data set, somebody has entered it or read it from a device. Others are defaults, or come from a file or from a
    /// former device.
    virtual bool IsKnown(std::size_t offset) const = 0;
    /// Call it when the device may have another value by now.
    virtual void ForgetValue(std::size_t offset, std::size_t size) = 0;
    /// Call it when another device may answer.
    virtual void ForgetDeviceValues() = 0;

    /// Returns the lock of the parameter set, for work on several values that belong together, or null without a set.
    virtual Threading::CCriticalSection* GetLock() const = 0;

    // Changes

    /// Stores the bytes that have arrived for one parameter, together with the time.
    virtual void SetParameterRawValue(std::int32_t id, std::span<const std::uint8_t> bytes) = 0;
    /// Does what must follow the edit of a value: runs updaters, observers and notifications.
    virtual void NotifyValueChanged(std::int32_t id) = 0;
    /// Runs all updaters. If one fails, the others still run.
    virtual void RunUpdaters() = 0;
    /// Gives the menus of the user interfaces to all updaters, and runs them.
    virtual void UpdateWithContext(IMenuBuilder& menus) = 0;

    /// Notifies the controls of the data set, except those for which the filter holds the notification back.
    virtual void Notify(UpdateCode code, std::int32_t id) = 0;
    /// Does the same when the text is an id in decimal digits. Any other text goes to all controls unchanged, without
    /// the filter.
    virtual void NotifyByText(UpdateCode code, const Text& id) = 0;
    virtual void SetUIManager(IControlNotifier* manager) = 0;
    /// Adds a control that shows this data set. The key is its ProgID.
    virtual void AddControlKey(Text controlKey) = 0;
    virtual const std::vector<Text>& GetControlKeys() const = 0;
    virtual void SetNotificationFilter(const INotificationFilter* filter) = 0;

    // Lists of parameters, by ascending id unless the comment says otherwise

    /// Lists the parameters in the order of their creation.
    virtual std::vector<std::int32_t> GetRegisteredParameterIds() const = 0;
    /// Returns how many parameters were registered. An id that was registered twice counts twice.
    virtual std::size_t GetRegistrationCount() const = 0;
    /// Lists the parameters that can be read from the device.
    virtual std::vector<std::int32_t> GetReadableParameterIds() const = 0;
    /// Lists the parameters with updaters. Those with the highest rank come first.
    virtual std::vector<std::int32_t> GetParameterIdsWithUpdaters() const = 0;
    /// Lists the parameters with changes that aren't stored yet.
    virtual std::vector<std::int32_t> GetEditedParameterIds() const = 0;
    /// Lists the parameters whose stored values differ between the two data sets. The other one must have the same
    /// parameters.
    virtual std::vector<std::int32_t> GetDifferingParameterIds(const IVirtualMemory& other) const = 0;

    // Data set

    virtual std::u16string_view GetName() const = 0;
    virtual DataSetKind GetDataSetKind() const = 0;
    virtual DataSetId GetDataSetId() const = 0;
    /// Called by the parameter set when the data set is added to it.
    virtual void SetOwner(IParameters& owner, DataSetId id) = 0;
};
