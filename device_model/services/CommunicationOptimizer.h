#pragma once

#include "device_model/ICommunicationOptimizer.h"

#include <mutex>
#include <set>
#include <span>
#include <vector>

class CCommandSelector;
class CCommandStore;
class IParameters;

class CCommunicationOptimizer final : public ICommunicationOptimizer
{
public:
    CCommunicationOptimizer(IParameters& parameters, const CCommandSelector& selector, const CCommandStore& commands)
        : m_parameters(parameters), m_selector(selector), m_commands(commands)
    {
    }

    void MarkAsRead(std::int32_t parameterId) override;
    void UnmarkAsRead(std::int32_t parameterId) override;
    bool IsReadRequired(std::int32_t parameterId) override;
    std::vector<std::int32_t> GetCommandParameters(std::int32_t parameterId) const override;
    void UnmarkCommandParameters(std::int32_t parameterId) override;
    void Reset() override;

private:
    struct Delivery
    {
        std::int32_t parameterId;
        /// Says whether the item is reached through an array or a collection, and so can stand for different
        /// parameters.
        bool isSelected;
    };
    /// Lists what the read command of the parameter brings. Returns nothing when there is no such command.
    std::vector<Delivery> FindDeliveries(std::int32_t parameterId) const;

    IParameters& m_parameters;
    const CCommandSelector& m_selector;
    const CCommandStore& m_commands;

    std::mutex m_lock;
    std::set<std::int32_t> m_delivered;
};

/// Selects the parameters that must be read. It leaves out those that come with others, and those that can't be read.
/// From then on, the selected ones count as on their way.
std::vector<std::int32_t> SelectRequiredReads(ICommunicationOptimizer& optimizer,
                                              std::span<const std::int32_t> parameterIds);
