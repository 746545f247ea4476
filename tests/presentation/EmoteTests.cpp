/*
 * Checks emotes along their whole way: arriving as network data, shown in place of a name, played
 * by a display, chosen in a popup, and made as gestures on the podium. Received text is raised on
 * the same event that incoming data uses, and the manager turns it into an action that listeners
 * get together with the player's id. Race tests load and start a race first, and much is judged
 * after a number of frames, because emotes begin, end and vanish over time.
 */
#include "backend/player/User.h"
#include "engine/animation/Animator.h"
#include "engine/assets/Assets.h"
#include "engine/documents/Settings.h"
#include "engine/interface/controls/Button.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "presentation/characters/ExpressionController.h"
#include "presentation/emotes/EmoteController.h"
#include "presentation/emotes/EmoteDisplay.h"
#include "presentation/emotes/EmoteManager.h"
#include "presentation/emotes/EmoteSelector.h"
#include "presentation/emotes/EmoteSelectorController.h"
#include "presentation/emotes/VanityActionManager.h"
#include "race/ai/Autopilot.h"
#include "support/Display.h"
#include "support/Finger.h"
#include "support/GameTest.h"
#include "support/TestRace.h"
#include "ui/popups/PopupManager.h"

namespace {

class Emotes : public GameTest {
protected:
    static void Receive(std::string_view payload) {
        GameHelper::OnDataReceived.Raise(Message::Relay(ToBytes(payload)));
    }

    // Takes the race to its podium. The steps build on each other: the race must have finished
    // before the results are shown, and Enter then leads on from them. The Autopilot is a local
    // object, so it lasts until this function returns.
    static void ShowPodium() {
        const Autopilot autopilot;
        TestRace::Load();
        TestRace::Start();
        TestRace::Finish();
        TestRace::ShowResults();
        Frames(2);
        Display::Press(Key::Enter);
        Frames(180);
    }

