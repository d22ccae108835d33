#pragma once

#include "interfaces/DTMBaseServices.h"
#include "platform/com/ComPtr.h"
#include "ui/common/controls/TextResource.h"

/// Gets texts from the core. Numbered texts that the core lacks come from a built-in table.
class CTextProvider : public ITextResource
{
public:
    void SetServices(ComPtr<IDTMBaseServices> services) { m_services = std::move(services); }

    /// All functions throw when the core fails. A missing text isn't a failure.
    std::u16string GetText(std::u16string_view key) const override;
    std::u16string GetTextById(std::uint32_t id) const override;
    /// Returns the key itself when it has no text. Some names are keys and others are plain texts.
    std::u16string Translate(std::u16string_view key) const;

private:
    ComPtr<IDTMBaseServices> m_services;
};
