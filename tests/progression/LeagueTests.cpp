#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/documents/Texts.h"
#include "engine/interface/RectTransform.h"
#include "engine/interface/text/Text.h"
#include "progression/events/NotificationHelper.h"
#include "progression/events/SpecialEventManager.h"
#include "progression/leagues/LeagueManager.h"
#include "progression/quests/QuestUtility.h"
#include "support/GameTest.h"

#include <gmock/gmock.h>

namespace {

class Leagues : public GameTest {
protected:
    Leagues() {
        SharedData& data = Shared::sharedData();
        data.Leagues.resize(3);
        data.Leagues[0].StartRank = 800;
        data.Leagues[1].StartRank = 10;
        data.Leagues[2].StartRank = 400.9f;
        data.Levels = {{"Harbour", 500}, {"City", 0}, {"Peak", 900}};
        data.Rank.MirroredLeagueRaces = 900;
        data.Rank.StartRank = 5;
        data.LeagueRewards = {{"c", "", 600, "", ""}, {"a", "", 100, "", ""}, {"b", "", 300, "", ""}};
    }

    LeagueManager& leagues = *LeagueManager::Instance();
};

TEST_F(Leagues, TrophiesTellLeagueTrackAndStretchOfTheRoad) {
    const struct {
        int rank, index, end;
        std::string level;
        int stretch;
    } cases[] = {{-5, 0, 399, "City", 5},           {100, 0, 399, "City", 5},    {300, 0, 399, "City", 100},
                 {400, 1, 799, "City", 300},        {700, 1, 799, "Harbour", 5}, {900, 2, 10'000, "Mirrored", 5},
                 {12'000, 2, 10'000, "Mirrored", 5}};
    for (const auto& each : cases) {
        SCOPED_TRACE(each.rank);
        EXPECT_EQ(leagues.GetLeagueIndex(each.rank), each.index);
        EXPECT_EQ(leagues.GetLeague(each.rank).endRank, each.end);
        EXPECT_EQ(leagues.GetLastUnlockedLevel(each.rank).LevelName, each.level);
        EXPECT_EQ(leagues.GetPreviousRewardRank(each.rank), each.stretch);
    }
    User::Me()->ClaimedChests = {"a", "c"};
    EXPECT_EQ(leagues.GetNextUnclaimedReward().ItemID, "b");
    User::Me()->ClaimedChests.push_back("b");
    EXPECT_EQ(leagues.GetNextUnclaimedReward().ItemID, "c");
}

TEST_F(Leagues, AClimbIsToldOnceUntilItIsShownAndATrackOnceForAll) {
    std::vector<int> climbs;
    LeagueManager::OnLeagueUp.Add(this, [&](int index) { climbs.push_back(index); });
    Backend::OnSkillRatingChanged.Raise(390, 510);
    EXPECT_TRUE(leagues.HasNewLevel);
    Backend::OnSkillRatingChanged.Raise(510, 810);
    EXPECT_THAT(climbs, testing::ElementsAre(1));
    EXPECT_TRUE(leagues.HasNewLeague);
    Backend::OnSkillRatingChanged.Raise(490, 510);
    EXPECT_FALSE(leagues.HasNewLevel);
}

using SpecialEvents = GameTest;

TEST_F(SpecialEvents, AnEndedOneStillNamesItsQuestsButNoneWhileAllAreSwitchedOff) {
    WriteContent("QuestDefs/Event/SAND.json", R"({"type": "QuestDef", "typeID": "DRIFT"})");
    WriteContent("QuestDefs/Event/SNOW.json", R"({"type": "QuestDef", "typeID": "JUMP"})");
    SharedSpecialEvents& section = Shared::sharedData().SpecialEvents;
    section.Events = {{"Ended", "2001-01-01T00:00:00Z", "2001-02-01T00:00:00Z", {"MISSING", "SAND"}, ""},
                      {"Running", "2001-01-01T00:00:00Z", "2999-01-01T00:00:00Z", {"SNOW"}, ""}};
    EXPECT_EQ(SpecialEventManager::CurrentSpecialEventId(), "Running");
    EXPECT_EQ(SpecialEventManager::GetSpecialEventQuestDefs("Ended").size(), 1);
    ASSERT_EQ(SpecialEventManager::GetCurrentSpecialEventsQuestDefs().size(), 1);
    EXPECT_EQ(SpecialEventManager::GetCurrentSpecialEventsQuestDefs()[0]->typeID, "JUMP");

    section.SpecialEventsEnabled = false;
    EXPECT_FALSE(SpecialEventManager::IsSpecialEventActive("Running"));
    EXPECT_THAT(SpecialEventManager::GetSpecialEventQuestDefs("Ended"), testing::IsEmpty());
}

TEST_F(SpecialEvents, ANoticeNamesItsQuestAboveItsBar) {
    const Ref<SceneObject> notice = CreateFromJson(
        R"({"rect": {"sizeDelta": [200, 40]}, "components": [{"type": "NotificationHelper", "header": "Head", "progressBar": "Bar"}],
            "children": [{"name": "Head", "use": "Ui/Label"}, {"name": "Bar", "rect": {"sizeDelta": [10, 8]}}]})");
    QuestDef quest;
    quest.header = "BUTTON_RACE";
    notice->Get<NotificationHelper>()->SetData(quest);
    notice->Get<NotificationHelper>()->SetFill(0.25f);
    EXPECT_EQ(notice->AllInChildren<Text>().front()->GetText(), Texts::Of("BUTTON_RACE"));
    EXPECT_EQ(notice->Child(1)->transform.As<RectTransform>()->Size(), (Vec2{50, 8}));
}

} // namespace
