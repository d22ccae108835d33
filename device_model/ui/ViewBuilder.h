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

/// Returns the values of many controls in one `ViewData` document. It keeps nothing between requests, so any thread may
/// use it. If it fails, this is logged, and the document is empty.
class CViewBuilder
{
public:
    CViewBuilder(const IParameters& parameters, const IOperations& operations,
                 const CParameterDescriptionBuilder& descriptions)
        : m_parameters(parameters), m_operations(operations), m_descriptions(&descriptions)
    {
    }

    void SetParameterDescriptionBuilder(const CParameterDescriptionBuilder& builder) { m_descriptions = &builder; }

    /// Takes a `ListOfControls` document. A control in it may ask for the value of the offline data set.
    std::u16string GetViewData(const IVirtualMemory& dataSet, std::u16string_view controls) const;
    /// Takes a page of a `UILayoutDescription`, and returns the values of all its controls.
    std::u16string GetViewData(const IVirtualMemory& dataSet, std::u16string_view layout, std::int32_t viewId) const;

    /// Returns the controls of the page that have a tag, which names a parameter or a method.
    static std::vector<Xml::Node> SelectControls(const Xml::Document& layout, std::int32_t viewId);

private:
    /// Adds nothing when the tag is neither the id of a parameter nor the name of a method.
    void AddControlData(const Xml::Node& answer, const IVirtualMemory& dataSet, std::u16string_view tag,
                        Editing editing) const;

    const IParameters& m_parameters;
    const IOperations& m_operations;
    const CParameterDescriptionBuilder* m_descriptions;
};
