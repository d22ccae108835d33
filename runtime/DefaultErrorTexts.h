#pragma once

#include "platform/text/Text.h"
#include "runtime/ErrorCode.h"

#include <map>

/// The built-in English text of each error code, for languages that have none.
class CDefaultErrorTexts
{
public:
    virtual ~CDefaultErrorTexts() = default;
    virtual void SetText(ErrorCode code, Text text) = 0;
    virtual Text GetText(ErrorCode code) const = 0;
};

/// Filled when it is built and only read afterwards.
class CDefaultErrorTextsImpl : public CDefaultErrorTexts
{
public:
    CDefaultErrorTextsImpl();
    void SetText(ErrorCode code, Text text) override;
    Text GetText(ErrorCode code) const override;

private:
    std::map<ErrorCode, Text> m_texts;
};
