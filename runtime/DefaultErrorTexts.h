#pragma once

#include "platform/text/Text.h"
#include "runtime/ErrorCode.h"

#include <map>

/// Holds the built-in English text of each error code. It is used when the current language has none.
class CDefaultErrorTexts
{
public:
    virtual ~CDefaultErrorTexts() = default;
    virtual void SetText(ErrorCode code, Text text) = 0;
    virtual Text GetText(ErrorCode code) const = 0;
};

/// The constructor fills in all texts. They are only read afterwards.
class CDefaultErrorTextsImpl : public CDefaultErrorTexts
{
public:
    CDefaultErrorTextsImpl();
    void SetText(ErrorCode code, Text text) override;
    Text GetText(ErrorCode code) const override;

private:
    std::map<ErrorCode, Text> m_texts;
};
