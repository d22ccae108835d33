#include "platform/com/ComObject.h"

#include <gtest/gtest.h>

namespace {

class IFirst : public IUnknown
{
public:
    static constexpr Guid Iid = u"11111111-0000-0000-0000-000000000000"_guid;
};

class ISecond : public IUnknown
{
public:
    static constexpr Guid Iid = u"22222222-0000-0000-0000-000000000000"_guid;
    virtual int GetNumber() = 0;
};

class IThird : public IUnknown
{
public:
    static constexpr Guid Iid = u"33333333-0000-0000-0000-000000000000"_guid;
};

class Thing : public ComObject<IFirst, ISecond>
{
public:
    explicit Thing(bool& isAlive) : m_isAlive(isAlive) { m_isAlive = true; }
    ~Thing() override { m_isAlive = false; }
    int GetNumber() override { return 7; }

private:
    bool& m_isAlive;
};

TEST(GuidTests, ReadsAndWritesItsText)
{
    const Guid guid = u"6b217ce4-2312-4405-8085-552215520f6d"_guid;
    EXPECT_EQ(u"{6B217CE4-2312-4405-8085-552215520F6D}", guid.ToString());
    EXPECT_EQ(guid, Guid::Parse(guid.ToString()));
    for (const std::u16string_view text :
         {u"", u"{6b217ce4-2312-4405-8085-552215520f6d", u"6b217ce4-2312-4405-8085",
          u"6b217ce4-2312-4405-8085-552215520f6x", u"6b217ce4+2312-4405-8085-552215520f6d"})
        EXPECT_EQ(std::nullopt, Guid::Parse(text));
    EXPECT_NE(Guid::Create(), Guid::Create());
}

TEST(ComObjectTests, LivesAsLongAsSomebodyHoldsIt)
{
    bool isAlive = false;
    ComPtr<IFirst> first = MakeCom<Thing>(isAlive);
    ComPtr<ISecond> second = first.Query<ISecond>();
    first = nullptr;
    EXPECT_EQ(7, second->GetNumber());

    ISecond* const handedOver = second.Detach();
    EXPECT_TRUE(isAlive);
    second = ComPtr<ISecond>::Attach(handedOver);
    second = second.Get();
    EXPECT_TRUE(isAlive) << "assigned to itself";
    second = nullptr;
    EXPECT_FALSE(isAlive);
}

TEST(ComObjectTests, HasOneIdentityAndNoOtherInterfaces)
{
    bool isAlive = false;
    const ComPtr<Thing> thing = MakeCom<Thing>(isAlive);
    EXPECT_EQ(thing.Query<IUnknown>(), thing.Query<ISecond>().Query<IUnknown>());
    EXPECT_FALSE(thing.Query<IThird>());

    void* object = &isAlive;
    EXPECT_EQ(E_NOINTERFACE, thing->QueryInterface(IThird::Iid, &object));
    EXPECT_EQ(nullptr, object);
    EXPECT_EQ(E_POINTER, thing->QueryInterface(IFirst::Iid, nullptr));
}

TEST(ComPtrTests, ThrowsWhenItIsEmptyOrTheObjectFails)
{
    const ComPtr<ISecond> empty;
    EXPECT_THROW(empty->GetNumber(), ComError);
    EXPECT_FALSE(empty.Query<IFirst>());

    class Disconnected : public ComObject<IFirst>
    {
        HRESULT QueryInterface(const Guid&, void**) override { return RPC_E_DISCONNECTED; }
    };
    const ComPtr<IFirst> disconnected = MakeCom<Disconnected>();
    EXPECT_THROW(disconnected.Query<ISecond>(), ComError);
}

} // namespace
