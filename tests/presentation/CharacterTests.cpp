/*
 * Checks how drivers are put together, drawn and animated. A look starts as a CharacterDef that
 * takes pieces, accessories and colours; the builder turns it into a soft instance with separate
 * renderers, which can still be changed, and then bakes that into a hard instance with a merged
 * mesh. The base fixture works on the builder alone, a second one compares rendered pictures, and
 * a third starts a race and raises its events to watch faces, look targets and animation states.
 * Definitions are shared objects, so a weight or name that a test alters is what the builder reads
 * afterwards.
 */
#include "engine/animation/Animator.h"
#include "engine/assets/Assets.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Render.h"
#include "engine/render/SkinnedRenderer.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "net/room/Player.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/characters/CharacterRef.h"
#include "presentation/characters/ExpressionAccessory.h"
#include "presentation/characters/ExpressionController.h"
#include "presentation/characters/KartCharacterController.h"
#include "presentation/karts/KartVisibilityController.h"
#include "race/core/GameManager.h"
#include "support/GameTest.h"
#include "support/TestRace.h"
#include "weapons/core/DamageController.h"

namespace {

using testing::HasSubstr;

class Drivers : public GameTest {
protected:
    using GameTest::GameTest;

    /// The default driver with these pieces and accessories put on, one after the other.
    Ref<CharacterDef> Wearing(std::initializer_list<std::string_view> ids) const {
        const Ref<CharacterDef> look = builder.GetDefaultCharacter();
        // The order of the ids matters, because putting on one item can take off another: a hat
        // after a crest removes the helmet, while the reverse order keeps it.
        for (const std::string_view id : ids) {
            // An id is tried as a piece first and taken for an accessory when no piece has it, so
            // callers can mix both in one list.
            if (const Ref<CharacterPieceDef> piece = builder.GetPiece(id))
                look->ChangePiece(piece);
            else
                look->ChangeAccessory(builder.GetAccessory(id));
        }
        return look;
    }

    Ref<CharacterRef> Soft(std::initializer_list<std::string_view> ids, bool hideShoes = false) const {
        return builder.GetSoftInstance(Wearing(ids), {}, hideShoes)->Get<CharacterRef>();
    }

