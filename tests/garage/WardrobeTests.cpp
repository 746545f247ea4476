/*
 * Plays the driver and garage menus with simulated taps and checks what is shown, worn and stored.
 * A menu test logs in, may change the account, opens the home scene and then taps cards by object
 * name. It reads the outcome from the Selected and New children, the user data, the settings and
 * the vertex counts of combined meshes. Login has to come first because the later steps work on
 * the logged-in account, and the home scene has to be open before a tap because targets are looked
 * up below the menu controller's object.
 */
#include "backend/player/PlayerDataHelper.h"
#include "engine/animation/Animator.h"
#include "engine/documents/Settings.h"
#include "engine/interface/controls/ScrollView.h"
#include "engine/render/Mesh.h"
#include "engine/render/SkinnedRenderer.h"
#include "garage/drivers/CharacterSelector.h"
#include "garage/drivers/Wardrobe.h"
#include "garage/karts/KartSelector.h"
#include "garage/scene/GarageController.h"
#include "kart/data/KartDef.h"
#include "presentation/characters/CharacterBuilder.h"
#include "race/ai/Autopilot.h"
#include "race/results/ResultsPodium.h"
#include "support/Display.h"
#include "support/Finger.h"
#include "support/GameTest.h"
#include "support/PlayerTest.h"
#include "support/TestRace.h"
#include "ui/marks/NewItemNotificationController.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

#include <algorithm>

namespace {

class DriverMenu : public PlayerTest {
protected:
    // Waits a fixed number of frames instead of a condition, so whatever a tap or scene change
    // sets off has to be done within forty frames.
    static void Settle() { Frames(40); }
    // Tap asserts on the result, while IsChosen and IsMarked dereference it directly and therefore
    // need a name that exists.
    static Ref<SceneObject> Named(std::string_view name) { return MenuStateController::Instance()->object->Find(name); }
    static CharacterSelector& Driver() { return *GarageController::Instance()->characterSelector; }
    static bool IsChosen(std::string_view card) { return Named(card)->Find("Selected")->ActiveSelf(); }
    static bool IsMarked(std::string_view name) { return Named(name)->Find("New")->ActiveSelf(); }

    /// Scrolls to what lies in a list.
    static void Tap(std::string_view name) {
        const Ref<SceneObject> target = Named(name);
        ASSERT_TRUE(target) << name;
        if (const Ref<ScrollView> list = target->InParents<ScrollView>()) {
            // Steps down from 1 by 0.05 and gives each position a frame to take effect before
            // measuring. It stops once the target has a larger y than the list. If that never
            // happens, the list stays at the last position tried and the tap goes out from there.
            for (float place = 1; place >= 0; place -= 0.05f) {
                list->SetPosition({0, place});
                Frames(1);
                if (Finger::On(target).y > Finger::On(list->object).y)
                    break;
            }
        }
        Finger().Tap(target);
        Settle();
    }

    // Looks up each name only when its turn comes, after the previous tap has settled, so a later
    // name may lie on a tab that an earlier one opens. A failed assertion inside Tap ends that tap
    // alone, and the remaining names are still tried.
    static void Tap(std::initializer_list<std::string_view> names) {
        for (const std::string_view name : names)
            Tap(name);
    }

    static void GoHome() {
        OpenScene("mainmenu");
        Settle();
    }

    static void Enter() {
        Tap("Driver");
        ASSERT_EQ(MenuStateController::Instance()->CurrentMenuState(), "CHARACTER_MENU");
    }

    // Waits for saving to end after going back, so that a caller can compare data or restart the
    // game with no save under way.
    static void Leave() {
        Display::Press(Key::Escape);
        Settle();
        ASSERT_TRUE(RunUntilReally([] { return !Backend::Instance()->IsSaving(); }));
    }

    /// Tells the outfits of these tests apart.
    static std::size_t VerticesOf(const Ref<SceneObject>& holder) {
        // Needs a CombinedInstance with a skinned renderer below the holder. Seated counts are
        // compared with seated ones and standing with standing, as the two figures are separate
        // meshes.
        return holder->Find("CombinedInstance")->Get<SkinnedRenderer>()->mesh->positions.size();
    }

    // Asks for the current kart on each call, so a call after a restart or scene change doesn't
    // rely on an object fetched earlier.
    static Ref<SceneObject> Seat() {
        return GarageController::Instance()->kartSelector->GetCurrentKart().characterRoot->object;
    }

