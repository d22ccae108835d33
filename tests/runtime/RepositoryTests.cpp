/*
 * Saves a CRepository to a memory stream and loads it again, checking the bytes, the merge with
 * existing items and the dirty flag. Load and Save work from the stream's current position, so the
 * tests rewind between them.
 */
#include "runtime/BaseException.h"
#include "runtime/Repository.h"
#include "runtime/StreamWrapper.h"
#include "tests/support/StreamBytes.h"

#include <gtest/gtest.h>
#include <stdexcept>

namespace {

TEST(RepositoryTests, SavesItsItemsInTheOrderOfTheirNames)
{
    CRepository repository;
    repository.SetItem(u"B", u"x");
    repository.SetItem(u"A", std::int32_t(5));
    const ComPtr<IStream> stream = CreateMemoryStream();
    CStreamWrapper wrapper(stream);
    repository.Save(wrapper);

    // The count comes first, then name and value of each item. A name states its 2 bytes and has
    // no terminator; the string value states 4, terminator included. The size 32 must be given, as
    // the literal is full of zeros: 4 + 12 + 16.
    const std::string_view expected("\2\0\0\0"
                                    "\2\0\0\0A\0\3\0\5\0\0\0"
                                    "\2\0\0\0B\0\x08\0\4\0\0\0x\0\0\0",
                                    32);
    EXPECT_EQ(expected, Bytes(stream));

    CRepository loaded;
    // Loading replaces items of the same name and leaves the others alone.
    loaded.SetItem(u"A", u"old");
    loaded.SetItem(u"C", u"kept");
    wrapper.ResetSeekPointer();
    loaded.Load(wrapper);
    EXPECT_EQ(Variant(5), loaded.GetItem(u"A"));
    EXPECT_EQ(Variant(u"x"), loaded.GetItem(u"B"));
    EXPECT_EQ(Variant(u"kept"), loaded.GetItem(u"C"));
    EXPECT_THROW(loaded.GetItem(u"a"), std::runtime_error);
}

TEST(RepositoryTests, KnowsWhetherItMustBeSaved)
{
    CStreamWrapper stream(CreateMemoryStream());
    CRepository repository;
    // A new repository counts as unsaved even while it is empty.
    EXPECT_TRUE(repository.IsDirty());
    repository.Save(stream);
    EXPECT_TRUE(repository.IsDirty()) << "only the owner knows whether all was saved";
    stream.ResetSeekPointer();
    repository.Load(stream);
    EXPECT_FALSE(repository.IsDirty());
    repository.SetItem(u"A", 1);
    EXPECT_TRUE(repository.IsDirty());
}

TEST(RepositoryTests, StaysAsItIsWhenTheStreamEndsEarly)
{
    CRepository repository;
    repository.SetItem(u"A", u"old");
    CStreamWrapper stream(CreateMemoryStream());
    // Promises far more items than follow. The one for "A" is whole and is read before the stream
    // ends, so Load may store nothing until it has read them all.
    stream.WriteDWORD(0xFFFFFFFF);
    stream.WriteString(u"A");
    stream.WriteVariant(u"new");
    stream.ResetSeekPointer();

    EXPECT_THROW(repository.Load(stream), CBaseException);
    EXPECT_EQ(Variant(u"old"), repository.GetItem(u"A"));
}

} // namespace
