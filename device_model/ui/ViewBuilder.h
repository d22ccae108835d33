#pragma once

#include <cstdint>
#include <string>
#include <string_view>

class CParameterDescriptionBuilder;
class IOperations;
class IParameters;
class IVirtualMemory;

/// Answers requests for the values of many controls with one `ViewData` document. It keeps nothing between requests,
/// so any thread may ask. What fails is logged and answered by an empty document.
class CViewBuilder
{
public:
    CViewBuilder(const IParameters& parameters, const IOperations& operations,
                 const CParameterDescriptionBuilder& descriptions)
        : m_parameters(parameters), m_operations(operations), m_descriptions(descriptions)
    {
    }

    /// For a `ListOfControls`. A control may ask for the value of the offline data set instead.
    std::u16string GetViewData(const IVirtualMemory& dataSet, std::u16string_view controls) const;
    /// For all controls of a page in a `UILayoutDescription`.
    std::u16string GetViewData(const IVirtualMemory& dataSet, std::u16string_view layout, std::int32_t viewId) const;

private:
    const IParameters& m_parameters;
    const IOperations& m_operations;
    const CParameterDescriptionBuilder& m_descriptions;
};
