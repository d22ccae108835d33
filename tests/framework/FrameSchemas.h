#pragma once

#include "platform/files/Paths.h"
#include "platform/text/Utf8.h"
#include "runtime/BaseException.h"
#include "runtime/StaticData.h"
#include "runtime/XMLLoader.h"

#include <gtest/gtest.h>
#include <string>

/// The schemas of a frame, for the time of a test.
class FrameSchemas
{
public:
    explicit FrameSchemas(const std::string& version)
    {
        GetXMLLoader().Reset();
        static const char programPlace = 0;
        const auto folder = GetModuleDirectory(&programPlace) + u"schemas/" + FromUtf8(version);
        EXPECT_TRUE(GetXMLLoader().AddSchemasFromFolder(folder, false));
    }
    ~FrameSchemas() { GetXMLLoader().Reset(); }

    /// What is wrong with a document; empty when it is valid.
    static std::string FindFault(std::u16string_view xml)
    {
        try {
            GetXMLLoader().Validate(u"", xml, Validation::On);
            return {};
        } catch (const CBaseException& error) {
            return ToUtf8(error.GetDetails()) + "\n" + ToUtf8(xml);
        }
    }

    FrameSchemas(const FrameSchemas&) = delete;
    FrameSchemas& operator=(const FrameSchemas&) = delete;
};