    CharacterBuilder& builder = *CharacterBuilder::Instance();
};

TEST_F(Drivers, EveryItemCanBeWornAndEverySlotHasSomethingFreeAndSomethingToWin) {
    // Collects the values of alwaysUnlocked seen for each kind of item. A set of size 2 means that
    // the kind holds both true and false, so something is free and something has to be won.
    std::map<std::string, std::set<bool>> ownedByKind;
    const auto checkCard = [&](const CharacterCustomizationDef& item) {
        // Items without a menu icon are not counted as choices, though checkWorn still puts them
        // on and builds them.
        if (!item.menuIcon)
            return;
        EXPECT_FALSE(item.GetLocalizedName().empty()) << item.name;
        // Comparing addresses also proves that names are unique across the kinds: if a hat and a
        // skin shared a name, the lookup could return just one of them.
        EXPECT_EQ(builder.GetCharacterCustomizationDef(item.name).Get(), &item);
        ownedByKind[item.localization].insert(item.alwaysUnlocked);
    };
    const auto checkWorn = [&](const auto& item) {
        checkCard(*item);
        // The item goes on last, so nothing that follows can displace it before IsEquipped is
        // asked.
        const Ref<CharacterDef> look = Wearing({"HelmetNone", item->name});
        EXPECT_TRUE(look->IsEquipped(item)) << item->name;
        // Takes the look through both building steps, then removes the figure at once so that
        // figures do not pile up over the loop.
        builder.GetHardInstance(builder.GetSoftInstance(look))->DestroyNow();
    };
    std::ranges::for_each(builder.GetCharacterPieces(), checkWorn);
    std::ranges::for_each(builder.GetAccessories(), checkWorn);
    std::ranges::for_each(builder.GetCharacterSkins(), [&](auto& skin) { checkCard(*skin); });
    std::ranges::for_each(builder.GetHairColors(), [&](auto& color) { checkCard(*color); });

    // A new kind of item changes this number, and it needs at least one free and one locked item
    // with an icon to pass the check below.
    EXPECT_EQ(ownedByKind.size(), 15u);
    for (const auto& [kind, owned] : ownedByKind)
        EXPECT_EQ(owned.size(), 2u) << kind;
}

TEST_F(Drivers, AHelmetBringsItsCrestAndHidesHairAndHatUntilAHatIsPutOn) {
    // The crest goes on after the hat and wins: its helmet hides hat and hair. The feet are empty
    // for another reason, the hideShoes argument.
    const Ref<CharacterRef> helmeted = Soft({"HatCap", "CrestBunny"}, true);
    EXPECT_EQ(helmeted->accessorySlots[AccessoryType::SPECIAL]->Parent()->name, "Crest");
    EXPECT_FALSE(helmeted->accessorySlots[AccessoryType::HAT] || helmeted->pieceSlots[CharacterPieceType::HAIR] ||
                 helmeted->pieceSlots[CharacterPieceType::FEET]);

    const Ref<CharacterRef> hatted = Soft({"CrestBunny", "HatCap"});
    EXPECT_TRUE(hatted->pieceSlots[CharacterPieceType::HAIR] && hatted->pieceSlots[CharacterPieceType::FEET]);
    EXPECT_FALSE(hatted->accessorySlots[AccessoryType::HELMET] || hatted->accessorySlots[AccessoryType::SPECIAL]);

    const Ref<CharacterDef> neverHatted = Wearing({"CrestBunny"});
    // With the hat entry gone from the definition there is no old hat to replace. Putting one on
    // must take the helmet off in this case too, not just when an entry is swapped.
    std::erase(neverHatted->accessoryDefs, neverHatted->AccessoryIn(AccessoryType::HAT));
    neverHatted->ChangeAccessory(builder.GetAccessory("HatCap"));
    EXPECT_FALSE(neverHatted->AccessoryIn(AccessoryType::HELMET));

    const auto hatSize = [](CharacterRef& on) {
        return on.accessorySlots[AccessoryType::HAT]->transform->LocalScale();
    };
    EXPECT_EQ(hatSize(*hatted), Vec3::one);
    // The same hat keeps its own size on the default hair but grows over the curls, so the scale
    // depends on the hair worn and not on the hat alone.
    EXPECT_GT(hatSize(*Soft({"HatCap", "HairCurls"})).x, 1);
}

TEST_F(Drivers, RandomPicksGoByWeight) {
    std::vector<Ref<CharacterSkinDef>> skins = builder.GetCharacterSkins();
    // The vector is a copy, but its Refs point to the builder's own definitions, so these weights
    // take effect there.
    for (const Ref<CharacterSkinDef>& skin : skins)
        skin->probabilityCount = 0;
    // When the weights add up to 0 there is nothing to draw from, and the pick falls to the last
    // skin.
    EXPECT_EQ(builder.GetRandomSkin(), skins.back());

    // Weights 1 and 3 add up to 4, so the second of the two should come up in 3/4 of 1000 draws,
    // which is 750. The standard deviation is about 14, so a tolerance of 50 leaves ample room for
    // chance. Skins of weight 0 must not turn up at all, hence two names.
    skins[0]->probabilityCount = 1;
    skins[2]->probabilityCount = 3;
    std::map<std::string, int> picks;
    for (int i = 0; i < 1000; ++i)
        ++picks[builder.GetRandomSkin()->name];
    EXPECT_EQ(picks.size(), 2u);
    EXPECT_NEAR(picks[skins[2]->name], 750, 50);
}

TEST_F(Drivers, ARandomOneHasAPieceInEverySlotAndCanBeBuilt) {
    using enum CharacterPieceType;
    for (int draw = 0; draw < 20; ++draw) {
        const Ref<CharacterDef> look = builder.GetFullyRandomCharacter();
        std::vector<CharacterPieceType> slots;
        for (const Ref<CharacterPieceDef>& piece : look->characterPieceDefs)
            slots.push_back(piece->type);
        // ElementsAre checks order and number as well: one piece for each type, in exactly this
        // sequence.
        EXPECT_THAT(slots, testing::ElementsAre(HEAD, HAIR, BODY, LEGS, FEET, HANDS));
        EXPECT_TRUE(look->characterSkinDef);
        builder.GetHardInstance(builder.GetSoftInstance(look))->DestroyNow();
    }

    // Without any weight an accessory slot stays empty, whereas a piece is still returned further
    // down, because a driver cannot do without one.
    for (const Ref<AccessoryDef>& hat : builder.GetAccessories())
        hat->probabilityCount = 0;
    EXPECT_FALSE(builder.GetRandomAccessory(AccessoryType::HEADWEAR));
    for (const Ref<CharacterPieceDef>& piece : builder.GetCharacterPieces())
        piece->probabilityCount = 0;
    EXPECT_TRUE(builder.GetRandomPiece(HAIR));
}

TEST_F(Drivers, EachKindHasAnItemThatEverybodyOwnsAndPicturesOfTheRest) {
    const std::vector<Ref<Sprite>> pictures = builder.GetPropSprites();
    const auto check = [&](const auto& items, bool isPictured) {
        // The default is the first item in the list that is always unlocked. GetDefault is asked
        // with the last item, so it has to search and cannot just hand back its argument's
        // neighbour.
        const auto usual = std::ranges::find_if(items, [](const auto& item) { return item->alwaysUnlocked; });
        EXPECT_EQ(builder.GetDefault(*items.back()), *usual);
        for (const auto& item : items)
            if (item->menuIcon && isPictured)
                EXPECT_EQ(std::ranges::count(pictures, item->menuIcon) > 0, isPictured) << item->name;
    };
    check(builder.GetCharacterPieces(), true);
    check(builder.GetAccessories(), true);
    check(builder.GetCharacterSkins(), true);
    check(builder.GetHairColors(), false);
    // Items may lack an icon, and those must not leave null entries among the pictures.
    EXPECT_EQ(std::ranges::count(pictures, nullptr), 0);
}

TEST_F(Drivers, AMissingTextureCostsAnErrorAndNotTheDriver) {
    // The name has to change before the figure is built, since building is what looks for the
    // texture. The test relies on this suit being what the default driver wears, as Soft gets no
    // ids here.
    builder.GetPiece("SuitFox")->characterPieceData->textureName = "Textures/Drivers/Lost";
    const Ref<CharacterRef> soft = Soft({});
    const Material& suit = *soft->pieceSlots[CharacterPieceType::BODY]->Get<Renderer>()->shared[0];
    // The material gets a substitute texture 4 pixels wide instead of none, so the rest of the
    // figure can be built as usual.
    EXPECT_EQ(suit.Get<Ref<Texture>>("_MainTex")->Width(), 4);
    EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("Can't load texture Textures/Drivers/Lost")));
}