    void Win(std::vector<std::string> items) {
        // Appends to the pieces already owned. The refresh afterwards brings the change to the
        // running client, which is what makes the new marks appear.
        ChangePlayer([&](Account& player) { std::ranges::copy(items, std::back_inserter(player.CharacterPieces)); });
        Refresh();
    }
};

TEST_F(DriverMenu, AnOutfitOutlastsARestartAndShowsAtHomeInTheRaceAndOnThePodium) {
    LogIn();
    Win({"HatCrown", "ExtraWings"});
    GoHome();
    const std::size_t undressed = VerticesOf(Seat());
    Enter();
    EXPECT_FALSE(Seat()->ActiveSelf());
    Tap({"SkinDeep", "HatsTab", "HatCrown"});
    // The hat takes the helmet's place, so the card for no helmet becomes chosen along with the
    // crown.
    EXPECT_TRUE(IsChosen("HatCrown") && IsChosen("HelmetNone"));
    Tap({"BodyTab", "ExtraWings"});
    // The change flag is checked as well as the save, since a change may be waiting while no save
    // is running yet. The stored account is read only after both have cleared.
    ASSERT_TRUE(RunUntilReally([] { return !User::Me()->HasUserDataChanged && !Backend::Instance()->IsSaving(); }));
    for (const auto& [slot, item] : {std::pair("SKIN", "SkinDeep"), {"HAT", "HatCrown"}, {"EXTRA", "ExtraWings"}})
        EXPECT_EQ(StoredPlayer().UserData["CHARACTER"][slot], Json(item));
    const std::size_t standing = VerticesOf(Driver().Character());
    Leave();
    const std::size_t seated = VerticesOf(Seat());
    EXPECT_NE(seated, undressed);
    EXPECT_TRUE(Seat()->ActiveSelf());

    // Starts the game over on the same port, so the equal counts below show that the outfit came
    // back from what was saved.
    StartGame(port);
    ASSERT_TRUE(AwaitLogin());
    GoHome();
    EXPECT_EQ(VerticesOf(Seat()), seated);
    EXPECT_EQ(VerticesOf(Driver().Character()), standing);
    Autopilot autopilot;
    TestRace::Load(TestRace::Short(0));
    EXPECT_EQ(VerticesOf(TestRace::OwnKart()->object), seated);
    TestRace::Start();
    TestRace::Finish();
    TestRace::ShowResults();
    const Ref<SceneObject> podium = Scenes::FindFirst<ResultsPodium>()->object;
    // The podium's combined mesh may appear after the results do, and counting vertices without it
    // would dereference nothing.
    ASSERT_TRUE(RunUntil([&] { return bool(podium->Find("CombinedInstance")); }));
    EXPECT_EQ(VerticesOf(podium), standing);
}

TEST_F(DriverMenu, TryingOnLeavesNoTraceEvenOfWhatItTookOff) {
    LogIn();
    GoHome();
    Enter();
    Tap("HatsTab");
    // A copy, taken before anything is tried on. Comparing it after leaving shows that neither the
    // hats nor the loss of the CrestFox helmet reached the user data.
    const Json before = User::Me()->UserData;
    const std::size_t helmeted = VerticesOf(Driver().Character());
    Tap({"HatWizard", "HatCrown"});
    // These hats haven't been won, so choosing one is a preview: its card is selected, the helmet
    // comes off and the note appears.
    EXPECT_TRUE(IsChosen("HatCrown") && !IsChosen("CrestFox") && Named("Note")->ActiveSelf());
    Leave();
    EXPECT_EQ(User::Me()->UserData, before);
    EXPECT_EQ(VerticesOf(Driver().Character()), helmeted);

    Enter();
    EXPECT_FALSE(Named("Note")->ActiveSelf());
    // Mixes a hat that isn't owned with a skin that can be worn. The skin is kept in the user
    // data, and the helmet stays recorded there although the previewed hat displaced it.
    Tap({"HatCrown", "SkinTab", "SkinDeep"});
    EXPECT_EQ(User::Me()->UserData["CHARACTER"]["SKIN"], Json("SkinDeep"));
    EXPECT_EQ(User::Me()->UserData["CHARACTER"]["HELMET"], Json("CrestFox"));
    EXPECT_NE(User::Me()->UserData["CHARACTER"]["HAT"], Json("HatCrown"));

    Tap("EmotesButton");
    EXPECT_TRUE(PopupManager::Instance()->CurrentOpenPopup());
}

TEST_F(DriverMenu, TheDriverAdmiresEachSlotOnce) {
    LogIn();
    GoHome();
    Enter();
    // LegsRacer directly after LegsShorts stays idle because the legs have just been admired. Once
    // the hoodie has had its turn, LegsShorts plays its animation again, so a slot isn't barred
    // for the rest of the visit.
    const std::pair<const char*, std::string_view> steps[] = {{"LegsShorts", "character_customisation_4"},
                                                              {"LegsRacer", CharacterBuilder::idleState},
                                                              {"SkinDeep", CharacterBuilder::idleState},
                                                              {"TopHoodie", "character_customisation_2"},
                                                              {"LegsShorts", "character_customisation_4"}};
    for (const auto& [item, state] : steps) {
        Driver().SelectDef(CharacterBuilder::Instance()->GetCharacterCustomizationDef(item), true);
        const Ref<Animator> animator = Driver().InChildren<Animator>();
        EXPECT_EQ(animator->Current().name, state) << item;
        // Waits for idle so that an animation left over from this step can't be taken for the next
        // one's.
        ASSERT_TRUE(RunUntil([&] { return animator->Current().name == CharacterBuilder::idleState; }));
    }
}

TEST_F(DriverMenu, WhatIsWonMovesUpAndIsMarkedUntilItIsPicked) {
    LogIn();
    GoHome();
    EXPECT_FALSE(IsMarked("Driver") || IsMarked("Garage"));
    Win({"HatCrown", "ExtraWings", "ExtraJetpack"});
    EXPECT_TRUE(IsMarked("Driver"));
    // Wearable items must form an unbroken run at the front of each shelf. A shelf with only one
    // kind, or with nothing, passes too.
    for (const Wardrobe::Shelf& shelf : Wardrobe::ShelvesOf("ACCESSORY"))
        EXPECT_TRUE(
            std::ranges::is_partitioned(shelf.items, [](const auto& item) { return Wardrobe::CanWear(*item); }));

    // Adds an empty entry and a hat that isn't owned to the bar-separated list. After the restart
    // HatWizard must carry no mark, and neither addition may be left in the setting.
    Settings::Set("NewCustomizationItems", Settings::Text("NewCustomizationItems") + "||HatWizard");
    Settings::Save();
    StartGame(port);
    ASSERT_TRUE(AwaitLogin());
    GoHome();
    Enter();
    Tap("HatsTab");
    EXPECT_TRUE(IsMarked("HatsTab") && IsMarked("HatCrown") && IsMarked("BodyTab"));
    EXPECT_FALSE(IsMarked("HatWizard") || IsMarked("LegsTab"));
    Tap("HatCrown");
    EXPECT_FALSE(IsMarked("HatsTab") || IsMarked("HatCrown"));
    // Picking the crown removes its own entry and leaves the others. The comparison is exact, so
    // order matters: ExtraJetpack comes first although Win was given ExtraWings before it.
    EXPECT_EQ(Settings::Text("NewCustomizationItems"), "ExtraJetpack|ExtraWings");
    Tap("MarkSeen");
    EXPECT_FALSE(IsMarked("BodyTab") || Named("MarkSeen")->ActiveSelf());
    EXPECT_EQ(Settings::Text("NewCustomizationItems"), "");
}

TEST_F(DriverMenu, AWonKartAndTrailAreMarkedInTheGarage) {
    // Locks the second kart at login so that the later refresh sees it turn from locked to
    // unlocked.
    LogIn([](Account& player) { player.Cars.at(1).IsUnlocked = false; });
    ChangePlayer([](Account& player) {
        player.Cars.at(1).IsUnlocked = true;
        for (auto& car : player.Cars)
            car.Skins.push_back("TRAIL_BUBBLES");
    });
    Refresh();
    const std::string won = User::Me()->Cars.at(1).Name;
    EXPECT_EQ(Settings::Text("NewKarts"), won);
    GoHome();
    EXPECT_TRUE(IsMarked("Garage"));
    Tap("Garage");
    EXPECT_TRUE(IsMarked("KartsTab") && IsMarked(won) && IsMarked("TrailsTab"));
    EXPECT_FALSE(IsMarked("PaintTab"));
    // Choosing the kart clears the mark on its tab, while the trail keeps its own until it is
    // tapped itself.
    Tap({won, "TrailsTab"});
    EXPECT_TRUE(IsMarked("TRAIL_BUBBLES") && !IsMarked("KartsTab"));
    Tap("TRAIL_BUBBLES");
    EXPECT_FALSE(IsMarked("TRAIL_BUBBLES") || IsMarked("TrailsTab"));
    Leave();
    EXPECT_FALSE(IsMarked("Garage"));
}

TEST_F(DriverMenu, AWonPartIsNewOnEachUnlockedKartUntilItIsSeen) {
    LogIn();
    ChangePlayer([](Account& player) { GivePart(player, "PART_TURBO", 1); });
    Refresh();
    NewItemNotificationController& marks = *NewItemNotificationController::Instance();
    EXPECT_TRUE(marks.AnyNewPartsForKart("KART_KART"));
    EXPECT_FALSE(marks.AnyNewPartsForKart("KART_ROCKET"));
    // Takes the part's name without a kart, and that is enough to clear the mark on KART_KART.
    marks.KartPartSeen("PART_TURBO");
    EXPECT_FALSE(marks.AnyNewPartsForKart("KART_KART"));
}

} // namespace
