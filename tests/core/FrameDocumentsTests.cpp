#include "interfaces/fdt/DtmInformation.h"
#include "interfaces/fdt/DtmParameter.h"
#include "tests/core/PositionerInstance.h"
#include "tests/framework/FrameSchemas.h"
#include "tests/support/StreamBytes.h"

#include <gtest/gtest.h>
#include <optional>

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

/// Only the name of the device type counts. The rest is known, and may be damaged.
TEST(StoredPositionerTests, DescriptionOfTheDeviceTypeIsTheDriversOwn)
{
    PositionerInstance original;
    ASSERT_TRUE(original.Configure());
    const auto stored = CreateMemoryStream();
    ASSERT_TRUE(original.instance.Save(*stored.Get()));
    std::string bytes = Bytes(stored);
    const std::string_view attribute("s\0u\0b\0D\0e\0v\0i\0c\0e\0", 18);
    const std::size_t place = bytes.find(attribute);
    ASSERT_NE(place, std::string::npos);
    bytes[place] = 'r';

    Instance loaded(original.frame, PositionerInstance::Create(), u"LOADED");
    ASSERT_TRUE(loaded.Load(*StreamOf(bytes).Get()));
    ASSERT_TRUE(loaded.Configure());
    EXPECT_EQ(loaded.GetParameters(), original.instance.GetParameters());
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

/// A damaged copy is refused, or it works like any other.
TEST(StoredPositionerTests, AcceptsItsOwnParametersIfItCanBeLoaded)
{
    PositionerInstance original;
    ASSERT_TRUE(original.Configure());
    const auto stored = CreateMemoryStream();
    ASSERT_TRUE(original.instance.Save(*stored.Get()));
    const std::string bytes = Bytes(stored);
    const std::size_t tag = bytes.rfind(std::string_view("Z\0V\0-\0", 6));
    const std::size_t values = bytes.find(std::string_view("<\0O\0n\0l\0i\0n\0e\0", 14));
    ASSERT_LT(tag, values);
    ASSERT_NE(values, std::string::npos);

    std::optional<Instance> copy;
    const auto load = [&](std::string_view damaged) {
        if (!copy)
            copy.emplace(original.frame, PositionerInstance::Create(), u"COPY");
        return copy->Load(*StreamOf(damaged).Get());
    };
    for (std::size_t place = tag; place < values; ++place) {
        std::string damaged = bytes;
        damaged[place] ^= '\x10';
        if (!load(damaged))
            continue;
        SCOPED_TRACE(place);
        EXPECT_TRUE(copy->Configure());
        VariantBool accepted = VARIANT_FALSE;
        copy->Get<IDtmParameter>()->SetParameters({}, copy->GetParameters(), &accepted);
        EXPECT_EQ(accepted, VARIANT_TRUE);
        copy.reset();
    }
    for (std::size_t size = 0; size < bytes.size(); size += 13)
        EXPECT_FALSE(load(std::string_view(bytes).substr(0, size))) << size;
}
