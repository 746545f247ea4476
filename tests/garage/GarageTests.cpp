#include "backend/player/PlayerDataHelper.h"
#include "engine/animation/Animator.h"
#include "engine/documents/Settings.h"
#include "engine/input/InputFeed.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Slider.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "garage/GarageTest.h"
#include "garage/SlotContainer.h"
#include "garage/karts/GarageKartController.h"
#include "garage/karts/KartSelector.h"
#include "garage/scene/GarageController.h"
#include "garage/scene/GarageDecoration.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "presentation/cosmetics/KartCustomizationDef.h"
#include "presentation/cosmetics/KartTrail.h"
#include "presentation/decals/DecalManager.h"
#include "support/Display.h"
#include "support/Finger.h"
#include "support/GameTest.h"
#include "support/TestRace.h"
#include "ui/menu/MenuStateController.h"

namespace {

class Garage : public InGarage<> {
protected:
    static KartDef& Shown() { return GarageController::Instance()->kartSelector->GetCurrentKart(); }
    static Decal ItsDecal() { return *DecalManager::Instance()->GetDecalWithKartId(Shown().kartID); }

    static Vec2 PixelOf(Vec3 onKart) {
        return GarageController::Instance()->garageCamera->WorldToScreen(Shown().decalRoot->ToWorld(onKart)).XY();
    }

