#pragma once

#include "platform/xml/Document.h"

#include <cstdint>
#include <memory>
#include <string_view>

class CApplicationViewBase;
class CNavigationArea;
class CUIController;

/// Creates views that only one user interface has. Returns null for all others.
class ICustomViewFactory
{
public:
    virtual ~ICustomViewFactory() = default;
    virtual std::unique_ptr<CApplicationViewBase> CreateCustomView(std::int32_t viewId, const Xml::Node& element) = 0;
};

/// Builds the navigation and the views from a layout description, and passes them to the controller.
class CLayoutDescriptionParser
{
public:
    CLayoutDescriptionParser(CUIController& controller, CNavigationArea& navigation, ICustomViewFactory* customViews)
        : m_controller(controller), m_navigation(navigation), m_customViews(customViews)
    {
    }

    /// Keeps the selected entry if it still exists. A text that isn't XML changes nothing.
    void Parse(std::u16string_view description);

private:
    /// Returns whether the description has entries. If it has none, the tree stays as it is.
    bool ParseNavigationArea(const Xml::Document& document);
    void ParseApplicationArea(const Xml::Document& document);
    std::unique_ptr<CApplicationViewBase> CreateView(const Xml::Node& element);
    std::unique_ptr<CApplicationViewBase> CreateCustomView(const Xml::Node& element);

    CUIController& m_controller;
    CNavigationArea& m_navigation;
    ICustomViewFactory* const m_customViews;
};
