#pragma once

#include "device_model/Command.h"
#include "device_model/CommandAssembler.h"
#include "device_model/CommandSelector.h"
#include "device_model/ParameterDefinition.h"
#include "device_model/services/CommunicationOptimizer.h"
#include "device_model/services/HartBaseLibraryInterfaces.h"
#include "device_model/services/IHARTCommunication.h"
#include "platform/text/Text.h"

#include <string_view>
#include <utility>
#include <vector>

class CBaseException;
class IOperations;

/// Finds the commands that read and write parameters. The derived class sends them.
class CCommunicationService : public IHARTCommunication
{
public:
    CCommunicationService(const CHartBaseLibraryInterfaces& library, ICommonServices& services, IParameters& parameters,
                          IOperations& operations);

    bool ReadParameter(std::int32_t parameterId) override;
    bool WriteParameter(std::int32_t parameterId, ReadBack readBack) override;
    bool WriteChange(CWriteOrder& order, std::int32_t parameterId, ReadBack readBack) override;
    void HandleCommunicationRequest(const CommunicationRequest& request) override;
    ICommunicationOptimizer& GetOptimizer() override { return m_optimizer; }
    bool LeaveLostAnswersToCaller(bool isOn) override { return std::exchange(m_areLostAnswersLeftToCaller, isOn); }
    void CollectFailures(std::vector<std::u16string>* reasons) override { m_failures = reasons; }

    CCommandAssembler& GetCommandAssembler() override { return m_assembler; }
    CCommandSelector& GetCommandSelector() override { return m_selector; }
    CCommandIdentifier GetCommandIdentifierForParameterRead(std::int32_t parameterId) override;
    CCommandIdentifier GetCommandIdentifierForParameterWrite(std::int32_t parameterId) override;
    bool ExecuteReadCommand(const CCommandIdentifier& identifier) override;
    bool ExecuteWriteCommand(const CCommandIdentifier& identifier) override;
    bool IsCarriedOut(const CCommandIdentifier& identifier, CDataExchangeStatus status) override;

protected:
    /// Returns null when the command doesn't know the code.
    const CHARTResponseCode* FindResponseCode(const CCommandIdentifier& identifier, std::uint8_t code);
    /// If the command sends an index, sets it to the element that the identifier names.
    void ApplyIndexValue(const CCommandIdentifier& identifier);

    /// Keeps the reason for a caller who collects all failures. Returns false when there is none, so that the user has
    /// to be told at once.
    bool LeaveToCaller(const Text& reason);
    /// Tells the user that something has failed, or keeps it for the caller who collects all failures.
    void TellUser(const Text& message);
    /// Tells the user that a command got no answer, unless the caller does it.
    void ReportLostAnswer(const Text& message);

    /// Throws when the next command could reach another device.
    virtual void CheckDevice() = 0;

    const CHartBaseLibraryInterfaces m_library;
    ICommonServices& m_services;
    IParameters& m_parameters;

private:
    using Action = std::int32_t ParameterActions::*;

    bool WriteCurrentValue(std::int32_t parameterId);
    bool WriteOrdered(CWriteOrder& order, std::int32_t parameterId);
    bool IsReadable(std::int32_t parameterId) const;
    void ReadDependentParameters(std::int32_t parameterId);
    /// Tries again to learn what the value means. The device may have been busy before.
    void ReadUnknownMeanings(std::int32_t parameterId);
    void ReadUnitParameters(TransactionItems response);
    /// Lists the parameters that a write command carries, without the indexes that it sets itself.
    std::vector<std::int32_t> FindCarriedParameters(const CCommandIdentifier& writeCommand);
    /// Most write commands carry more than one value. So this reads those that the order doesn't change. Otherwise, the
    /// command would undo what somebody else has changed.
    void ReadOtherValues(CWriteOrder& order, const CCommandIdentifier& writeCommand);
    CDataExchangeStatus Write(const CCommandIdentifier& identifier);
    /// Returns why the change can't be written as the user has meant it, or an empty text.
    std::u16string FindObstacle(CWriteOrder& order, const CWriteOrder::Change& change) const;
    bool SendChanges(CWriteOrder& order, const CCommandIdentifier& writeCommand);
    /// Stores what the device has accepted and not sent back.
    void StoreAccepted(const std::vector<CWriteOrder::Change>& changes, const CCommandIdentifier& writeCommand);
    /// Runs `write`, unless the parameter is hidden or read-only, and then reads the dependents if wanted.
    template <typename Work>
    bool WriteGuarded(std::int32_t parameterId, ReadBack readBack, Work write);

    CCommandIdentifier PrepareCommand(std::int32_t parameterId, TransferDirection direction);
    void SetIndexParameterValue(ParameterPreset preset);

    void ExecuteActions(TransactionItems items, Action action);
    /// Runs the device method. If it fails, this is logged, and an exception ends the read or write. The user is told
    /// only when the method should have run before a read.
    void ExecuteAction(std::int32_t methodId, Action action);

    /// Reports the error and throws it again, unless it was reported before.
    void ReportFailure(const CBaseException& error, std::int32_t parameterId, std::u16string_view message,
                       std::u16string_view textKey);

    IOperations& m_operations;
    CCommandSelector m_selector;
    CCommandAssembler m_assembler;
    CCommunicationOptimizer m_optimizer;
    bool m_isReadingDependents = false;
    bool m_areLostAnswersLeftToCaller = false;
    std::vector<std::u16string>* m_failures = nullptr;
};
