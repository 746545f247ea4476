#include "weapons/WeaponTest.h"

#include "engine/documents/Codes.h"
#include "engine/time/Time.h"
#include "net/game/GameHelper.h"
#include "weapons/core/WeaponDef.h"
#include "weapons/core/WeaponManager.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// What another device says about weapons, fed in where the room's messages arrive.
class RemoteWeapons : public WeaponTest {
protected:
    RemoteWeapons() {
        const TestKart kart = Rival({0, 0, -40});
        peer = kart.object->Get<DamageController>()->GetPlayer();
        peer->IsBot = false;
        item = BaseSpawnable::GetItemId(peer->ID, 7);
    }

    static void Receive(const char* call, PackedList arguments) {
        GameHelper::Instance()->rpcHelper.Parse(RPCHelper::CreateRPC(call, std::move(arguments)));
    }

    static WeaponState StateOf(std::string_view weapon, Vec3 place, double secondsAhead = 0) {
        return {7, WeaponManager::Instance()->GetWeaponWithID(weapon)->ID, place, {}, Time::Now() + secondsAhead};
    }

    void Spawn(const Bytes& state, std::uint32_t owner) const {
        Receive("RemoteSpawn", {owner, item, std::string(), Codes::ToBase64(state)});
    }

    std::shared_ptr<Player> peer;
    std::int64_t item = 0;
};

TEST_F(RemoteWeapons, ACopyGlidesAfterItsOwnersStatesAndIgnoresThoseThatAreOldOrFromTheFuture) {
    Spawn(StateOf("BOMB", {0, 1, 50}, 1).Write(), peer->ID);
    const Ref<BaseSpawnable> bomb = Items().at(0);
    EXPECT_EQ(bomb->ItemId(), (std::int64_t{peer->ID} << 32) + 7);
    for (const auto& [z, secondsAhead] : {std::pair(900.0f, 1e9), {60.0f, 1.1}, {70.0f, 1.1}})
        bomb->OnDataReceived(StateOf("BOMB", {0, 1, z}, secondsAhead).Write(), 0);
    EXPECT_THAT(TakeErrors(), ElementsAre(testing::StartsWith("Data from the future")));
    Frames();
    EXPECT_NEAR(bomb->transform->Position().z, 51, 0.01);
    Seconds(6);
    EXPECT_NEAR(bomb->transform->Position().z, 60, 0.01) << "only its owner sets it off";

    Receive("ReceiveDamageRemote",
            {peer->ID, PackedList{BlowOn(own, "").second}, item, 0.0f, 1.0f, 60.0f, std::string("TNT")});
    EXPECT_THAT(hits, ElementsAre(BlowOn(own, "BOMB")));
    EXPECT_THAT(Items(), IsEmpty());
}

TEST_F(RemoteWeapons, ALockedRocketIsFlownAndResolvedHere) {
    Spawn(StateOf("ROCKETX3", {0, 2, -25}).Write(), peer->ID);
    Receive("SetTarget", {item + 1, BlowOn(own, "").second, 0.0});
    Seconds(2);
    EXPECT_THAT(hits, IsEmpty());
    Receive("SetTarget", {item, BlowOn(own, "").second, 0.0});
    Seconds(1.5f);
    EXPECT_THAT(hits, ElementsAre(BlowOn(own, "ROCKET")));
    EXPECT_THAT(Items(), IsEmpty());
}

TEST_F(RemoteWeapons, ItemsGoWhenTheyAreClearedOrDestroyedElsewhere) {
    Spawn(StateOf("MINE", {0, 0, 50}).Write(), peer->ID);
    const std::int64_t ownMine = Use(own, "MINE")->ItemId();
    Receive("ItemDestroyed", {item});
    EXPECT_EQ(Items().size(), 1u);
    Receive("ReceiveClearItems", {PackedList{ownMine}, PackedList{BlowOn(own, "").second}});
    EXPECT_THAT(Items(), IsEmpty());
}

TEST_F(RemoteWeapons, WhatCannotBeIsDroppedWithALine) {
    const std::uint32_t me = BlowOn(own, "").second;
    const float nan = std::numeric_limits<float>::quiet_NaN();
    WeaponState twisted = StateOf("MINE", {});
    twisted.rotation.w = nan;
    const Function<void()> cases[] = {
        [&] { Spawn(StateOf("EMP", {}).Write(), me); },
        [&] { Spawn(StateOf("MINE", {}).Write(), 999); },
        [&] { Spawn(Bytes(39), peer->ID); },
        [&] { Spawn(StateOf("MINE", {nan, 0, 0}).Write(), peer->ID); },
        [&] { Spawn(StateOf("MINE", {0, 1e30f, 0}).Write(), peer->ID); },
        [&] { Spawn(twisted.Write(), peer->ID); },
        [&] { Receive("RemoteSpawn", {peer->ID, item, std::string(), std::string("no Base64!")}); },
        [&] { Receive("RemoteSpawn", {}); },
        [&] { Receive("ReceiveDamageRemote", {peer->ID, PackedList{me}, item, nan, 0.0f, 0.0f, std::string("TNT")}); },
        [&] {
            Receive("ReceiveDamageRemote", {peer->ID, PackedList{1.5}, item, 0.0f, 0.0f, 0.0f, std::string("TNT")});
        },
        [&] { Receive("ReceiveClearItems", {item, peer->ID}); }};
    for (int row = 0; const Function<void()>& send : cases) {
        send();
        EXPECT_EQ(TakeErrors().size(), 1u) << "row " << row++;
    }
    EXPECT_THAT(Items(), IsEmpty());
    EXPECT_THAT(hits, IsEmpty());
}

} // namespace
