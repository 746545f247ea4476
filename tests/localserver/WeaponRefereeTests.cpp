#include "localserver/rooms/WeaponReferee.h"

#include "engine/documents/Codes.h"
#include "net/room/RemoteCall.h"
#include "weapons/core/BaseSpawnable.h"
#include "weapons/core/WeaponCalls.h"
#include "weapons/drops/WeaponIds.h"

#include <gmock/gmock.h>

#include <numeric>

namespace {

using testing::ElementsAre, testing::IsEmpty, testing::Lt, testing::SizeIs;

/// Two people, of whom the first also drives a bot, and a third who has left.
enum Member : MemberId { Master = 1, Guest, Bot, Gone };

class WeaponReports : public testing::Test {
protected:
    static std::int64_t Item(MemberId owner, std::uint16_t use) { return BaseSpawnable::GetItemId(owner, use); }

    bool Passes(MemberId sender, RemoteCall& call) {
        return referee.Judge(
            call, [&](MemberId id) { return id == sender || (sender == Master && (id == Bot || id == Gone)); });
    }

    bool Uses(MemberId sender, MemberId owner, std::uint16_t use, std::string_view weapon) {
        const auto index = std::ranges::find(WeaponIds::all, weapon) - WeaponIds::all.begin();
        const WeaponState state{use, static_cast<std::uint16_t>(index), {}, {}, 0};
        RemoteCall call{WeaponCalls::remoteSpawn,
                        {owner, Item(owner, use), std::string(weapon), Codes::ToBase64(state.Write())}};
        return Passes(sender, call);
    }

    /// Those of the told hits that the others hear of.
    std::vector<MemberId> Hits(MemberId sender, std::int64_t item, std::string weapon, std::vector<MemberId> told) {
        const auto shooter = static_cast<MemberId>(item >> 32);
        RemoteCall call{WeaponCalls::damage,
                        {shooter, WeaponCalls::ListOf(told), item, 0.0f, 0.0f, 0.0f, std::move(weapon)}};
        std::vector<MemberId> heard;
        if (Passes(sender, call))
            WeaponCalls::ReadOne(call.parameters.at(1), heard);
        return heard;
    }

    WeaponReferee referee;
};

TEST_F(WeaponReports, AWeaponIsUsedAsOftenAsItWasGivenAndOnlyByItsOwner) {
    for (const std::string_view weapon : WeaponIds::all)
        EXPECT_EQ(Uses(Guest, Guest, 1, weapon), weapon == "COIN" || weapon.contains("BOOST")) << weapon;
    referee.Give(Guest, "MINEX3");
    EXPECT_FALSE(Uses(Master, Guest, 2, "MINEX3"));
    for (std::uint16_t use = 2; use <= 5; ++use)
        EXPECT_EQ(Uses(Guest, Guest, use, "MINEX3"), use < 5);
    referee.Give(Bot, "ROCKET");
    EXPECT_TRUE(Uses(Master, Bot, 1, "ROCKET"));

    RemoteCall target{WeaponCalls::setTarget, {Item(Bot, 1), MemberId(Guest), 0.0}};
    EXPECT_TRUE(Passes(Master, target));
    EXPECT_FALSE(Passes(Guest, target));
}

TEST_F(WeaponReports, ABlastHitsEachKartOnce) {
    referee.Give(Master, "EMP");
    Uses(Master, Master, 1, "EMP");
    EXPECT_THAT(Hits(Master, Item(Master, 1), "TNT", {Guest}), IsEmpty());
    EXPECT_THAT(Hits(Guest, Item(Master, 1), "EMP", {Bot}), IsEmpty());
    EXPECT_THAT(Hits(Master, Item(Master, 1), "EMP", {Guest}), ElementsAre(Guest));
    EXPECT_THAT(Hits(Master, Item(Master, 1), "EMP", {Guest, Bot}), ElementsAre(Bot));
    EXPECT_THAT(Hits(Master, Item(Master, 1), "EMP", {Guest}), IsEmpty());
    std::vector<MemberId> strangers(1000);
    std::iota(strangers.begin(), strangers.end(), 1000);
    EXPECT_THAT(Hits(Master, Item(Master, 1), "EMP", strangers), SizeIs(Lt(100)));
}

TEST_F(WeaponReports, ABlastClearsTheRoadOnce) {
    RemoteCall clearing{WeaponCalls::clearItems, {PackedList{Item(Guest, 1)}, PackedList{MemberId(Guest)}}};
    EXPECT_FALSE(Passes(Master, clearing));
    referee.Give(Master, "HORN");
    Uses(Master, Master, 1, "HORN");
    EXPECT_FALSE(Passes(Guest, clearing));
    EXPECT_TRUE(Passes(Master, clearing));
    EXPECT_FALSE(Passes(Master, clearing));

    RemoteCall end{WeaponCalls::itemDestroyed, {Item(Guest, 1)}};
    EXPECT_FALSE(Passes(Master, end));
    EXPECT_TRUE(Passes(Guest, end));
}

TEST_F(WeaponReports, WhoeverIsHitIsBelieved) {
    EXPECT_THAT(Hits(Guest, -1, "AXE", {Guest}), ElementsAre(Guest));
    EXPECT_THAT(Hits(Master, -1, "AXE", {Guest}), IsEmpty());
    EXPECT_THAT(Hits(Master, 0, "BOOST", {Guest}), IsEmpty());
    referee.Give(Master, "MINE");
    Uses(Master, Master, 1, "MINE");
    EXPECT_THAT(Hits(Master, Item(Master, 1), "MINE", {Guest}), IsEmpty());
    EXPECT_THAT(Hits(Guest, Item(Master, 1), "MINE", {Guest}), ElementsAre(Guest));

    // The dynamite takes along who is near the one that drives into it.
    referee.Give(Master, "TNT");
    Uses(Master, Master, 2, "TNT");
    EXPECT_THAT(Hits(Guest, Item(Master, 2), "TNT", {Guest, Bot}), ElementsAre(Guest, Bot));
}

TEST_F(WeaponReports, ABombThatWasClearedAwayIsThrownAgain) {
    referee.Give(Guest, "BOMB");
    EXPECT_TRUE(Uses(Guest, Guest, 1, "BOMB"));
    EXPECT_TRUE(Uses(Guest, Guest, 2, "BOMB"));
    EXPECT_THAT(Hits(Guest, Item(Guest, 1), "BOMB", {Master}), IsEmpty());
    EXPECT_THAT(Hits(Guest, Item(Guest, 2), "BOMB", {Master}), ElementsAre(Master));
    EXPECT_FALSE(Uses(Guest, Guest, 3, "BOMB"));
}

TEST_F(WeaponReports, TheMasterLooksAfterWhatTheOthersLeaveBehind) {
    referee.Give(Gone, "BIG_ROCKET");
    Uses(Master, Gone, 1, "BIG_ROCKET");
    EXPECT_THAT(Hits(Master, Item(Gone, 1), "BIG_ROCKET", {Guest}), ElementsAre(Guest));
}

TEST_F(WeaponReports, BoxesComeOneAfterAnother) {
    int given = 0;
    for (int second = 0; second < 100; ++second)
        given += referee.HasReachedBox(Guest, 1000 + second);
    EXPECT_THAT(given, testing::AllOf(testing::Ge(28), testing::Le(32)));
    EXPECT_TRUE(referee.HasReachedBox(Bot, 1100));
}

} // namespace
