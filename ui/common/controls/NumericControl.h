#pragma once

#include "ui/common/controls/TextControl.h"

/// Tells which texts are valid numbers for a parameter. Its edit format, such as "%6.2f", decides, or else its type.
class NumberShape
{
public:
    /// An unknown name or format changes nothing.
    void SetValueType(std::u16string_view name);
    void SetEditFormat(std::u16string_view format);

    bool Accepts(std::u16string_view text) const;
    /// Returns whether the text can still become a number as the user types on.
    bool AcceptsTyped(std::u16string_view before, std::u16string_view text, char16_t character) const;

    bool IsHexadecimal() const { return m_format == Format::Hexadecimal; }
    bool IsFloating() const { return m_format == Format::Floating || m_type == Type::Floating; }
    /// Returns how many the edit format asks for, or 0 when it doesn't say.
    std::uint32_t GetFractionDigits() const { return m_fractionDigits; }

private:
    enum class Format
    {
        None,
        Floating,
        Decimal,
        Hexadecimal,
    };
    enum class Type
    {
        None,
        Floating,
        Signed,
        Unsigned,
    };

    bool AcceptsByType(std::u16string_view text) const;

    Format m_format = Format::None;
    Type m_type = Type::None;
    std::size_t m_longestText = 0;
    // 0 sets no limit.
    std::uint32_t m_digits = 0;
    std::uint32_t m_fractionDigits = 0;
};

/// A field for a number. It refuses keys that don't fit into one, and accepts a comma as the decimal point.
class CFdtNumericControl : public CFdtTextControl
{
public:
    CFdtNumericControl(const ControlDescription& description, IApplicationView& view, IUIController* controller,
                       const RowGeometry& geometry = {});

protected:
    void ApplyData(const ControlData& answer) override;
    std::optional<std::u16string> FindInvalidValue() const override;
    std::u16string GetEnteredValue() const override;
    bool eventFilter(QObject* object, QEvent* event) override;

private:
    NumberShape m_shape;
};
