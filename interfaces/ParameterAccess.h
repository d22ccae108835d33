#pragma once

#include "interfaces/ParameterTypeClass.h"
#include "interfaces/ui/DataSetCode.h"
#include "platform/com/Unknown.h"
#include "platform/text/Text.h"

/// Tells `IParameterAccess::ManageEditSession` what to do. Some actions need a text.
enum class EditSessionAction : std::int32_t
{
    /// The text is `RepeatedCheck` when a window tries again by itself. Otherwise, the user wants the device, and is
    /// told when it can't be reached. `IdentityCheckFinished` follows, except when a window asks without a channel.
    CheckConsistency = 0,
    /// The text is "CancelConsistencyUpload".
    CancelConsistencyUpload = 1,
    Commit = 2,
    Cancel = 3,
    /// The text is the id of a parameter.
    ReadParameter = 4,
    /// The text is the id of a parameter.
    WriteParameter = 5,
    CancelReads = 6,
    CancelWrites = 7,
    /// The text is the id of a function.
    Print = 8,
    RegisterUserDocumentation = 9,
    /// The text is the message that the window is about to show. Returns false when the user has already been told.
    ReportUploadFailure = 11,
    /// The text is a `ListOfControls` document.
    RunPreEditActions = 12,
    /// The text is the id of a parameter.
    RunPostEditActions = 13,
    /// Ends the edit of a window that closes, or of an online page that the user leaves. Offline, he is asked whether
    /// to keep it. Online, it is given up, and what was applied is still written.
    ConfirmClose = 14,
    /// The text is an `ApplyData` element.
    ApplyValue = 15,
    /// The text is the id of a parameter.
    RefreshNavigation = 16,
    /// The text is the identifier of a HART command.
    ExecuteCommand = 17,
};

constexpr std::u16string_view RepeatedCheck = u"RepeatedCheck";

/// Reads and changes the parameters of an instance for a user interface. Nothing here waits for the device.
///
/// `GetFunctionId` returns the data-set code. The requester is a text of the caller's choice. Requests can be cancelled
/// by it.
class IParameterAccess : public IUnknown
{
public:
    static constexpr Guid Iid = u"DA3367B7-D428-4EC1-B193-ADE5705DCC33"_guid;

    virtual HRESULT GetLayoutDescription(const Text& progId, DataSetCode dataSetCode, Text* layout) = 0;
    virtual HRESULT GetViewDataByViewId(const Text& progId, DataSetCode dataSetCode, std::int32_t viewId,
                                        Text* viewData) = 0;
    virtual HRESULT GetViewData(DataSetCode dataSetCode, const Text& controls, Text* viewData) = 0;
    virtual HRESULT GetParameterDescription(DataSetCode dataSetCode, std::int32_t parameterId,
                                            ParameterTypeClass* typeClass, Text* description) = 0;
    /// `answer` says why the value was refused, or is empty when it was accepted. The pointer may be null.
    virtual HRESULT SetParameterValue(DataSetCode dataSetCode, std::int32_t parameterId, const Text& value,
                                      Text* answer) = 0;
    virtual HRESULT RequestParameterRead(DataSetCode dataSetCode, const Text& requester, std::int32_t parameterId,
                                         VariantBool first, VariantBool* accepted) = 0;
    virtual HRESULT RequestParameterWrite(DataSetCode dataSetCode, const Text& requester, std::int32_t parameterId,
                                          VariantBool first, VariantBool* accepted) = 0;
    virtual HRESULT CancelParameterReads(const Text& requester, VariantBool all, VariantBool* done) = 0;
    virtual HRESULT CancelParameterWrites(const Text& requester, VariantBool all, VariantBool* done) = 0;
    virtual HRESULT ManageEditSession(DataSetCode dataSetCode, EditSessionAction action, const Text& text,
                                      VariantBool* result) = 0;
    /// Leaves the code as it is for a function that has no data set.
    virtual HRESULT GetFunctionId(const Text& functionCall, DataSetCode* dataSetCode) = 0;
    virtual HRESULT GetViewLayoutDescription(const Text& progId, DataSetCode dataSetCode, std::int32_t viewId,
                                             Text* layout) = 0;
};
