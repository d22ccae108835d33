/*
 * Checks the XML documents that a positioner instance gives to its frame, and how it loads stored
 * data that has been changed. The first test takes a new instance through start, device type and
 * configuration, and validates its documents for two FDT versions. The others save an instance to
 * a memory stream, alter bytes and load the result into another instance. Whatever can be loaded
 * must accept its own parameters again, and a refused copy must not spoil a later load.
 */
#include "interfaces/fdt/DtmInformation.h"
#include "interfaces/fdt/DtmParameter.h"
#include "tests/core/PositionerInstance.h"
#include "tests/framework/FrameSchemas.h"
#include "tests/support/StreamBytes.h"

#include <gtest/gtest.h>
#include <optional>

TEST(FrameDocumentsTests, AreValidForOldAndNewFrames)
{
    // Declared before the instances, so that it outlives all of them.
    const Threading::ApartmentScope joined;
    for (const auto version : {Fdt::Version::V1_2, Fdt::Version::V1_2_1}) {
        SCOPED_TRACE(static_cast<int>(version));
        Instance instance(MakeCom<FrameHost>(version), PositionerInstance::Create(), u"DEVICE");
        ASSERT_TRUE(instance.StartNew());
        Text information;
        instance.Get<IDtmInformation>()->GetInformation(&information);
        EXPECT_EQ(FrameSchemas::FindFault(information), "");
        // The counter-check: an unknown element must be found, or the empty results around it
        // would prove nothing.
        EXPECT_NE(FrameSchemas::FindFault(u"<FDT xmlns='x-schema:DTMInformationSchema.xml'><Unknown/></FDT>"), "");

        ASSERT_TRUE(instance.SetDeviceType(instance.GetDeviceTypes().at(0)));
        ASSERT_TRUE(instance.Configure());
        EXPECT_EQ(FrameSchemas::FindFault(instance.GetParameters()), "");
        Text functions;
        instance.Get<IDtm>()->GetFunctions(u"<FDT xmlns='x-schema:FDTOperationPhaseSchema.xml'/>", &functions);
        EXPECT_EQ(FrameSchemas::FindFault(functions), "");

        VariantBool accepted = VARIANT_FALSE;
        // The instance must take back the very document it has just given out.
        instance.Get<IDtmParameter>()->SetParameters({}, instance.GetParameters(), &accepted);
        EXPECT_EQ(accepted, VARIANT_TRUE);
    }
}

/// Another version of the driver may have stored the description. The frame would refuse a damaged one.
TEST(StoredPositionerTests, KeepsTheDescriptionOfItsDeviceTypeUnlessItIsDamaged)
{
    struct Case
    {
        // Both texts of a row have the same length, 6 or 13 characters, so the replacement moves
        // nothing else in the stream.
        std::u16string_view text, storedText;
        bool isKept;
    };
    // The stream holds text as two bytes per character. The result is a view into the given text
    // and must not outlive it.
    const auto asBytes = [](std::u16string_view text) {
        return std::string_view(reinterpret_cast<const char*>(text.data()), 2 * text.size());
    };
    const Threading::ApartmentScope joined;
    for (const auto version : {Fdt::Version::V1_2, Fdt::Version::V1_2_1}) {
        // The first row changes a mere value, so the description is still valid and is kept. The
        // second damages a name within it. The instance must load all the same, but without that
        // description.
        for (const auto& [text, storedText, isKept] :
             {Case{u"Zorvik", u"Former", true}, Case{u"subDeviceType", u"rubDeviceType", false}}) {
            SCOPED_TRACE(ToUtf8(storedText));
            const auto stored = CreateMemoryStream();
            {
                Instance original(MakeCom<FrameHost>(version), PositionerInstance::Create(), u"ORIGINAL");
                ASSERT_TRUE(original.StartNew() && original.SetDeviceType(original.GetDeviceTypes().at(0)));
                ASSERT_TRUE(original.Configure() && original.Save(*stored.Get()));
            }
            std::string bytes = Bytes(stored);
            const std::size_t place = bytes.find(asBytes(text));
            ASSERT_NE(place, std::string::npos);
            bytes.replace(place, asBytes(storedText).size(), asBytes(storedText));

            // It is the only instance, so nobody has loaded the frame's schemas before.
            Instance loaded(MakeCom<FrameHost>(version), PositionerInstance::Create(), u"LOADED");
            ASSERT_TRUE(loaded.Load(*StreamOf(bytes).Get()) && loaded.Configure());
            EXPECT_EQ(ToUtf8(loaded.GetParameters()).find(ToUtf8(storedText)) != std::string::npos, isKept);
            VariantBool isAccepted = VARIANT_FALSE;
            loaded.Get<IDtmParameter>()->SetParameters({}, loaded.GetParameters(), &isAccepted);
            EXPECT_TRUE(IsTrue(isAccepted));
        }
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
    // The place is counted from the end of the stream.
    damaged[damaged.size() - 200] = '\x01'; // Within the values of the device.
    EXPECT_FALSE(copy.Load(*StreamOf(damaged).Get()));

    // Saving has left the position at the end of the stream.
    stored->Seek(0, IStream::Origin::Start, nullptr);
    // This is the instance that has just refused the damaged copy. The comparison of the bytes
    // below shows that nothing of that copy has remained in it.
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
    // The lengths are given because the literals contain zero bytes, at which a view would
    // otherwise end. The last "ZV-" and the first "<Online" enclose the range that is damaged
    // below.
    const std::size_t tag = bytes.rfind(std::string_view("Z\0V\0-\0", 6));
    const std::size_t values = bytes.find(std::string_view("<\0O\0n\0l\0i\0n\0e\0", 14));
    ASSERT_LT(tag, values);
    ASSERT_NE(values, std::string::npos);

    std::optional<Instance> copy;
    const auto load = [&](std::string_view damaged) {
        // An instance that has refused a copy is used for the next one. After a successful load
        // the caller resets it, so the next copy meets a new instance.
        if (!copy)
            copy.emplace(original.frame, PositionerInstance::Create(), u"COPY");
        return copy->Load(*StreamOf(damaged).Get());
    };
    for (std::size_t place = tag; place < values; ++place) {
        std::string damaged = bytes;
        // Flips one bit, so that "Z", 0x5A, becomes "J", 0x4A. In the zero half of a character it
        // gives a quite different character.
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
    // A stream that ends early must be refused at each tested length, from the empty one on. As 13
    // is odd, every other length is odd too.
    for (std::size_t size = 0; size < bytes.size(); size += 13)
        EXPECT_FALSE(load(std::string_view(bytes).substr(0, size))) << size;
}
