#pragma once

#include "interfaces/DTMBaseServices.h"
#include "platform/com/ComPtr.h"
#include "ui/common/shell/TextResource.h"

/// Takes the texts from the core, and numbered ones from a table of its own when the core has none.
class CTextProvider : public ITextResource
{
public:
    void SetServices(ComPtr<IDTMBaseServices> services) { m_services = std::move(services); }

    /// Throws when the core fails, as do the others. A missing text is no failure.
    std::u16string GetText(std::u16string_view key) const override;
    std::u16string GetTextById(std::uint32_t id) const override;
    /// The key itself when it has no text: some names are keys, some are not.
    std::u16string Translate(std::u16string_view key) const;

private:
    std::u16string Ask(std::u16string_view key) const;

    ComPtr<IDTMBaseServices> m_services;
};
