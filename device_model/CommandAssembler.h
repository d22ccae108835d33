#pragma once

#include "device_model/CommandIdentifier.h"
#include "device_model/CommandStore.h"
#include "device_model/WriteOrder.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

class ICommonServices;
class ICommunicationOptimizer;
class IParameters;

/// Builds the data of requests from the active data set, and stores the data of responses in it. When the command or
/// the transaction is unknown, there are no data.
class CCommandAssembler
{
public:
    CCommandAssembler(ICommonServices& services, IParameters& parameters);

    CCommandStore& GetCommandStore() { return m_store; }

    std::vector<std::uint8_t> AssembleRequest(const CCommandIdentifier& identifier) const;

    /// Returns how many bytes the response should have.
    std::size_t GetResponseLength(const CCommandIdentifier& identifier) const;
    /// Stores the values of a response. Throws a `CBaseException` when the response is too short, but the values before
    /// the missing ones stay stored. If there is an optimizer, the parameters that have arrived may be read again.
    void DisassembleResponse(const CCommandIdentifier& identifier, std::span<const std::uint8_t> response,
                             ICommunicationOptimizer* optimizer) const;
    /// Marks the parameters of the response as no longer valid. Call it after a failed exchange.
    void InvalidateResponseParameters(const CCommandIdentifier& identifier) const;

private:
    friend class CSentChanges;

    IParameters& m_parameters;
    CCommandStore m_store;
    std::span<const CWriteOrder::Change> m_changes;
};

/// Until the end of the scope, requests carry these changes in place of the stored values.
class CSentChanges
{
public:
    CSentChanges(CCommandAssembler& assembler, std::span<const CWriteOrder::Change> changes) : m_assembler(assembler)
    {
        m_assembler.m_changes = changes;
    }
    ~CSentChanges() { m_assembler.m_changes = {}; }
    CSentChanges(const CSentChanges&) = delete;
    CSentChanges& operator=(const CSentChanges&) = delete;

private:
    CCommandAssembler& m_assembler;
};
