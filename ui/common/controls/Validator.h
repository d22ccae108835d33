#pragma once

#include "ui/common/controls/ControlData.h"

#include <memory>

class ITextResource;

/// Checks what the user has typed.
class IValidator
{
public:
    virtual ~IValidator() = default;
    /// Why the text can't be taken; nothing when it can.
    virtual std::optional<std::u16string> FindError(std::u16string_view text) const = 0;
};

/// Null when there is no description, its type is not known, or a limit can't be read. The texts outlive the validator.
std::unique_ptr<IValidator> CreateValidator(const std::optional<ValidatorDescription>& description,
                                            const ITextResource& texts);
