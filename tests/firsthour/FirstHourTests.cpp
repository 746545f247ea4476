#include "economy/offers/OfferController.h"
#include "economy/slots/ChestSlotManager.h"
#include "engine/assets/Content.h"
#include "engine/base/Files.h"
#include "engine/documents/Settings.h"
#include "engine/script/InputScript.h"
#include "engine/time/Time.h"
#include "race/ai/Autopilot.h"
#include "race/core/RaceController.h"
#include "support/AnalyticsRecorder.h"
#include "support/Display.h"
#include "support/PlayerTest.h"
#include "support/SteppedConnection.h"
#include "ui/menu/MenuStateController.h"
#include "ui/tutorial/MenuTutorialController.h"

#include <filesystem>
#include <fmt/ranges.h>

namespace {

namespace fs = std::filesystem;

/// Wants nothing but to race, and presses something else only where the game leaves no choice. The lesson on teams ends
/// with a button of its own.
constexpr auto impatientPlayer = R"([{"waitFor": "TheEnd", "timeout": 600, "meanwhile": [
    "CloseTutorial", "ConsentPopup/Ok", "ConsentPopup/Switch", "Decline", "Go", "Choose", "Upgrade", "Equip", "LeagueUp/Ok",
    "ZestPassFullPopup/Close", "BundlePopup/Close", "DualBundlePopup/Close", "BundleFullPopup/Close",
    "KartUnlocked/Continue", "NextCard", "Claim", "ToGarage", "LeagueRace", "TopBar/Back", "ChestSlot0", "Home/Road",
    "leagueChest0/Card", "TabBar/Garage", "PartsTab", "PART_ENGINE", "TabBar/Driver", "HatsTab", "Teams"]}])";

/// The game from an empty folder on, by the script that `./play --script` takes, with the server's clock in step.
class FirstHour : public PlayerTest {
protected:
    /// What a kill would have left behind.
    struct Remains {
        std::string progress;
        fs::path folder;
        DateTime date;
    };

    FirstHour() { entry = Game::Entry::FromTheStart; }

    static InputScript Script() {
        const fs::path top = fs::canonical(Content::FolderBesideProgram()).parent_path();
        return InputScript::Load(top / "tests/firsthour/first-hour.json").value();
    }

    /// What the analytics of that hour consist of. Whoever reads them must hear of a change here.
    static std::string KnownEvents() {
        const fs::path top = fs::canonical(Content::FolderBesideProgram()).parent_path();
        return Files::ReadText(top / "tests/firsthour/events.txt").value_or("");
    }

    void Launch() {
        MenuStateController::nextStart.clear();
        MenuStateController::startMenuState = MenuStateController::defaultMenuState;
        StartGame(port);
        OfferController::Instance()->secondsToSettle = 1;
        SteppedConnection::Install(0);
        autopilot.emplace("RivalSkills/Regular", Autopilot::Upgrades::OfPlayer);
        Scenes::Load(0);
    }

    /// True if the script has run to its end, or `isDone` has cut it short.
    bool Play(InputScript script, const Function<bool()>& isDone) {
        InputScript::State state{};
        while ((state = script.Advance()) == InputScript::State::Running && !isDone()) {
            server->Advance(*Program::Options().step);
            Program::RunFrame();
        }
        return state != InputScript::State::Failed;
    }

    /// Changes whenever the player has come a step further.
    static std::string Progress() {
        const User& me = *User::Me();
        std::string progress = fmt::format("{} settings, {} trophies, {} coins, queue {}", Settings::Keys().size(),
                                           me.SkillRating, me.GetBalance("coins"), Settings::Text("tutorial_queue"));
        for (const BackendChest& chest : me.Chests)
            progress += fmt::format(", {} in state {}", chest.Name, std::to_underlying(chest.State));
        return progress;
    }

    static void CopyFiles(const fs::path& from, const fs::path& to) {
        for (const char* owner : {"player", "server"}) {
            fs::remove_all(to / owner);
            fs::create_directories(to / owner);
            if (fs::exists(from / owner))
                fs::copy(from / owner, to / owner, fs::copy_options::recursive);
        }
    }

    void KeepRemainsIfNew() {
        if (!User::Me() || (!kills.empty() && kills.back().progress == Progress()))
            return;
        kills.push_back({Progress(), fmt::format("{}/kill{}", ScratchFolder(), kills.size()), Time::UtcNow()});
        // Between two requests, so that the server's file is whole.
        server->Run([&](ServerWorld&) { CopyFiles(ScratchFolder(), kills.back().folder); });
    }

    void LaunchOn(const Remains& remains) {
        StopServer();
        Settings::Open({});
        CopyFiles(remains.folder, ScratchFolder());
        serverDate = remains.date;
        StartServer();
        Time::SetUtcNow(remains.date);
        Launch();
    }

    static bool IsOnTheWayToARace() {
        const Ref<MenuStateController>& menu = MenuStateController::Instance();
        return menu ? menu->CurrentMenuState() == "MATCHMAKING" : bool(RaceController::Instance());
    }

    std::optional<Autopilot> autopilot;
    std::vector<Remains> kills;
};

TEST_F(FirstHour, LeadsThroughEveryTutorialToALeagueChestAndGoesOnAfterAKillAtAnyPoint) {
    std::vector<std::string> tutorials;
    int raceChestsOpened = 0;
    MenuTutorialController::OnMenuTutorialClosed.Add(this, [&](std::string id) { tutorials.push_back(id); });
    ChestSlotManager::OnOpenEarlyChest.Add(this, [&](int) { ++raceChestsOpened; });
    Launch();
    const std::shared_ptr<AnalyticsRecorder> analytics = AnalyticsRecorder::Begin();
    ASSERT_TRUE(Play(Script(), [this] { return KeepRemainsIfNew(), false; }))
        << testing::PrintToString(Display::Words());
    ASSERT_THAT(TakeErrors(), testing::IsEmpty());
    EXPECT_EQ(fmt::format("{}\n", fmt::join(analytics->Kinds(), "\n")), KnownEvents());
    EXPECT_THAT(tutorials,
                testing::IsSupersetOf({"FTUE_CHEST_1", "FTUE_CHEST_GENERIC", "ENGINECHEST", "ENGINETUTORIAL",
                                       "EQUIPTUTORIAL", "FTUE_CHEST_2", "RACE_BUTTON_NOTEXT", "SKINCHEST",
                                       "CUSTOMIZATIONTUTORIAL", "RACE_BUTTON", "FTUE_CHEST_LOOSE", "TROPHY_ROAD"}));
    EXPECT_EQ(raceChestsOpened, 1);
    EXPECT_EQ(User::Me()->GetSelectedParts("KART_KART").size(), 1u);
    EXPECT_EQ(User::Me()->GetPart("PART_ENGINE")->GetCurrentLevel(), 1);

    for (const Remains& remains : kills) {
        SCOPED_TRACE("killed with " + remains.progress);
        LaunchOn(remains);
        EXPECT_TRUE(Play(InputScript(Json::ParseOrThrow(impatientPlayer)), IsOnTheWayToARace))
            << testing::PrintToString(Display::Words());
        EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    }
}

} // namespace
