#pragma once

#include "device_model/CommandIdentifier.h"
#include "device_model/CommandStore.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

class ICommonServices;
class ICommunicationOptimizer;
class IParameters;

/// Builds the data of requests from the active data set and stores the data of responses in it. An unknown command or
/// transaction has no data.
class CCommandAssembler
{
public:
    CCommandAssembler(ICommonServices& services, IParameters& parameters);

    CCommandStore& GetCommandStore() { return m_store; }

    std::vector<std::uint8_t> AssembleRequest(const CCommandIdentifier& identifier) const;

    /// How many bytes the response has.
    std::size_t GetResponseLength(const CCommandIdentifier& identifier) const;
    /// Throws a `CBaseException` when the response is too short; what came before that stays stored. The optimizer, if
    /// there is one, learns which parameters have arrived.
    void DisassembleResponse(const CCommandIdentifier& identifier, std::span<const std::uint8_t> response,
                             ICommunicationOptimizer* optimizer) const;
    /// Call it after a failed exchange. The parameters of the response no longer count as the device's values.
    void InvalidateResponseParameters(const CCommandIdentifier& identifier) const;

private:
    IParameters& m_parameters;
    CCommandStore m_store;
};
