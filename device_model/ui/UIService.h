/*
 * Declares the service that connects the user interface to parameters, operations and layouts. It
 * owns the two builders that describe parameters and collect view data, and borrows everything
 * else. The view builder works with the description builder owned here, so the two members depend
 * on each other in order and lifetime.
 */
#pragma once

#include "device_model/ui/IUIService.h"
#include "device_model/ui/ParameterDescriptionBuilder.h"
#include "device_model/ui/ViewBuilder.h"

#include <memory>

class ICommonServices;
class ILayoutBuilder;
class IOperations;
class IParameters;

class CUIService final : public IUIService
{
public:
    CUIService(ICommonServices& services, IParameters& parameters, IOperations& operations, ILayoutBuilder& layouts);

    std::u16string GetLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet) override;
    std::u16string GetViewLayoutDescription(UserRoles roles, std::u16string_view progId, DataSetId dataSet,
                                            std::int32_t viewId) override;
    std::u16string GetNavigationLayoutDescription(std::u16string_view progId, DataSetId dataSet) override;

    std::u16string GetViewData(DataSetId dataSet, std::u16string_view controls) override;
    std::u16string GetViewData(UserRoles roles, std::u16string_view progId, DataSetId dataSet,
                               std::int32_t viewId) override;
    std::u16string GetParameterDescription(DataSetId dataSet, std::int32_t parameterId) override;
    ParameterTypeClass GetParameterTypeClass(DataSetId dataSet, std::int32_t parameterId) override;

    /* Returns an empty text when the value was accepted, otherwise the reason for the user. */
    std::u16string SetEngineeringValue(DataSetId dataSet, std::int32_t parameterId, std::u16string_view text) override;

    void ExecutePreEditActions(DataSetId dataSet, std::u16string_view layout, std::int32_t viewId) override;
    void ExecutePreEditActions(DataSetId dataSet, std::u16string_view controls) override;
    bool ExecutePostEditAction(DataSetId dataSet, std::int32_t parameterId) override;

    void SetParameterDescriptionBuilder(std::unique_ptr<CParameterDescriptionBuilder> builder) override;
    void SetDevicePicture(std::u16string_view path) override;
    void SetMaxValueAge(std::int32_t seconds) override;

private:
    /* Both public overloads end here. It doesn't catch exceptions; they do. */
    void ExecutePreEditActions(DataSetId dataSet, const std::vector<Xml::Node>& controls);

    /* The service doesn't own these four objects, so they must outlive it. */
    ICommonServices& m_services;
    IParameters& m_parameters;
    IOperations& m_operations;
    ILayoutBuilder& m_layouts;
    /* Must stay above m_views, whose constructor gets a reference to this object. It is also
       destroyed after m_views. */
    std::unique_ptr<CParameterDescriptionBuilder> m_descriptions = std::make_unique<CParameterDescriptionBuilder>();
    /* Keeps a pointer to the description builder, so whoever replaces m_descriptions must update
       it too. */
    CViewBuilder m_views;
};
