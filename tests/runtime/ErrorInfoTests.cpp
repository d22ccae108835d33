#include "platform/com/ClassRegistry.h"
#include "platform/com/ErrorInfo.h"
#include "runtime/BaseException.h"
#include "tests/platform/TemporaryFolder.h"

#include <gmock/gmock.h>

namespace {

TEST(ErrorInfoTests, AnErrorTellsTheCallerOfAnotherLibraryWhatFailedAndWhere)
{
    constexpr Guid classId = u"44444444-0000-4000-8000-000000000001"_guid;
    const TemporaryFolder folder;
    ClassRegistry::Instance().SetFile(folder.Path() / "classes");
    ClassRegistry::Instance().Register({.classId = classId,
                                        .name = u"Thing",
                                        .progId = u"Tests.Thing.1",
                                        .versionIndependentProgId = u"Tests.Thing",
                                        .library = {},
                                        .categories = {}});

    const CBaseException error(SourceLocation(u"CThing::Do"), ErrorCode::NoPermission);
    EXPECT_EQ(error.SetErrorInfo(classId, IUnknown::Iid), MakeResult(0x80040249));
    const auto info = TakeErrorInfo();
    ASSERT_TRUE(info);
    EXPECT_EQ(info->interfaceId, IUnknown::Iid);
    EXPECT_EQ(info->source, u"Tests.Thing.1");
    EXPECT_EQ(info->description, u"Permission not granted due to user level");
    EXPECT_FALSE(TakeErrorInfo()) << "it is told once";

    error.SetErrorInfo(IUnknown::Iid, IUnknown::Iid);
    EXPECT_TRUE(TakeErrorInfo()->source.IsEmpty()) << "the class is not registered";
}

} // namespace
