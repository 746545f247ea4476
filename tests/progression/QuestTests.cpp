#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/render/Sprite.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "progression/quests/QuestManager.h"
#include "progression/quests/QuestUtility.h"
#include "race/core/GameManager.h"
#include "race/core/RaceController.h"
#include "race/results/ResultsController.h"
#include "support/GameTest.h"
#include "support/TestRace.h"
#include "weapons/core/DamageController.h"
#include "weapons/core/WeaponController.h"

namespace {

using QuestSlot = QuestData::QuestSlot;

QuestSlot Open(const std::string& id, int target = 100) {
    QuestSlot slot;
    slot.QuestId = id;
    slot.TargetProgress = target;
    return slot;
}

class Quests : public GameTest {
protected:
    /// They count in every mode.
    static void Give(std::vector<QuestSlot> daily) {
        std::vector<SharedQuestDef>& definitions = Shared::sharedData().Quests.QuestDefs;
        definitions.clear();
        for (const QuestSlot& slot : daily)
            definitions.push_back({.QuestId = slot.QuestId});
        User::Me()->QuestData.Quests = {std::move(daily), {}, {}};
    }
    static int Progress(const std::string& id) {
        for (const QuestSlot& slot : QuestManager::GetCurrentQuests())
            if (slot.QuestId == id)
                return QuestManager::Instance()->GetProgress(slot);
        return -1;
    }
    static void Race(const RaceRequest& request = TestRace::Short()) {
        TestRace::Load(request);
        TestRace::Start();
    }
    /// Ends the running race with the player in this place of so many.
    static void End(int place, int field, int trophies = 0) {
        std::vector<RaceResult>& results = ResultsController::SortedResults;
        results.assign(field, {.Player = std::make_shared<Player>(99), .TotalTime = 60});
        for (int index = 0; index < field; ++index)
            results[index].Placement = index + 1;
        results[place - 1].Player = GameHelper::Instance()->GetPlayer();
        results[place - 1].DeltaSkillRating = trophies;
        RaceController::Instance()->EndRace();
    }
};

TEST_F(Quests, CountPlacesByTheSizeOfTheField) {
    const struct {
        int place, field;
        int wins, podiums, beaten;
    } cases[] = {{1, 1, 0, 0, 0}, {1, 2, 1, 1, 1}, {3, 6, 0, 1, 3}, {4, 6, 0, 0, 2}, {6, 6, 0, 0, 0}};
    for (const auto& each : cases) {
        SCOPED_TRACE(fmt::format("{} of {}", each.place, each.field));
        Give({Open("X_WINS"), Open("X_PODIUM"), Open("BEAT_X"), Open("EARN_X_TROPHIES")});
        const int wins = Progress("X_WINS"), podiums = Progress("X_PODIUM"), beaten = Progress("BEAT_X");
        Race();
        End(each.place, each.field, -5);
        EXPECT_EQ(Progress("X_WINS") - wins, each.wins);
        EXPECT_EQ(Progress("X_PODIUM") - podiums, each.podiums);
        EXPECT_EQ(Progress("BEAT_X") - beaten, each.beaten);
        EXPECT_EQ(Progress("EARN_X_TROPHIES"), 0);
    }
}

TEST_F(Quests, AFailedRaceIsNotPaidByTheOneBefore) {
    Give({Open("X_WINS")});
    Race();
    End(1, 3);
    TestRace::ChooseCareerLevel();
    Race({.type = GameType::CHALLENGE, .trackID = "Test_Loop"});
    RaceController::Instance()->EndRace();
    RaceController::Instance()->FailRace();
    EXPECT_EQ(Progress("X_WINS"), 1);
}

TEST_F(Quests, CountRivalsByTheWeaponThatHitThem) {
    Give({Open("HIT_X_PLAYERS"), Open("X_GRENADE"), Open("X_ROCKET"), Open("X_ROCKET_USE"), Open("X_MINE_USE")});
    Race();
    const std::uint32_t me = GameHelper::Instance()->GetPlayer()->ID, rival = me + 1;
    for (const char* weapon : {"BOMB", "BIG_ROCKET", "ROCKETX3", "TNT"}) {
        DamageController::OnTakeDamage.Raise(me, rival, weapon);
        DamageController::OnTakeDamage.Raise(me, me, weapon);
        DamageController::OnTakeDamage.Raise(rival, me, weapon);
    }
    for (const char* weapon : {"ROCKETX3", "BIG_ROCKET", "MINEX3", "HORN"}) {
        WeaponController::OnWeaponUsed.Raise(weapon, true);
        WeaponController::OnWeaponUsed.Raise(weapon, false);
    }
    End(3, 3);
    EXPECT_EQ(Progress("HIT_X_PLAYERS"), 4);
    EXPECT_EQ(Progress("X_GRENADE"), 1);
    EXPECT_EQ(Progress("X_ROCKET"), 1);
    EXPECT_EQ(Progress("X_ROCKET_USE"), 2);
    EXPECT_EQ(Progress("X_MINE_USE"), 1);
}

TEST_F(Quests, GoOnOnlyWithWhatTheyAskForAndUntilTheyAreDone) {
    const auto with = [](QuestSlot slot, std::string parameter) {
        slot.Params = {std::move(parameter)};
        return slot;
    };
    Give({Open("FINISH_X_RACES", 2), Open("X_LAPS"), with(Open("FINISH_X_RACES_KART"), "KART_KART"),
          with(Open("HIT_X_PLAYERS_KART"), "KART_DIRT"), with(Open("FINISH_X_RACES_TRACK"), "Test_Loop"),
          Open("UNKNOWN")});
    Shared::sharedData().Quests.QuestDefs = {{.QuestId = "FINISH_X_RACES"},
                                             {.QuestId = "X_LAPS", .GameModes = {{GameMode::LEAGUE}}},
                                             {.QuestId = "FINISH_X_RACES_KART", .Variable = QuestVariable::KART},
                                             {.QuestId = "HIT_X_PLAYERS_KART", .Variable = QuestVariable::KART},
                                             {.QuestId = "FINISH_X_RACES_TRACK", .Variable = QuestVariable::TRACK}};
    for (int race = 0; race < 3; ++race) {
        Race();
        DamageController::OnTakeDamage.Raise(GameHelper::Instance()->GetPlayer()->ID, 0, "TNT");
        End(2, 2);
    }
    // Races add up while the backend is out of reach.
    EXPECT_EQ(Progress("FINISH_X_RACES"), 2);
    EXPECT_EQ(Progress("X_LAPS"), 0);
    EXPECT_EQ(Progress("FINISH_X_RACES_KART"), 3);
    EXPECT_EQ(Progress("HIT_X_PLAYERS_KART"), 0);
    EXPECT_EQ(Progress("FINISH_X_RACES_TRACK"), 3);
}

TEST_F(Quests, AreUnclaimedOnceTheyAreDoneUntilTheyArePaid) {
    using enum QuestData::QuestType;
    EXPECT_FALSE(QuestUtility::HasUnclaimedQuests({}));
    QuestSlot slot = Open("X_LAPS", 2);
    const auto isWaiting = [&] {
        Give({slot});
        EXPECT_FALSE(QuestUtility::HasUnclaimedQuests(ZESTPASS));
        return QuestUtility::HasUnclaimedQuests({ZESTPASS, DAILY});
    };
    EXPECT_FALSE(isWaiting());
    slot.Progress = 2;
    EXPECT_TRUE(isWaiting());
    slot.ZestPassExclusive = true;
    EXPECT_FALSE(isWaiting());
    slot.ZestPassExclusive = false;
    slot.Claimed = true;
    EXPECT_FALSE(isWaiting());
}

TEST_F(Quests, TellWhatTheyAskFor) {
    Shared::sharedData().Quests.QuestDefs = {{.QuestId = "HIT_X_PLAYERS_KART", .Variable = QuestVariable::KART},
                                             {.QuestId = "FINISH_X_RACES_TRACK", .Variable = QuestVariable::TRACK}};
    QuestSlot slot = Open("HIT_X_PLAYERS_KART", 3);
    slot.Params = {{"KART_DIRT"}};
    EXPECT_EQ(QuestUtility::Describe(slot),
              "Hit 3 rivals from your " + KartManager::Instance()->GetKartDef("KART_DIRT")->GetLocalizedName());
    EXPECT_EQ(QuestUtility::GetQuestIcon(slot), KartManager::Instance()->GetKartDef("KART_DIRT")->kartIcon);

    slot = Open("FINISH_X_RACES_TRACK");
    slot.Params = {{"Sunken_City"}};
    EXPECT_ANY_THROW(QuestUtility::Describe(slot));
    EXPECT_EQ(QuestUtility::GetQuestIcon(slot), slot.QuestDef()->questIcon);
    Shared::sharedData().Quests.QuestDefs[1].TargetProgress = 7;
    EXPECT_EQ(slot.QuestDef()->TargetProgress(), 7);
    Shared::sharedData().Quests.QuestDefs.clear();
    EXPECT_EQ(slot.QuestDef()->TargetProgress(), 0);
}

TEST_F(Quests, TheNextNewOneIsTheOneWithTheLeastTimeLeft) {
    const DateTime now = Time::UtcNow();
    const std::pair<std::vector<double>, int> cases[] = {
        {{}, std::numeric_limits<int>::max()}, {{-5, -1, 0}, std::numeric_limits<int>::max()}, {{900, -5, 100.4}, 100}};
    for (const auto& [seconds, next] : cases) {
        User::Me()->QuestTimersDate.clear();
        for (const double each : seconds)
            User::Me()->QuestTimersDate.push_back(now.AddSeconds(each));
        EXPECT_EQ(QuestManager::GetSecondsUntilNextQuest(), next);
    }
}

} // namespace
