#include "engine/math/Math.h"
#include "net/game/GameHelper.h"
#include "net/game/MultiplayerCar.h"
#include "support/GameTest.h"
#include "support/ScriptedConnection.h"
#include "support/TestRace.h"

using testing::_, testing::AllOf, testing::Each, testing::ElementsAre, testing::Ge, testing::HasSubstr,
    testing::IsEmpty, testing::Le, testing::Not, testing::Pair, testing::PrintToString;
using namespace std::string_literals;

namespace {

constexpr float notANumber = std::numeric_limits<float>::quiet_NaN();

TEST(KartState, LiesOnTheWireInItsOrder) {
    const MultiplayerData state{{1, 2, -2}, {0, 1, 0, 0}, {0.5f, 0, 4}, -1, 0.25f, 2, 3, true, 1.5};
    const std::string wire = "\0\0\x80\x3F\0\0\0\x40\0\0\0\xC0"
                             "\0\0\0\0\0\0\x80\x3F\0\0\0\0\0\0\0\0"
                             "\0\0\0\x3F\0\0\0\0\0\0\x80\x40"
                             "\0\0\x80\xBF\0\0\x80\x3E\x23\x01\0\0\0\0\0\0\xF8\x3F"s;
    EXPECT_EQ(AsText(state.GetBytes()), wire);
    EXPECT_EQ(MultiplayerData::Parse(ToBytes("??" + wire), 2)->GetBytes(), state.GetBytes());
}

/// In a race with a person, 1, and that person's bot, 3.
class RemoteKarts : public GameTest {
protected:
    static Ref<SceneObject> KartOf(std::uint32_t id) {
        return GameHelper::Instance()->GetRoom()->GetPlayer(id)->Kart();
    }
    static double Now() { return GameHelper::Instance()->ServerTimeTcpFixedTime(); }
    static std::string FrameOf(char owner, const MultiplayerData& state) {
        return fmt::format("{}{}{}ITEM_", owner, std::string(11, '\0'), AsText(state.GetBytes()));
    }
    void Relay(std::string_view payload) const { server->Receive(Message::Relay(ToBytes(payload))); }
    /// Who has sent how many kart states in a second.
    std::map<int, int> CountStates() const {
        server->TakeSent();
        Frames(50);
        std::map<int, int> counts;
        for (const std::string& frame : server->TakeSent(Message::Type::RelayPacket))
            if (frame.size() == 75 && frame.substr(1).starts_with(std::string(11, '\0')) && frame.ends_with("ITEM_"))
                ++counts[frame[0]];
        return counts;
    }

    const std::shared_ptr<ScriptedConnection> server = ScriptedConnection::EnterRace();
};

TEST_F(RemoteKarts, AreSentByWhoeverDrivesThemAndLessOftenOverASlowLink) {
    const auto everyThirdFrame = AllOf(Ge(16), Le(17));
    EXPECT_THAT(CountStates(), ElementsAre(Pair(2, everyThirdFrame)));

    server->ReceiveCommand(R"({"ClientLeft": 1, "MasterID": 2})");
    EXPECT_THAT(CountStates(), ElementsAre(Pair(2, everyThirdFrame), Pair(3, Ge(16))));

    server->hasBacklog = true;
    Frames(150);
    EXPECT_THAT(CountStates(), Each(Pair(_, Le(3))));
}

TEST_F(RemoteKarts, IgnoreFramesThatAreBrokenOrForged) {
    const Vec3 spot = KartOf(1)->transform->Position() + KartOf(1)->transform->Forward() * 20;
    const std::string sound = FrameOf(1, {.position = spot, .timestamp = Now()});
    const std::string broken[] = {
        "",
        sound.substr(0, 3),
        sound.substr(0, 11),
        sound.substr(0, 69),
        FrameOf(9, {.position = spot}),
        "\1\0\0\0\7\0\0\0\1\0\0\0"s,
        FrameOf(1, {.position = {notANumber, 0, 0}}),
        FrameOf(1, {.velocity = {0, 1e30f, 0}}),
        FrameOf(1, {.timestamp = notANumber}),
        FrameOf(1, {.timestamp = Now() + 3600}),
        "RPC_\xC0",
        "RPC_\xDD\xFF\xFF\xFF\xFF",
    };
    const Vec3 onGrid = KartOf(1)->transform->Position();
    for (const std::string& payload : broken) {
        Relay(payload);
        Frames(2);
        EXPECT_THAT(TakeErrors(), Not(IsEmpty())) << PrintToString(payload);
        EXPECT_EQ(KartOf(1)->transform->Position(), onGrid) << PrintToString(payload);
    }

    Relay(FrameOf(2, {.position = {0, 500, 0}, .timestamp = Now()}));
    Relay(FrameOf(1, {.position = spot, .orientation = {0, 0, 0, 0}, .boosting = 15, .timestamp = Now()}));
    Frames(3);
    EXPECT_LT(KartOf(2)->transform->Position().y, 100);
    EXPECT_LT(Distance(KartOf(1)->transform->Position(), spot), 1);
}

TEST_F(RemoteKarts, ACallGoesOnToTheNextHandlerWhenOneThrows) {
    struct Handler : Linked {
        void Throw(const RPCHelper::Arguments&) { throw std::runtime_error("broken"); }
        void Count(const RPCHelper::Arguments&) { ++calls; }
        int calls = 0;
    } handler;
    RPCHelper& calls = GameHelper::Instance()->rpcHelper;
    for (const auto method : {&Handler::Throw, &Handler::Count, &Handler::Count, &Handler::Count})
        calls.Hook(&handler, method, "Wave");
    calls.UnHook(&handler, &Handler::Count, "Wave");
    server->Receive(RPCHelper::CreateRPC("Wave", {std::int32_t{4}}));
    Frames();
    EXPECT_EQ(handler.calls, 2);
    EXPECT_THAT(TakeErrors(),
                ElementsAre(HasSubstr("broken"), R"({"func":"Wave","parameters":[4],"scene":"Test_Loop"})"));
}

} // namespace