    static void ExpectLooksOn(const KartDef& kart) {
        EXPECT_EQ(kart.kartID, "KART_BUGGY");
        EXPECT_EQ(kart.kartModel->shared[0]->Get<Ref<Texture>>("_MainTex"), kart.GetSkinTexture(1));
        EXPECT_TRUE(kart.InChildren<KartTrail>());
        EXPECT_TRUE(kart.decalRoot->InChildren<MeshRenderer>());
    }
};

TEST_F(Garage, AKartAndItsLooksOutlastARestartAndShowInTheRace) {
    LogIn(GiveAllKarts);
    Enter();
    for (const char* button :
         {"KART_BUGGY", "PaintTab", "KART_BUGGY_SKIN_1", "TrailsTab", "TRAIL_SPARKS", "DecalsTab", "DECAL_STAR"})
        Tap(button);
    Leave();
    EXPECT_EQ(StoredPlayer().UserData["KART"], User::Me()->UserData["KART"]);

    StartGame(port);
    ASSERT_TRUE(AwaitLogin());
    Enter();
    ExpectLooksOn(Shown());
    TestRace::Load(TestRace::Short(0));
    ExpectLooksOn(*TestRace::OwnKart()->InChildren<KartDef>());
}

TEST_F(Garage, TheChosenKartIsStoredWithoutLeaving) {
    LogIn(GiveAllKarts);
    Enter();
    Tap("KART_BUGGY");
    ASSERT_TRUE(RunUntilReally([] { return !Backend::Instance()->IsSaving(); }));
    EXPECT_EQ(StoredPlayer().UserData["KART"]["KART"], Json("KART_BUGGY"));
}

TEST_F(Garage, SteppingThroughTheKartsStopsAtTheLast) {
    LogIn(GiveAllKarts);
    Enter();
    KartSelector& stage = *GarageController::Instance()->kartSelector;
    const std::vector<Ref<KartDef>>& karts = KartManager::Instance()->karts;
    stage.SetCurrentKart(karts[1]->kartID);
    for (const int expected : {0, 0}) {
        stage.OnPreviousKart();
        EXPECT_EQ(Shown().kartID, karts[expected]->kartID);
    }
    stage.SetCurrentKart(karts[karts.size() - 2]->kartID);
    for (int step = 0; step < 2; ++step) {
        stage.OnNextKart();
        EXPECT_EQ(Shown().kartID, karts.back()->kartID);
    }
}

TEST_F(Garage, TheCardsShowEachKartInItsPaintAndTheChosenOneLargest) {
    LogIn(GiveAllKarts);
    Enter();
    const auto picture = [](const char* kart) { return Piece(kart)->Find("Picture")->Get<Image>(); };
    for (const char* button : {"KART_BUGGY", "PaintTab", "KART_BUGGY_SKIN_1", "KartsTab"})
        Tap(button);
    EXPECT_EQ(picture("KART_BUGGY")->GetSprite()->texture, Shown().kartSkins[1]->kartIcon->texture);
    EXPECT_GT(picture("KART_BUGGY")->transform->LocalScale().x, picture("KART_KART")->transform->LocalScale().x);
}

TEST_F(Garage, TheLampsThatFaceTheCameraShine) {
    LogIn();
    Enter();
    const auto isLit = [](const char* lamp) { return Shown().object->Find(lamp)->transform->LocalScale().x > 0; };
    EXPECT_TRUE(isLit("HeadLampRight"));
    EXPECT_FALSE(isLit("TailLampRight"));
    Tap("TrailsTab");
    EXPECT_FALSE(isLit("HeadLampRight"));
    EXPECT_TRUE(isLit("TailLampRight"));
}

TEST_F(Garage, LookingAtWhatIsLockedChangesNothing) {
    ChangeGameData([](Json& data) { data.Find("Cars")->Items().at(1).Set("BlueprintCount", 9999); });
    LogIn();
    Enter();
    Tap("KART_KART");
    const Json before = User::Me()->UserData;
    for (const char* button : {"TrailsTab", "TRAIL_BUBBLES", "KartsTab", "KART_HOTROD", "PaintTab"})
        Tap(button);
    EXPECT_EQ(Shown().kartID, "KART_HOTROD");
    Leave();
    EXPECT_EQ(Shown().kartID, "KART_KART");
    EXPECT_EQ(User::Me()->UserData, before);
    EXPECT_FALSE(Settings::Has("KART_KARTTRAIL") || Settings::Has("KART_HOTROD"));
}

TEST_F(Garage, NobodyGoesOnFromAKartThatIsLocked) {
    LogIn();
    Enter();
    Leave();
    MenuStateController::Instance()->SetGarageForward("CHARACTER_MENU");
    MenuStateController::OpenMenu("GARAGE");
    Settle();
    Tap("KART_HOTROD");
    Tap("Onward");
    EXPECT_TRUE(Display::Shows("This kart is not yours yet."));
    EXPECT_EQ(MenuStateController::Instance()->CurrentMenuState(), "GARAGE");
    Tap("KART_KART");
    Tap("Onward");
    EXPECT_EQ(MenuStateController::Instance()->CurrentMenuState(), "CHARACTER_MENU");
}

TEST_F(Garage, ADecalIsMovedTurnedAndSizedWithOnePointerOrTwo) {
    LogIn();
    Enter();
    for (const char* button : {"DecalsTab", "MoveDecal"})
        Tap(button);
    EXPECT_TRUE(Display::Shows("Choose a decal first."));
    for (const char* button : {"DECAL_STAR", "MoveDecal"})
        Tap(button);
    const Quat heading = Shown().transform->Rotation();

    const Vec3 onNose{0, 0.4f, 0.75f};
    Finger().Press(PixelOf(onNose)).MoveBy({1, 0}).Hold(2).Lift();
    const Decal moved = ItsDecal();
    const Vec3 onSurface =
        moved.Position.ToVector3() + Quat::FromEuler(moved.Rotation.ToVector3()) * Vec3::forward * 0.5f;
    EXPECT_LT(Distance(PixelOf(onSurface), PixelOf(onNose)), 6);
    Finger().Press(Vec2{40, 500}).MoveBy({60, 0}).Lift();
    EXPECT_EQ(ItsDecal().Position, moved.Position);
    EXPECT_EQ(Shown().transform->Rotation(), heading);

    Scenes::Find("Size")->InChildren<Slider>()->SetValue(0.3f);
    Scenes::Find("Turn")->InChildren<Slider>()->SetValue(-40);
    EXPECT_EQ(ItsDecal().Scale.x, 30);
    Finger().Press(PixelOf(onNose)).MoveBy({-8, 0}).Hold(2).Lift();
    EXPECT_EQ(ItsDecal().Rotation.z, 4000);

    Finger first(0), second(1);
    first.Press(Vec2{100, 560});
    second.Press(Vec2{200, 560}).MoveBy({-100, -200}).Lift();
    first.Lift();
    EXPECT_EQ(ItsDecal().Scale.x, 40);
    EXPECT_EQ(ItsDecal().Rotation.z, 31000);
    EXPECT_EQ(PlayerDataHelper::LoadKartDecals(User::Me()->UserData.Find("KART")),
              DecalManager::Instance()->GetDecalJSONForKart("KART_KART"));
}

TEST_F(Garage, TheKartTurnsUnderADragComesBackAndNeverDriftsFar) {
    LogIn();
    Enter();
    const Quat rest = Shown().transform->Rotation();
    Finger().Press(Vec2{300, 400}).MoveBy({60, 0}).MoveBy({60, 0}).Lift();
    EXPECT_GT(Angle(Shown().transform->Rotation(), rest), 25);
    GarageController::Instance()->rootMoveSpeed = 400;
    Frames(200);
    EXPECT_LT(Angle(Shown().transform->Rotation(), rest), 1);
    EXPECT_LT(Length(Shown().transform->Position()), 1001);
    EXPECT_LT(Distance(Camera::Main()->transform->Position(), Shown().transform->Position()), 6);
}

TEST_F(Garage, TheDriverFacesThePlayerAndWavesAndTheKartShowsItsTrail) {
    LogIn();
    Enter();
    const auto towardsCamera = [](const Transform& what) {
        const Vec3 way = Camera::Main()->transform->Position() - what.Position();
        return Dot(Normalise(way.WithY(0)), Normalise(what.Forward().WithY(0)));
    };
    const Ref<Animator> driver = Shown().characterRoot->InChildren<Animator>();
    const Transform& head = *driver->object->Find("Head")->transform;
    bool hasWaved = false;
    for (int i = 0; i < 100; ++i) {
        Frames(6);
        hasWaved |= driver->Current().name == "character_menu_wave";
        ASSERT_GT(towardsCamera(head), 0.85f) << i;
    }
    EXPECT_TRUE(hasWaved);

    Tap("TrailsTab");
    EXPECT_LT(towardsCamera(*Shown().transform), -0.6f);
    Tap("DecalsTab");
    EXPECT_GT(towardsCamera(*Shown().transform), 0.6f);
}

class GaragePieces : public GameTest {};

TEST_F(GaragePieces, AFlareGoesOutBehindThingsAndWhenItLooksAway) {
    CreateFromJson(R"({"name": "Eye", "position": [0, 0, -9], "components": [{"type": "Camera"}]})");
    const Ref<SceneObject> flare = CreateFromJson(R"({"name": "Flare", "rotation": [0, 180, 0],
        "components": [{"type": "FakeGarageLight", "scaleCurve": [[0, 0], [1, 1]], "fadeCurve": [[0, 0], [1, 1]]}],
        "children": [{"name": "Glow", "components": [{"type": "SpriteRenderer"}]}]})");
    const auto sizeAfter = [&](int frames) { return Frames(frames), flare->transform->LocalScale().x; };
    EXPECT_NEAR(sizeAfter(2), 1, 1e-4);
    const Ref<SceneObject> wall =
        CreateFromJson(R"({"name": "Wall", "position": [0, 0, -4], "components": [{"type": "BoxCollider"}]})");
    EXPECT_NEAR(sizeAfter(3), 0.7, 1e-4);
    wall->DestroyNow();
    EXPECT_NEAR(sizeAfter(1), 0.8, 1e-4);
    flare->transform->SetEuler({});
    EXPECT_EQ(sizeAfter(1), 0);
}

