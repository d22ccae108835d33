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
    void TakeBackChange(std::int32_t parameterId) override;
    void HandleCommunicationRequest(const CommunicationRequest& request) override;
    ICommunicationOptimizer& GetOptimizer() override { return m_optimizer; }
    void LeaveLostAnswersToCaller(bool isOn) override { m_areLostAnswersLeftToCaller = isOn; }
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

    /// Returns false when the user has to be told at once.
    bool CollectFailure(const Text& reason);
    /// Tells the user that something has failed, or keeps it for the caller who collects all failures.
    void TellUser(const Text& message);
    /// Tells the user that a command got no answer, unless the caller does it.
    void ReportLostAnswer(const Text& message);

    const CHartBaseLibraryInterfaces m_library;
    ICommonServices& m_services;
    IParameters& m_parameters;

private:
    using Action = std::int32_t ParameterActions::*;

    bool WriteOrTakeBack(std::int32_t parameterId);
    bool IsReadable(std::int32_t parameterId) const;
    void ReadDependentParameters(std::int32_t parameterId);
    /// Tries again to learn what the value means. The device may have been busy before.
    void ReadUnknownMeanings(std::int32_t parameterId);
    void ReadUnitParameters(TransactionItems response);
    /// Most write commands carry more than one value. So this reads the other values first, unless they were read
    /// lately or changed. Otherwise, the command would overwrite what the device has.
    void ReadUnknownValues(const CCommandIdentifier& writeCommand, std::int32_t writtenId);
    /// Ends the write while the device hasn't told what the value means. The user may have entered the opposite.
    void DemandMeaning(std::int32_t writtenId);
    /// Ends the write when it needs a choice that only the user can tell, and he hasn't made it lately.
    void DemandChoice(std::int32_t writtenId);
    /// Ends the write when the unit is no longer the one in which the user has entered the number.
    void DemandUnit(std::int32_t writtenId);
    /// Ends the write and tells the user why.
    [[noreturn]] void RefuseEntry(const Text& reason);
    std::vector<std::int32_t> FindUnknownValues(const CCommandIdentifier& writeCommand, std::int32_t writtenId);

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