TEST_F(Drivers, ASoftFigureIsChangedInPlace) {
    const Ref<CharacterDef> look = Wearing({"HatCap"});
    const Ref<SceneObject> figure = builder.GetSoftInstance(look);
    // Taken before the changes: the same count afterwards shows that new items replaced the old
    // ones instead of being added beside them.
    const std::size_t itemCount = figure->AllInChildren<Renderer>().size();
    builder.UpdateCharacterPiece(builder.GetPiece("LegsTutu"), *figure, *look);
    builder.UpdateAccessoryPiece(builder.GetAccessory("HatCrown"), *figure, *look);
    builder.UpdateColor(builder.GetCharacterSkin("SkinLime"), *figure, *look);

    CharacterRef& built = *figure->Get<CharacterRef>();
    EXPECT_EQ(figure->AllInChildren<Renderer>().size(), itemCount);
    EXPECT_EQ(built.pieceSlots[CharacterPieceType::LEGS]->name, "Tutu");
    EXPECT_EQ(built.accessorySlots[AccessoryType::HAT]->Get<MeshRenderer>()->mesh->name, "Crown");
    // The colour is read from the head's material, so this shows that UpdateColor reaches
    // materials that are already in use on the figure.
    EXPECT_EQ(built.pieceSlots[CharacterPieceType::HEAD]->Get<Renderer>()->shared[0]->Get<Color>("_SkinColor"),
              builder.GetItemColor("SkinLime"));
}