TEST_F(GaragePieces, ASwingTurnsBackAtItsEnds) {
    const Ref<SmoothRotationController> swing = Make<SmoothRotationController>();
    swing->rotationTime = 1;
    for (const float degrees : {0, 20, 0, -20}) {
        Frames(25);
        EXPECT_NEAR(std::remainder(swing->transform->Euler().z, 360), degrees, 1);
    }
}

TEST_F(GaragePieces, ADisplayShowsOneKartAndTheFirstForAnUnknownOne) {
    const Ref<KartDisplay> display = Make<KartDisplay>();
    display->kartRoot = display->object;
    display->SpawnKart("KART_ROCKET");
    display->SpawnKart("KART_GONE");
    ASSERT_EQ(display->object->ChildCount(), 1);
    EXPECT_EQ(display->InChildren<KartDef>()->kartID, "KART_KART");
    Frames(1);
    EXPECT_FALSE(display->InChildren<FakeGarageLight>()) << "would face another camera than this kart's";
}

TEST_F(GaragePieces, AShelfHoldsItsThingsUnderAHeaderInCapitals) {
    const Ref<SlotContainer> shelf =
        CreateFromJson(R"({"use": "Ui/Screen", "children": [{"use": "Menu/WardrobeShelf"}]})")
            ->InChildren<SlotContainer>();
    const std::vector things{SceneObject::CreateEmpty("A"), SceneObject::CreateEmpty("B")};
    shelf->SetContent("Räder", things);
    EXPECT_TRUE(Display::Shows("RÄDER"));
    EXPECT_EQ(things[0]->Parent(), things[1]->Parent());
    EXPECT_EQ(things[0]->InParents<SlotContainer>(), shelf);
}

} // namespace
