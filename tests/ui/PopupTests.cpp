#include "backend/player/User.h"
#include "engine/device/Screen.h"
#include "engine/input/InputFeed.h"
#include "engine/interface/Graphic.h"
#include "engine/interface/Ui.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/text/Text.h"
#include "engine/time/Time.h"
#include "progression/quests/QuestItemHelper.h"
#include "race/core/GameManager.h"
#include "support/Display.h"
#include "support/GameTest.h"
#include "support/TestRace.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/QuestProgressPanel.h"
#include "ui/popups/TopLayer.h"

#include <gmock/gmock.h>

namespace {

using Popups = GameTest;

TEST_F(Popups, OneTakesThePlaceOfAnotherEvenWhileTheGameStandsStill) {
    PopupManager& popups = *PopupManager::Instance();
    Time::scale = 0;
    std::vector<std::optional<std::string>> answers;
    popups.TextPopup("First", "Note", [&](bool) { answers.push_back("never"); });
    popups.ClosePopup();
    popups.WaitingPopup("Second", "Wait");
    Frames(30);
    EXPECT_THAT(Display::Words(), testing::ElementsAre("Wait", "Second"));

    for (const Key key : {Key::Enter, Key::Escape}) {
        popups.InputPopup("Third", "Name", [&](std::optional<std::string> typed) { answers.push_back(typed); });
        Input::FeedText("Ada");
        Display::Answer(key);
    }
    EXPECT_THAT(answers, testing::ElementsAre("Ada", std::nullopt));
    Frames(15);
    EXPECT_THAT(Display::Words(), testing::IsEmpty());
}

TEST_F(Popups, NothingBelowTheTopLayerHearsKeysOrFingers) {
    WriteContent("Sheets/Test.json", R"({"name": "Test", "use": "Ui/ButtonSky"})");
    std::vector<bool> answers;
    PopupManager::Instance()->TextPopup("Below", "Note", [&](bool ok) { answers.push_back(ok); });
    Frames(15);
    for (const bool isCovered : {true, false}) {
        if (isCovered)
            TopLayer::Instance()->Open("Test");
        else
            TopLayer::Instance()->Close();
        Frames(2);
        EXPECT_EQ(Ui::GraphicAt({40, 40})->object->IsWithin(*TopLayer::Instance()->object), isCovered);
        Display::Press(Key::Escape);
        Display::Press(Key::Enter);
        EXPECT_EQ(answers.empty(), isCovered);
    }
}

TEST_F(Popups, TheSameErrorIsNotShownTwiceAndAMissingOneOpensNothing) {
    PopupManager& popups = *PopupManager::Instance();
    const Ref<PopupController> error = popups.ErrorPopup("No way");
    EXPECT_FALSE(popups.ErrorPopup("No way"));
    EXPECT_FALSE(popups.OpenPopup("Missing"));
    EXPECT_EQ(popups.CurrentOpenPopup(), error);
    EXPECT_EQ(TakeErrors().size(), 3);
}

TEST_F(Popups, AForcedOneAnswersButStaysUntilAllAreForgotten) {
    PopupManager& popups = *PopupManager::Instance();
    std::vector<bool> answers;
    popups.TextPopup("Update", "Note", [&](bool ok) { answers.push_back(ok); })->ForcedPopup(false, false);
    Display::Answer(Key::Escape);
    Display::Press(Key::Enter);
    EXPECT_THAT(answers, testing::ElementsAre(true));
    EXPECT_TRUE(popups.IsForcedPopup());

    popups.DestroyPopups();
    popups.TextPopup("Hello", "Note");
    EXPECT_FALSE(popups.IsForcedPopup());
}

TEST_F(Popups, OneThatOpensWhileAnotherClosesStaysAndStealsNoAnswer) {
    PopupManager& popups = *PopupManager::Instance();
    std::vector<std::string> answered;
    popups.TextPopup("First", "Note", [&](bool) { answered.push_back("first"); })->SetOkButtonText("Go on");
    PopupManager::OnPopupClosed.Add(this, [&](const PopupManager::Popups&) {
        popups.TextPopup("Second", "Note", [&](bool) { answered.push_back("second"); });
    });
    Display::Answer(Key::Enter);
    Frames(30);
    EXPECT_THAT(answered, testing::ElementsAre("first"));
    EXPECT_TRUE(popups.IsPopupActiveWithHeaderAndContent("Note", "Second"));
    EXPECT_EQ(popups.CurrentOpenPopup()->okButtonText->GetText(), "OK");
    EXPECT_TRUE(Display::Shows("Second"));
}

TEST_F(Popups, HearNoKeyThatWasMeantForWhatTheyCover) {
    std::vector<std::string> answered;
    const auto open = [&](const std::string& words) {
        PopupManager::Instance()->TextPopup(words, "Note", [&answered, words](bool) { answered.push_back(words); });
    };
    const Ref<SceneObject> screen =
        CreateFromJson(R"({"use": "Ui/Screen", "children": [{"name": "Ask", "use": "Ui/KeyButton"}]})");
    screen->Find("Ask")->Get<Button>()->clicked.Add(this, [&] { open("asked for"); });

    open("by itself");
    for (const Key key : {Key::Escape, Key::Enter})
        Display::Press(key);
    EXPECT_THAT(answered, testing::IsEmpty());
    Display::Answer(Key::Enter);
    Frames(15);
    for (int presses = 0; presses < 2; ++presses)
        Display::Press(Key::Enter);
    EXPECT_THAT(answered, testing::ElementsAre("by itself", "asked for"));
}

TEST_F(Popups, QuestsThatWentOnComeFirstThenCompletedOnesThenTheNearest) {
    const auto slot = [](const char* id, int progress, bool needsPass = false) {
        QuestData::QuestSlot made;
        made.QuestId = id;
        made.Progress = progress;
        made.TargetProgress = 10;
        made.ZestPassExclusive = needsPass;
        return made;
    };
    User::Me()->QuestData.Quests = {{slot("X_WINS", 1), slot("BEAT_X", 2), slot("X_LAPS", 0)},
                                    {slot("WEEKLY_X_LAPS", 8), slot("WEEKLY_BEAT_X", 9, true),
                                     slot("WEEKLY_X_PODIUM", 8), slot("WEEKLY_X_BOOST_PADS", 5)}};
    std::vector<QuestData::QuestProgress> progress;
    for (const char* id : {"WEEKLY_X_PODIUM", "X_LAPS", "BEAT_X"})
        progress.push_back({id, 2, std::nullopt});
    PopupManager::Instance()->ShowProgressedQuests(progress);
    EXPECT_THAT(Display::Words(),
                testing::ElementsAre("Eat my dust", "Finish ahead of 10 rivals", "2 / 10", "Round and round",
                                     "Drive 10 laps", "0 / 10", "Room at the top", "Finishes in the top three: 10",
                                     "8 / 10", "Round and round", "Drive 10 laps", "8 / 10"));
    for (const bool shown : {false, true}) {
        PopupManager::Instance()->SetQuestRootActive(shown);
        EXPECT_EQ(Display::Shows("Eat my dust"), shown);
    }

    OpenScene("mainmenu");
    EXPECT_FALSE(Display::Shows("Eat my dust"));
}

TEST_F(Popups, OnAPhoneTheQuestsLeaveRoomForACareerRacesVerdict) {
    User::Me()->QuestData.Quests = {{}};
    for (const char* id : {"X_WINS", "BEAT_X", "X_LAPS", "X_PODIUM"})
        User::Me()->QuestData.Quests[0].push_back({.QuestId = id, .TargetProgress = 10});
    const auto rowsOf = [](GameType race) {
        TestRace::ChooseCareerLevel();
        GameManager::SetGameType(race);
        PopupManager::Instance()->ShowProgressedQuests({{"X_LAPS", 2, std::nullopt}});
        Frames(2);
        return Scenes::FindAll<QuestItemHelper>().size();
    };
    EXPECT_EQ(rowsOf(GameType::CAREER), 4);
    Screen::FollowWindow({2400, 1080}, {2400, 1080});
    Frames(2);
    EXPECT_EQ(rowsOf(GameType::SINGLE_PLAYER), 4);
    EXPECT_EQ(rowsOf(GameType::CAREER), 3);
}

} // namespace