TEST_F(Drivers, BakedTheyAreOneMeshWithEachBoneOnceAndAFace) {
    const Ref<SceneObject> figure = Soft({"ExtraWings", "MaskShades"})->object;
    // The emote is started at 0.4 before baking, so that the checks on name and time can tell
    // whether the animator's state survives the merge.
    figure->InChildren<Animator>()->Play("emote_dance", 0, 0.4f);
    // Baking changes the figure in place, which is why the result is dropped and the same object
    // is examined from here on.
    builder.GetHardInstance(figure, {.trimBonesFrom = "Head"});
    // One renderer is the merged mesh, and the other two belong to the expression accessories,
    // which stay apart because their texture offsets change with the face.
    EXPECT_EQ(figure->AllInChildren<Renderer>().size(), 3u);
    EXPECT_EQ(figure->AllInChildren<ExpressionAccessory>().size(), 2u);
    EXPECT_EQ(figure->InChildren<Animator>()->Current().name, "emote_dance");
    EXPECT_FLOAT_EQ(figure->InChildren<Animator>()->Current().time, 0.4f);

    // A multiset keeps duplicates, so a bone that was merged in twice would show up as a count of
    // 2. Trimming from Head keeps that bone itself but drops Crest.
    std::multiset<std::string> bones;
    for (const Ref<SceneObject>& bone : figure->Find("CombinedInstance")->Get<SkinnedRenderer>()->bones)
        bones.insert(bone->name);
    EXPECT_EQ(bones.count("Head"), 1u);
    EXPECT_EQ(bones.count("Crest"), 0u);

    // A static figure gets a plain MeshRenderer without bones, so nothing that would move it or
    // its face may remain.
    const Ref<SceneObject> statue = builder.GetHardInstance(Soft({})->object, {.createStatic = true});
    EXPECT_TRUE(statue->Find("CombinedInstance")->Get<MeshRenderer>());
    EXPECT_FALSE(statue->InChildren<Animator>() || statue->Get<ExpressionController>());
}

TEST_F(Drivers, AFaceHoldsForItsTimeAndAfterABlinkIsTheDefaultOne) {
    const Ref<ExpressionController> face = builder.GetHardInstance(Soft({})->object)->Get<ExpressionController>();
    // Faces are cells of one texture. Reading the offset shows which cell is really drawn, apart
    // from what the controller reports as its expression.
    const auto mouthCell = [&] {
        return face->InChildren<MouthExpressionAccessory>()->Get<Renderer>()->shared[0]->Offset("_MainTex");
    };
    const auto untilBlink = [&] {
        return RunUntil([&] { return face->CurrentExpression() == ExpressionType::Blink; });
    };
    // The second expression comes while the first still holds and must replace it at once, before
    // a frame has passed.
    face->SetExpression(ExpressionType::Victory2, true);
    face->SetExpression(ExpressionType::TakingDamage);
    EXPECT_EQ(mouthCell(), (Vec2{0.5f, 0}));

    const double hit = Time::Now();
    ASSERT_TRUE(untilBlink());
    // The hit face holds for about 3 seconds until the next blink; the tolerance covers the
    // variation in when that blink comes.
    EXPECT_NEAR(Time::Now() - hit, 3, 0.35);
    // Seven frames outlast the blink. The mouth then shows the default cell and does not go back
    // to the face from before.
    Frames(7);
    EXPECT_EQ(mouthCell(), (Vec2{0, -0.5f}));

    ASSERT_TRUE(untilBlink());
    // Set in the middle of a blink: the end of that blink must not overwrite the new face with the
    // default one.
    face->SetExpression(ExpressionType::Lose);
    Frames(20);
    EXPECT_EQ(face->CurrentExpression(), ExpressionType::Lose);
}

