#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/base/Random.h"
#include "engine/documents/Texts.h"
#include "presentation/emotes/VanityActionManager.h"
#include "progression/quests/QuestManager.h"
#include "progression/quests/QuestUtility.h"
#include "race/ai/Autopilot.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/menus/SinglePlayerMenuController.h"
#include "support/Display.h"
#include "support/GameTest.h"
#include "support/LossyLine.h"
#include "support/MenuTest.h"
#include "support/TestRace.h"
#include "weapons/core/WeaponManager.h"
#include "weapons/pickups/ItemBoxController.h"

#include <algorithm>
#include <set>

namespace {

using QuestSlot = QuestData::QuestSlot;
using testing::IsEmpty;

QuestSlot Slot(const std::string& id, int target) {
    QuestSlot slot;
    slot.QuestId = id;
    slot.TargetProgress = target;
    return slot;
}

class DrivenQuests : public GameTest {
protected:
    /// All that the game data lists, but for what needs a server or an event of its own.
    static std::vector<QuestSlot> Listed() {
        const SharedQuests& data = Shared::sharedData().Quests;
        std::vector<QuestSlot> slots;
        for (const auto* list : {&data.QuestDefs, &data.PartyQuestDefs})
            for (const SharedQuestDef& quest : *list) {
                QuestSlot& slot = slots.emplace_back(Slot(quest.QuestId, 1'000'000));
                EXPECT_TRUE(slot.QuestDef()) << quest.QuestId;
                if (quest.Variable == QuestVariable::KART)
                    slot.Params = {{"KART_KART"}};
                if (quest.Variable == QuestVariable::TRACK)
                    slot.Params = {{"City_Speedway"}};
            }
        std::erase_if(slots, [](const QuestSlot& slot) {
            const std::string& type = slot.QuestDef()->typeID;
            return type == "EARN_X_TROPHIES" || type == "COLLECT_X_EVENT_COLLECTABLES";
        });
        return slots;
    }

    static void Race(GameType type, GameMode mode, bool withItems) {
        TestRace::Load({.type = type, .trackID = "City_Speedway"});
        GameManager::gameMode = mode;
        for (const Ref<ItemBoxController>& box : Scenes::FindAll<ItemBoxController>())
            box->object->SetActive(withItems);
        TestRace::Start();
        Frames(100);
        VanityActionManager::Instance()->DoVanityAction(VanityActionManager::Instance()->GetEmoteDef(0));
        TestRace::Finish();
    }
};

TEST_F(DrivenQuests, OfEachKindGrowInRaces) {
    User::Me()->QuestData.Quests = {Listed(), {}, {}};
    std::set<std::string> idle;
    const std::vector<WeaponsMode>& modes = WeaponManager::Instance()->weaponsModes;
    // Chance seldom gives one to somebody who lays it.
    const DropTable traps = GetItemsFromJObject(
        Json::ParseOrThrow(R"({"itemDrops": [[{"length": 1000, "possibleItems": {"MINE": 1, "TNT": 3}}]]})"));
    constexpr int mostRaces = 30;
    for (int race = 0; race < mostRaces && (race < 4 || !idle.empty()); ++race) {
        Random::rules = Random(race);
        // The one wins, the other leaves mines lying on straights.
        const Autopilot autopilot(race % 2 ? "RivalSkills/Novice" : "RivalSkills/Ace");
        SinglePlayerMenuController::settings = {.itemDrops =
                                                    race % 4 == 3 ? traps : modes[race % modes.size()].itemList};
        const GameMode mode = race % 2 ? GameMode::LEAGUE : GameMode::PARTY;
        race == 0 ? Race(GameType::TIME_TRIAL, GameMode::TIMETRIAL, false)
                  : Race(GameType::SINGLE_PLAYER, mode, race % 4 != 1);
        idle.clear();
        for (const QuestSlot& slot : QuestManager::GetCurrentQuests())
            if (QuestManager::Instance()->GetProgress(slot) == 0)
                idle.insert(slot.QuestId);
    }
    EXPECT_THAT(idle, IsEmpty());
}

/// What is lost on the way while the player races three times and goes home, and perhaps closes the game there.
struct Loss {
    const char* name;
    bool isServerAway = false;
    int replies = 0;
    bool isGameClosed = false;
};

void PrintTo(const Loss& loss, std::ostream* out) {
    *out << loss.name;
}

class PostedQuests : public MenuTest, public testing::WithParamInterface<Loss> {
protected:
    static std::vector<int> Reached(const std::vector<QuestSlot>& slots) {
        std::vector<int> reached;
        for (const QuestSlot& slot : slots)
            reached.push_back(std::min(QuestManager::Instance()->GetProgress(slot), slot.TargetProgress));
        return reached;
    }
    std::vector<int> Stored() {
        std::vector<int> stored;
        for (const QuestSlot& slot : StoredPlayer().QuestData.Quests.at(0))
            stored.push_back(slot.Progress);
        return stored;
    }
};

TEST_P(PostedQuests, ArriveOnceAndAsThePlayerWasTold) {
    EnterMenu([](Account& player) {
        player.QuestData.Quests = {
            {Slot("DRIVE_X_METERS", 10'000), Slot("FINISH_X_RACES", 2), Slot("X_LAPS", 9)}, {}, {}};
    });
    std::optional<LossyLine> line;
    if (GetParam().isServerAway)
        StopServer();
    else
        line.emplace();
    {
        const Autopilot autopilot;
        for (int race = 0; race < 3; ++race) {
            TestRace::Load();
            TestRace::Start();
            TestRace::Finish();
        }
    }
    Frames(100);
    EXPECT_TRUE(Display::Shows(Texts::Of("QUESTS_TITLE_DRIVE_X_METERS")));
    // Was finished a race ago.
    EXPECT_FALSE(Display::Shows(Texts::Of("QUESTS_TITLE_FINISH_X_RACES")));
    const std::vector<int> told = Reached(User::Me()->QuestData.GetDailyQuests());
    EXPECT_EQ(told[1], 2);
    EXPECT_EQ(told[2], 3);

    if (line)
        line->repliesToLose = GetParam().replies;
    const auto goHome = [] {
        LevelManager::Instance()->LoadMenu();
        ASSERT_TRUE(RunUntil([] { return LevelManager::Instance()->IsMainMenu(); }));
        Settle();
    };
    goHome();
    Frames(200);
    if (GetParam().isServerAway)
        StartServer();
    if (GetParam().isGameClosed) {
        line.reset();
        StartGame(port);
        ASSERT_TRUE(AwaitLogin());
    }
    TestRace::Load();
    goHome();
    ASSERT_TRUE(RunUntil([&] { return Stored() == told; }));
    Frames(200);
    EXPECT_EQ(Stored(), told);
    EXPECT_EQ(Reached(User::Me()->QuestData.GetDailyQuests()), told);
    TakeErrors();
}

INSTANTIATE_TEST_SUITE_P(After, PostedQuests,
                         testing::Values(Loss{"NoLoss"}, Loss{.name = "ServerAway", .isServerAway = true},
                                         Loss{"ServerAwayAndGameClosed", true, 0, true},
                                         Loss{.name = "RepliesLost", .replies = 1 + Backend::maxResends},
                                         Loss{"RepliesLostAndGameClosed", false, 1 + Backend::maxResends, true}),
                         [](const auto& test) { return test.param.name; });

} // namespace