    VanityActionManager& manager = *VanityActionManager::Instance();
};

TEST_F(Emotes, OfOtherPlayersAreShownIfThisVersionKnowsThem) {
    std::string shown;
    VanityActionManager::OnVanityActionReceived.Add(manager.object, [&](Ref<VanityAction> action, std::uint32_t id) {
        shown = fmt::format("{} {}", action->Id, id);
    });
    const std::pair<std::string_view, std::string_view> cases[] = {
        {R"(vanity{"Type":0,"Index":3,"PlayerId":7})", "Angry 7"},
        {R"(vanity{"PlayerId":4000000000,"Index":11})", "Champion 4000000000"},
        {R"(vanity{})", "Happy 0"},
        {R"(vanity{"Index":1000})", ""},
        {R"(vanity{"Index":-1})", ""},
        {R"(vanity{"Index":4294967296})", ""},
        {R"(vanity{"Type":1})", ""},
        {R"(vanity{"Index":[]})", ""},
        {R"(vanity{"Index")", ""},
        {R"(vanity)", ""},
        {R"(vanitx{"Index":1})", ""},
    };
    for (const auto& [payload, expected] : cases) {
        // Rejected payloads raise nothing, so without this the text of the case before would
        // remain and be compared.
        shown.clear();
        Receive(payload);
        EXPECT_EQ(shown, expected) << payload;
    }
}

TEST_F(Emotes, TakeThePlaceOfARivalsNameForTheirTime) {
    TestRace::Load();
    TestRace::Start();
    // Keeps the bots from making emotes of their own, which would disturb the counts below.
    manager.botEmoteEventChanceReferences.clear();
    const Player& rival = *TestRace::Karts()[1]->GetPlayer();
    const auto emotesShowing = [] { return Scenes::FindAll<EmoteDisplay>().size(); };

    Receive(fmt::format(R"(vanity{{"Index":7,"PlayerId":{}}})", rival.ID));
    Frames(2);
    EXPECT_EQ(emotesShowing(), 1u);
    EXPECT_FALSE(Display::Shows(rival.Username()));
    Frames(170);
    EXPECT_EQ(emotesShowing(), 0u);
}

TEST_F(Emotes, WaitForTheirDelayAndEndOrLoopOrAreAtTheirEndAtOnce) {
    using enum EmoteDisplay::Playing;
    EmoteDisplay& display =
        *CreateFromJson(R"({"rect": {}, "components": [{"type": "EmoteDisplay"}]})")->Get<EmoteDisplay>();
    // Looked up on each use, because playing another emote can replace the animator.
    const auto animator = [&] { return display.InChildren<Animator>(); };
    for (const Ref<VanityAction>& emote : manager.vanityActions) {
        // No frame runs between this call and the checks, so a frozen emote has to stand at its
        // end right away.
        display.AnimateEmote(*emote, 0, false, Frozen);
        EXPECT_EQ(animator()->Current().name, emote->AnimationTriggerName);
        EXPECT_GE(animator()->Current().time, 0.99f);
    }

    const VanityAction& emote = *manager.GetEmoteDef("Cool");
    display.AnimateEmote(emote, 0.5f);
    // These frames fall within the delay of half a second, so the animation must still be at 0.
    Frames(20);
    EXPECT_EQ(animator()->Current().time, 0);
    // An emote that plays once switches its animator off when it is over.
    EXPECT_TRUE(RunUntil([&] { return !animator()->IsActiveAndEnabled(); }));
    display.AnimateEmote(emote, 0, false, Loop);
    // Waits for something that must not happen: a loop neither stops nor runs on past its end, it
    // starts over.
    EXPECT_FALSE(RunUntil([&] { return !animator()->IsActiveAndEnabled() || animator()->Current().time > 1.1f; }));

    const Ref<Animator> last = animator();
    display.visible = false;
    // While the display is not visible the call is ignored and the old animator lives on. With
    // true as the third argument it goes through all the same, and the old one is destroyed,
    // leaving a single child.
    display.AnimateEmote(emote);
    EXPECT_TRUE(last);
    display.AnimateEmote(emote, 0, true);
    EXPECT_FALSE(last);
    EXPECT_EQ(display.object->ChildCount(), 1);
}

TEST_F(Emotes, AreChosenAmongThoseOwnedAndTakenIntoTheRace) {
    // Forgotten is no known emote, so its place comes up empty and can be filled.
    Settings::Set("selected-emotes", "Wow,Forgotten,Happy");
    manager.LoadSelectedEmotes();
    User::Me()->Emotes = {"Love"};
    PopupManager::Instance()->OpenPopup("EmoteSelectorPopup");
    Frames(20);
    const Ref<SceneObject> popup = Scenes::FindFirst<EmoteSelectorController>()->object;
    const auto tap = [&](const Ref<SceneObject>& target) { Finger().Tap(target).Hold(15); };

    // Traced from Wow, empty, Happy, empty: Champion is not owned and changes nothing, Love takes
    // the second place, Cool the fourth, and Angry finds none left. Clearing the third then
    // removes Happy.
    for (const char* id : {"Champion", "Love", "Cool", "Angry"})
        tap(popup->Find(id));
    tap(popup->Find("Third")->Find("Clear"));
    tap(popup->Find("Close"));
    Frames(20);
    EXPECT_EQ(Settings::Text("selected-emotes"), "Wow,Love,,Cool");

    TestRace::Load();
    TestRace::Start();
    Frames(100);
    tap(Display::Piece("Emotes")->Find("Open"));
    std::string offered;
    // Inactive options are included, so the list is complete whatever is shown at the moment. A
    // place without an emote stays in the row as one that cannot be pressed.
    for (const Ref<EmoteOption>& option : Display::Piece("Choice")->AllInChildren<EmoteOption>(Inactive::Include))
        offered += (option->button->Interactable() ? option->object->name : "-") + " ";
    EXPECT_EQ(offered, "Wow Love - Cool ");
}

TEST_F(Emotes, OnThePodiumWinnersBeamAndAnybodyCanMakeAGesture) {
    ShowPodium();
    const Ref<SceneObject> winner = Scenes::Find("Results")->Find("First");
    const auto gestures = [] { return Scenes::FindAll<EmoteController>(); };
    // The bubble hangs below the figure that makes the gesture, so its parent leads to that
    // figure's animator.
    const auto stateBelow = [](const Ref<EmoteController>& bubble) {
        return bubble->object->Parent()->InChildren<Animator>()->Current().name;
    };
    // The comparison depends on the order of the enumerators: Victory and whatever follows it
    // pass.
    EXPECT_TRUE(RunUntil(
        [&] { return winner->InChildren<ExpressionController>()->CurrentExpression() >= ExpressionType::Victory; }, 1));

    Finger().Tap(Scenes::Find("Gestures")->Find("Dance")).Hold(15);
    ASSERT_EQ(gestures().size(), 1u);
    EXPECT_EQ(stateBelow(gestures()[0]), "emote_dance");
    EXPECT_TRUE(Display::Shows("Let’s dance!"));
    Frames(160);
    // After its time the figure stands idle again and the words are gone, but the bubble's object
    // remains, so the count below stays at 1.
    EXPECT_EQ(stateBelow(gestures()[0]), "character_stand_idle");
    EXPECT_FALSE(Display::Shows("Let’s dance!"));

    const std::uint32_t rival = GameHelper::Instance()->GetCurrentRoomPlayers()[1]->ID;
    const auto call = [](RPCHelper::Arguments arguments) {
        GameHelper::Instance()->rpcHelper.Parse(RPCHelper::CreateRPC("ShowEmoteRemote", std::move(arguments)));
    };
    const std::string sulk = "emote_sulk";
    // In turn: nothing, no gesture, the two swapped, a number for the gesture, an unknown player,
    // and a name that is an animation but not a gesture. None of them may add a bubble or stop the
    // correct call that follows.
    for (const RPCHelper::Arguments& odd : std::vector<RPCHelper::Arguments>{
             {}, {rival}, {sulk, rival}, {rival, 3.0f}, {rival + 999, sulk}, {rival, std::string("RaceWin")}})
        call(odd);
    EXPECT_EQ(gestures().size(), 1u);
    call({rival, sulk});
    EXPECT_EQ(gestures().size(), 2u);
    EXPECT_TRUE(Display::Shows("Oh no…"));
}

TEST_F(Emotes, OfABotWaitTenSecondsForTheNextUnlessTheyAreForgotten) {
    TestRace::Load();
    int shown = 0;
    VanityActionManager::OnVanityActionReceived.Add(this, [&](Ref<VanityAction>, std::uint32_t) { ++shown; });
    const std::uint32_t bot = TestRace::Karts()[1]->GetPlayer()->ID;
    // Asks for an emote, gives it 200 frames to appear, and returns how many did. The counter goes
    // back to 0 in the same step, so each call reports only its own.
    const auto ask = [&] {
        manager.DoBotVanityAction(manager.vanityActions.at(0), bot, 1);
        Frames(200);
        return std::exchange(shown, 0);
    };
    EXPECT_EQ(ask(), 1);
    // The second request comes within the bot's waiting time and is dropped; it is not kept for
    // later, or the last check would count 2.
    EXPECT_EQ(ask(), 0);
    manager.ClearBotEmoteCooldowns();
    EXPECT_EQ(ask(), 1);
}

} // namespace