// Runs the game with a 240 by 240 picture, so that figures can be compared by what is seen instead
// of by how they are built.
class DrawnDrivers : public Drivers {
protected:
    DrawnDrivers() : Drivers(Drawn(240, 240)) {}

    static Picture NextPicture() {
        Frames();
        return Render::LastPicture();
    }

    // Counts pixels whose red, green and blue differences add up to more than 40, which ignores
    // slight shifts in shade. Differences of 10, 15 and 15 make 40 and do not count; 10, 15 and 16
    // do. Both pictures must have the same size, because the loop runs over the first and indexes
    // the second.
    static int DifferentPixels(const Picture& one, const Picture& other) {
        int count = 0;
        for (std::size_t i = 0; i < one.pixels.size(); ++i) {
            const Color32 a = one.pixels[i], b = other.pixels[i];
            count += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) > 40;
        }
        return count;
    }
};

TEST_F(DrawnDrivers, LookTheSameBakedAndLeaveNothingBehind) {
    CreateFromJson(
        R"({"position": [0, 0.9, 3], "rotation": [0, 180, 0], "components": [{"type": "Camera", "fieldOfView": 40}]})");
    // Stops the animation, so that the soft and the baked picture show the same moment of the
    // emote.
    Time::scale = 0;
    const Picture empty = NextPicture();
    const Ref<CharacterDef> look = Wearing({"HatWizard", "HairPigtails", "BeardFull", "TopArmour", "HandsBare"});
    look->characterSkinDef = builder.GetCharacterSkin("SkinLime");
    look->characterHairColor = builder.GetCharacterHairColor("HairPink");
    const int objects = Scenes::LiveObjectCount();

    const Ref<SceneObject> figure = builder.GetSoftInstance(look);
    // Moved, turned and scaled down on purpose: a bake that ignored the pose of the figure's root
    // would shift the picture.
    figure->transform->SetLocalPose({0.1f, 0, 0}, Quat::FromEuler({0, 20, 0}), Vec3::one * 0.9f);
    figure->InChildren<Animator>()->Play("emote_dance", 0, 0.3f);
    const Picture soft = NextPicture();
    builder.GetHardInstance(figure);
    // The source textures go before the second picture is taken, so the baked figure has to get by
    // with its own atlas.
    builder.UnloadCharacterTextures();
    // The tolerance is a hundredth of the pixels that the driver covers: if 9000 differ from the
    // empty scene, fewer than 90 may differ between soft and baked.
    EXPECT_LT(DifferentPixels(soft, NextPicture()), DifferentPixels(soft, empty) / 100);

    const Ref<Texture> atlas =
        figure->Find("CombinedInstance")->Get<Renderer>()->shared[0]->Get<Ref<Texture>>("_MainTex");
    figure->DestroyNow();
    Frames();
    EXPECT_EQ(Scenes::LiveObjectCount(), objects);
    // The one handle left is the local Ref above. A second would mean that something still holds
    // on to the baked texture.
    EXPECT_EQ(atlas->GetAnchor().Handles(), 1);
}

// The constructor brings a race under way, and the helpers start from a kart's LapCheck. They look
// the parts up anew on each call, so they also hold after a driver has been replaced.
class RacingDrivers : public Drivers {
protected:
    RacingDrivers() {
        TestRace::Load();
        TestRace::Start();
    }

    static KartCharacterController& DriverOf(const Ref<LapCheck>& kart) {
        return *kart->InParents<KartCharacterController>();
    }
    static ExpressionType FaceOf(const Ref<LapCheck>& kart) {
        return DriverOf(kart).InChildren<ExpressionController>()->CurrentExpression();
    }
    static std::string_view StateOf(const Ref<LapCheck>& kart) {
        return DriverOf(kart).characterRoot->InChildren<Animator>()->Current().name;
    }
};

