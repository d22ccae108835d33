#pragma once

#include "platform/xml/Document.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

class CParameterDescriptionBuilder;
class IOperations;
class IParameters;
class IVirtualMemory;
enum class Editing : bool;

/// Answers requests for the values of many controls with one `ViewData` document. It keeps nothing between requests, so
/// any thread may ask. When it fails, it logs this and returns an empty document.
class CViewBuilder
{
public:
    CViewBuilder(const IParameters& parameters, const IOperations& operations,
                 const CParameterDescriptionBuilder& descriptions)
        : m_parameters(parameters), m_operations(operations), m_descriptions(&descriptions)
    {
    }

    void SetParameterDescriptionBuilder(const CParameterDescriptionBuilder& builder) { m_descriptions = &builder; }

    /// For a `ListOfControls`. A control may ask for the value of the offline data set instead.
    std::u16string GetViewData(const IVirtualMemory& dataSet, std::u16string_view controls) const;
    /// For all controls of a page in a `UILayoutDescription`.
    std::u16string GetViewData(const IVirtualMemory& dataSet, std::u16string_view layout, std::int32_t viewId) const;

    /// Those of the page that show a parameter or run a method.
    static std::vector<Xml::Node> SelectControls(const Xml::Document& layout, std::int32_t viewId);

private:
    /// Nothing for a tag that is neither the number of a parameter nor the name of a method.
    void AddControlData(const Xml::Node& answer, const IVirtualMemory& dataSet, std::u16string_view tag,
                        Editing editing) const;

    const IParameters& m_parameters;
    const IOperations& m_operations;
    const CParameterDescriptionBuilder* m_descriptions;
};
