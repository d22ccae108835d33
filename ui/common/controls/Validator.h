#pragma once

#include "ui/common/controls/ControlData.h"

#include <memory>

class ITextResource;

/// Checks what the user has typed.
class IValidator
{
public:
    virtual ~IValidator() = default;
    /// Returns what is wrong with the text, or nothing when it is valid.
    virtual std::optional<std::u16string> FindError(std::u16string_view text) const = 0;
};

/// Returns null without a description, for an unknown type, or when a limit can't be read. `texts` must outlive the
/// validator.
std::unique_ptr<IValidator> CreateValidator(const std::optional<ValidatorDescription>& description,
                                            const ITextResource& texts);
