#include "interfaces/fdt/DtmInformation.h"
#include "interfaces/fdt/DtmParameter.h"
#include "tests/core/PositionerInstance.h"
#include "tests/framework/FrameSchemas.h"
#include "tests/support/StreamBytes.h"

#include <gtest/gtest.h>

TEST(FrameDocumentsTests, AreValidForOldAndNewFrames)
{
    const Threading::ApartmentScope joined;
    for (const auto version : {Fdt::Version::V1_2, Fdt::Version::V1_2_1}) {
        SCOPED_TRACE(static_cast<int>(version));
        Instance instance(MakeCom<FrameHost>(version), PositionerInstance::Create(), u"DEVICE");
        ASSERT_TRUE(instance.StartNew());
        Text information;
        instance.Get<IDtmInformation>()->GetInformation(&information);
        EXPECT_EQ(FrameSchemas::FindFault(information), "");
        EXPECT_NE(FrameSchemas::FindFault(u"<FDT xmlns='x-schema:DTMInformationSchema.xml'><Unknown/></FDT>"), "");

        ASSERT_TRUE(instance.SetDeviceType(instance.GetDeviceTypes().at(0)));
        ASSERT_TRUE(instance.Configure());
        EXPECT_EQ(FrameSchemas::FindFault(instance.GetParameters()), "");
        Text functions;
        instance.Get<IDtm>()->GetFunctions(u"<FDT xmlns='x-schema:FDTOperationPhaseSchema.xml'/>", &functions);
        EXPECT_EQ(FrameSchemas::FindFault(functions), "");

        VariantBool accepted = VARIANT_FALSE;
        instance.Get<IDtmParameter>()->SetParameters({}, instance.GetParameters(), &accepted);
        EXPECT_EQ(accepted, VARIANT_TRUE);
    }
}

TEST(StoredPositionerTests, IsLoadedAfterADamagedCopyWasRefused)
{
    PositionerInstance original;
    ASSERT_TRUE(original.Configure());
    const auto stored = CreateMemoryStream();
    ASSERT_TRUE(original.instance.Save(*stored.Get()));
    const std::string bytes = Bytes(stored);

    Instance copy(original.frame, PositionerInstance::Create(), u"COPY");
    std::string damaged = bytes;
    damaged[damaged.size() - 200] = '\x01'; // Within the values of the device.
    EXPECT_FALSE(copy.Load(*StreamOf(damaged).Get()));

    stored->Seek(0, IStream::Origin::Start, nullptr);
    ASSERT_TRUE(copy.Load(*stored.Get()));
    ASSERT_TRUE(copy.Configure());
    const auto storedAgain = CreateMemoryStream();
    EXPECT_TRUE(copy.Save(*storedAgain.Get()));
    EXPECT_TRUE(Bytes(storedAgain) == bytes);
}
