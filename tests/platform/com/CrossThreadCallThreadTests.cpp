#include "platform/com/ErrorInfo.h"
#include "platform/com/InterfaceTable.h"
#include "platform/com/Proxy.h"
#include "platform/threads/Apartment.h"
#include "platform/threads/Wait.h"
#include "tests/support/ServingThread.h"

#include <future>
#include <gmock/gmock.h>
#include <thread>

using namespace testing;
using Threading::ApartmentScope;
using Threading::CEvent;

namespace {

class IPlayer : public IUnknown
{
public:
    static constexpr Guid Iid = u"11111111-0000-4000-8000-000000000001"_guid;

    virtual HRESULT GetThread(std::thread::id* thread) = 0;
    /// Calls the other player, who calls back, and so on; answers the number of hits.
    virtual HRESULT Hit(IPlayer* other, std::int32_t hitsLeft, std::int32_t* hits) = 0;
    virtual HRESULT GetPartner(ComPtr<IPlayer>* partner) = 0;
    virtual HRESULT SetPartner(IPlayer* partner) = 0;
    virtual HRESULT Fail() = 0;
};

class IReferee : public IUnknown
{
public:
    static constexpr Guid Iid = u"11111111-0000-4000-8000-000000000002"_guid;
    virtual HRESULT GetThread(std::thread::id* thread) = 0;
};

class INeverShared : public IUnknown
{
public:
    static constexpr Guid Iid = u"11111111-0000-4000-8000-000000000003"_guid;
};

class PlayerProxy : public Proxy<IPlayer>
{
public:
    using Proxy::Proxy;
    HRESULT GetThread(std::thread::id* thread) override { return Call(&IPlayer::GetThread, thread); }
    HRESULT Hit(IPlayer* other, std::int32_t hitsLeft, std::int32_t* hits) override
    {
        return Call(&IPlayer::Hit, other, hitsLeft, hits);
    }
    HRESULT GetPartner(ComPtr<IPlayer>* partner) override { return Call(&IPlayer::GetPartner, partner); }
    HRESULT SetPartner(IPlayer* partner) override { return Call(&IPlayer::SetPartner, partner); }
    HRESULT Fail() override { return Call(&IPlayer::Fail); }
};

class RefereeProxy : public Proxy<IReferee>
{
public:
    using Proxy::Proxy;
    HRESULT GetThread(std::thread::id* thread) override { return Call(&IReferee::GetThread, thread); }
};

class Player : public ComObject<IPlayer, IReferee, INeverShared>
{
public:
    explicit Player(std::thread::id* threadOfDestructor = nullptr) : m_threadOfDestructor(threadOfDestructor) {}
    ~Player() override
    {
        if (m_threadOfDestructor)
            *m_threadOfDestructor = std::this_thread::get_id();
    }

    HRESULT GetThread(std::thread::id* thread) override
    {
        *thread = std::this_thread::get_id();
        return S_OK;
    }
    HRESULT Hit(IPlayer* other, std::int32_t hitsLeft, std::int32_t* hits) override
    {
        EXPECT_EQ(std::this_thread::get_id(), m_thread);
        if (hitsLeft > 0)
            ThrowIfFailed(other->Hit(this, hitsLeft - 1, hits));
        ++*hits;
        return S_OK;
    }
    HRESULT GetPartner(ComPtr<IPlayer>* partner) override
    {
        *partner = m_partner;
        return S_OK;
    }
    HRESULT SetPartner(IPlayer* partner) override
    {
        m_partner = partner;
        return S_OK;
    }
    HRESULT Fail() override
    {
        SetErrorInfo({.result = E_ABORT, .interfaceId = Iid, .source = u"Player", .description = u"Net"});
        return E_ABORT;
    }