TEST_F(RacingDrivers, CheerAHitAndWinceAtOne) {
    const Ref<LapCheck> own = TestRace::OwnKart(), rival = TestRace::Karts()[1];
    // The attacker comes first and the victim second. Damage of type NONE must not make the victim
    // wince.
    DamageController::OnTakeDamage.Raise(own->GetPlayer()->ID, rival->GetPlayer()->ID, "NONE");
    EXPECT_NE(FaceOf(rival), ExpressionType::TakingDamage);

    DamageController::OnTakeDamage.Raise(own->GetPlayer()->ID, rival->GetPlayer()->ID, "ROCKET");
    Frames(2);
    EXPECT_EQ(FaceOf(own), ExpressionType::MakingDamage);
    EXPECT_EQ(StateOf(own), "character_fistbump");
    EXPECT_EQ(FaceOf(rival), ExpressionType::TakingDamage);
    EXPECT_NE(FaceOf(TestRace::Karts()[2]), ExpressionType::TakingDamage);
}

TEST_F(RacingDrivers, LookAtWhomTheyPassButNotAgainForAWhile) {
    const Ref<LapCheck> own = TestRace::OwnKart();
    // A reference to the field and not a copy, so the later checks see each change of the target.
    const Ref<Transform>& target = DriverOf(own).LookTarget;
    // Left alone, the player's kart soon is last, and stays so.
    Frames(700);
    ASSERT_FALSE(target);
    // The arguments are the new place and the direction in which to look. Place 1 is index 0, and
    // 1 further on is index 1, the kart just passed; place 2 with -1 gives index 0, the kart
    // ahead.
    own->OnPositionChanged.Raise(1, 1);
    EXPECT_EQ(target, GameManager::sortedKarts[1]->transform);
    EXPECT_EQ(FaceOf(own), ExpressionType::Bypass);

    // By now the first look has ended, but the pause between looks has not, so this change of
    // place sets no target. After 250 more frames it does.
    Frames(160);
    own->OnPositionChanged.Raise(2, -1);
    EXPECT_FALSE(target);
    Frames(250);
    own->OnPositionChanged.Raise(2, -1);
    EXPECT_EQ(target, GameManager::sortedKarts[0]->transform);
}

TEST_F(RacingDrivers, GoOnWhereTheyWereOnceTheyAreSeenAgain) {
    const Ref<LapCheck> rival = TestRace::Karts()[1];
    KartCharacterController& driver = DriverOf(rival);
    bool& isSeen = driver.InChildren<KartVisibilityController>()->isVisible;
    const auto moment = [&] { return driver.characterRoot->InChildren<Animator>()->Current().time; };
    isSeen = true;
    driver.PlayCustomAnimation("RaceWin");
    Frames(10);

    isSeen = false;
    // Lets the pause take hold before the time is noted; otherwise the value could still move and
    // the exact comparison below would fail.
    Frames(2);
    const float held = moment();
    EXPECT_GT(held, 0);
    Frames(10);
    EXPECT_EQ(moment(), held);
    isSeen = true;
    Frames(10);
    // The clip had run for only about 10 frames before it was held, so one that restarted would
    // not be past that point after 10 more.
    EXPECT_GT(moment(), held);
    EXPECT_EQ(StateOf(rival), "RaceWin");
}

TEST_F(RacingDrivers, AnotherTakesOverTheRigInTheMiddleOfItsAnimation) {
    const Ref<LapCheck> own = TestRace::OwnKart();
    KartCharacterController& driver = DriverOf(own);
    const Ref<Animator> rig = driver.characterRoot->InChildren<Animator>();
    // Counted before the swap: an equal number afterwards shows that the old driver's objects are
    // gone and none were left over.
    const std::size_t objects = driver.characterRoot->AllInChildren<Transform>().size();
    driver.PlayCustomAnimation("RaceWin");
    Frames(10);

    driver.SpawnCharacter(Wearing({"HatCrown"}), false, true, -1);
    Frames(2);
    EXPECT_EQ(driver.characterRoot->InChildren<Animator>(), rig);
    EXPECT_EQ(StateOf(own), "RaceWin");
    EXPECT_EQ(driver.characterRoot->AllInChildren<Transform>().size(), objects);
    EXPECT_EQ(rig->object->Find("CombinedInstance")->Get<SkinnedRenderer>()->influences, 1);
}

} // namespace