    using IPlayer::Iid;

private:
    const std::thread::id m_thread = std::this_thread::get_id();
    std::thread::id* m_threadOfDestructor;
    ComPtr<IPlayer> m_partner;
};

/// A player of that thread, as the calling thread sees it.
ComPtr<IPlayer> CreatePlayer(ServingThread& thread, std::thread::id* threadOfDestructor = nullptr)
{
    SharedObject player;
    thread.Run([&] { player = SharedObject(static_cast<IPlayer*>(MakeCom<Player>(threadOfDestructor).Get())); });
    return player.Get<IPlayer>();
}

class CrossThreadCallThreadTests : public Test
{
protected:
    CrossThreadCallThreadTests()
    {
        RegisterProxy<PlayerProxy>();
        RegisterProxy<RefereeProxy>();
    }

    static std::thread::id ThreadOf(IPlayer& player)
    {
        std::thread::id thread;
        EXPECT_EQ(player.GetThread(&thread), S_OK);
        return thread;
    }

    const ApartmentScope m_joined;
    ServingThread m_other;
};

TEST_F(CrossThreadCallThreadTests, ACallRunsOnTheThreadOfTheObject)
{
    const ComPtr<IPlayer> remote = CreatePlayer(m_other);
    EXPECT_EQ(ThreadOf(*remote.Get()), m_other.Id());

    const auto referee = remote.Query<IReferee>();
    std::thread::id thread;
    EXPECT_EQ(referee->GetThread(&thread), S_OK);
    EXPECT_EQ(thread, m_other.Id());
    EXPECT_FALSE(remote.Query<INeverShared>()) << "an interface without a proxy doesn't cross";
}

TEST_F(CrossThreadCallThreadTests, AWaitingCallerServesTheCallThatComesBack)
{
    const ComPtr<IPlayer> remote = CreatePlayer(m_other);
    const auto own = MakeCom<Player>();
    std::int32_t hits = 0;
    EXPECT_EQ(own->Hit(remote.Get(), 9, &hits), S_OK);
    EXPECT_EQ(hits, 10);
}

TEST_F(CrossThreadCallThreadTests, InterfacesAmongTheArgumentsAreHandedOver)
{
    const ComPtr<IPlayer> remote = CreatePlayer(m_other);
    const ComPtr<IPlayer> own = MakeCom<Player>();

    EXPECT_EQ(remote->SetPartner(own.Get()), S_OK);
    ComPtr<IPlayer> partner;
    EXPECT_EQ(remote->GetPartner(&partner), S_OK);
    EXPECT_EQ(partner, own) << "on its own thread an object is itself again";

    const ComPtr<IPlayer> third = CreatePlayer(m_other);
    EXPECT_EQ(remote->SetPartner(third.Get()), S_OK);
    EXPECT_EQ(remote->GetPartner(&partner), S_OK);
    EXPECT_EQ(ThreadOf(*partner.Get()), m_other.Id());

    EXPECT_EQ(remote->SetPartner(nullptr), S_OK);
    EXPECT_EQ(remote->GetPartner(&partner), S_OK);
    EXPECT_FALSE(partner);
}

TEST_F(CrossThreadCallThreadTests, AFailureBringsItsErrorInformation)
{
    const ComPtr<IPlayer> remote = CreatePlayer(m_other);
    try {
        ThrowIfFailed(remote->Fail());
        FAIL();
    } catch (const ComError& error) {
        EXPECT_EQ(error.Result(), E_ABORT);
        EXPECT_EQ(error.Description(), u"Net");
        EXPECT_EQ(error.Source(), u"Player");
    }
    EXPECT_THROW(m_other.Run([] { throw std::runtime_error("lost"); }), std::runtime_error);
}

TEST_F(CrossThreadCallThreadTests, ACallIntoAnEndedThreadFails)
{
    std::thread::id threadOfDestructor;
    const ComPtr<IPlayer> remote = CreatePlayer(m_other, &threadOfDestructor);
    const std::thread::id thread = m_other.Id();
    m_other.End();

    EXPECT_EQ(threadOfDestructor, thread) << "the thread released its objects itself";
    std::thread::id unused;
    EXPECT_EQ(remote->GetThread(&unused), RPC_E_DISCONNECTED);
    EXPECT_FALSE(remote.Query<IUnknown>() == nullptr);
    EXPECT_THROW(remote.Query<IReferee>(), ComError);
}

TEST_F(CrossThreadCallThreadTests, CallsThatWaitWhenTheThreadLeavesAreRefused)
{
    ComPtr<IPlayer> remote;
    SharedObject shared;
    CEvent isReady(CEvent::Mode::ManualReset);
    std::promise<void> leave;
    std::jthread deaf([&] {
        const ApartmentScope joined;
        shared = SharedObject(static_cast<IPlayer*>(MakeCom<Player>().Get()));
        isReady.Set();
        leave.get_future().wait(); // A wait that serves nobody.
    });
    WaitForHandlePumping(isReady);

    std::vector<std::jthread> callers;
    std::atomic<int> refused = 0;
    std::atomic<int> calling = 0;
    for (int i = 0; i < 4; ++i) {
        callers.emplace_back([&] {
            const auto player = shared.Get<IPlayer>();
            std::thread::id unused;
            ++calling;
            refused += player->GetThread(&unused) == RPC_E_DISCONNECTED;
        });
    }
    while (calling < 4)
        std::this_thread::yield();
    leave.set_value();
    deaf.join();
    for (std::jthread& caller : callers)
        caller.join();
    EXPECT_EQ(refused, 4);
}

TEST_F(CrossThreadCallThreadTests, AnObjectOutlivesTheCallThatRunsWhileItIsReleased)
{
    std::thread::id threadOfDestructor;
    ComPtr<IPlayer> remote = CreatePlayer(m_other, &threadOfDestructor);
    IPlayer* const bare = remote.Get();

    // The call comes back here, and its last reference goes while it is under way.
    class LettingGo : public Player
    {
    public:
        explicit LettingGo(ComPtr<IPlayer>& reference) : m_reference(reference) {}
        HRESULT Hit(IPlayer*, std::int32_t, std::int32_t*) override
        {
            m_reference = nullptr;
            return S_OK;
        }

    private:
        ComPtr<IPlayer>& m_reference;
    };
    std::int32_t hits = 0;
    EXPECT_EQ(bare->Hit(MakeCom<LettingGo>(remote).Get(), 1, &hits), S_OK);
    EXPECT_EQ(hits, 1);

    m_other.Run([] {}); // The release was posted before.
    EXPECT_EQ(threadOfDestructor, m_other.Id());
}

TEST_F(CrossThreadCallThreadTests, TheTableHandsOutWhatEachThreadMayUse)
{
    InterfaceTable& table = InterfaceTable::Instance();
    const ComPtr<IPlayer> own = MakeCom<Player>();
    const InterfaceCookie cookie = table.Register(own.Get());
    EXPECT_NE(cookie, 0u);
    EXPECT_EQ(table.Get<IPlayer>(cookie), own);
    EXPECT_EQ(table.Get<IPlayer>(0), nullptr);

    std::thread::id thread;
    m_other.Run([&] {
        const ComPtr<IPlayer> proxy = table.Get<IPlayer>(cookie);
        EXPECT_NE(proxy, own);
        thread = ThreadOf(*proxy.Get());
        EXPECT_TRUE(table.Get<IReferee>(cookie));
    });
    EXPECT_EQ(thread, std::this_thread::get_id());

    EXPECT_TRUE(table.Revoke(cookie));
    EXPECT_FALSE(table.Revoke(cookie));
    EXPECT_EQ(table.Get<IPlayer>(cookie), nullptr);
    EXPECT_THROW(table.Register(static_cast<INeverShared*>(MakeCom<Player>().Get())), ComError);
}

} // namespace
