#include "backend/data/Shared.h"
#include "economy/chests/ChestManager.h"
#include "economy/claims/ChestClaim.h"
#include "economy/currencies/CurrencyAnimationController.h"
#include "economy/opening/ChestItemHelper.h"
#include "economy/opening/ChestOpenMenuController.h"
#include "engine/animation/Animator.h"
#include "engine/device/Screen.h"
#include "engine/documents/Settings.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "support/Display.h"
#include "support/Finger.h"
#include "support/Goods.h"
#include "support/MenuTest.h"
#include "ui/menu/MenuStateController.h"
#include "ui/tutorial/MenuTutorialController.h"

namespace {

using enum RewardType;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::UnorderedElementsAreArray;

constexpr const char* chestWithModel = "raceChestSmall";
constexpr const char* chestWithoutModel = "roadChest150";
constexpr const char* chestScreen = ChestOpenMenuController::menuState;
constexpr const char* homeScreen = MenuStateController::defaultMenuState;

BackendReward Reward(RewardType type, std::string typeInfo, int amount = 1) {
    return {type, std::move(typeInfo), "test", amount};
}

class ChestOpening : public MenuTest {
protected:
    void SetUp() override {
        EnterMenu([](Account& player) {
            player.Balance(Currency::coins) = 100;
            player.Balance(Currency::gems) = 50;
            player.Balance("extraChestToken") = 0;
            player.Parts = {{"PART_ENGINE", 9, 7},
                            {"PART_HOME_STRETCH", 1, 3},
                            {"PART_HACKING_LEGENDARY", 1, 0},
                            {"PART_AIR_BOOST", 2, 9999}};
            player.Kart("KART_FORMULA").BlueprintCount = 17;
        });
    }

    static void Reply(std::vector<BackendReward> rewards, int gemPrice = 0) {
        User::Me()->Rewards = std::move(rewards);
        ChestOpenMenuController::OnOpenChest(gemPrice);
    }

    static void Claim(const std::string& chest, std::vector<BackendReward> rewards) {
        CurrencyAnimationController::Instance()->CacheCurrencyCount();
        ChestOpenMenuController::PrepareChest(chest);
        Reply(std::move(rewards));
    }

    static bool Await(std::string_view name) {
        return RunUntil([name] { return bool(Shown(name)); }, 20);
    }

    static ChestItemHelper& DealtCard() { return *Shown("Dealt")->InChildren<ChestItemHelper>(); }

    static std::vector<std::string> WordsOn(const ChestItemHelper& card) {
        std::vector<std::string> words;
        for (const Ref<Text>& label : card.AllInChildren<Text>())
            words.push_back(label->GetText());
        return words;
    }

    /// Taps as fast as a finger can, until the summary shows.
    static void TapThroughCards() {
        ASSERT_TRUE(RunUntil([] {
            Finger().Press(Screen::Size() / 2).Lift();
            return bool(Shown("Claim"));
        }));
    }

    static std::vector<Ref<ChestItemHelper>> Row() { return Shown("Summary")->AllInChildren<ChestItemHelper>(); }
    static std::string CurrentScreen() { return MenuStateController::Instance()->CurrentMenuState(); }
};

TEST_F(ChestOpening, EveryKindOfRewardHasItsCard) {
    struct Case {
        BackendReward reward;
        std::string picture, background;
        std::vector<std::string> words;
    };
    // In the order of dealing: the legendary part comes last of all.
    const std::vector<Case> cases = {
        {Reward(CAR, "KART_DIRT"), "Dirt", "CardPlain", {"New kart", "Hopper"}},
        {Reward(EMOTE, "Champion"), "Champion", "CardPlain", {"Emote"}},
        {Reward(CURRENCY, "coins", 1250), "Coins", "CardPlain", {"1 250", "Coins", "+1 250"}},
        {Reward(CURRENCY, "diamonds", 4), "Gems", "CardPlain", {"4", "Gems", "+4"}},
        {Reward(PART, "PART_ENGINE", 6),
         "PART_ENGINE",
         "CardCommon",
         {"x6", "9/8", "Common", "Engine", "Raises top speed.", "Ready to upgrade!"}},
        {Reward(PART, "PART_TURBO"), "PART_TURBO", "CardPlain", {"???", "Kart part", "???"}},
        {Reward(PART, "PART_AIR_BOOST", 2),
         "PART_AIR_BOOST",
         "CardRare",
         {"x2", "Max", "Rare", "Propeller", "Boosts while you fly."}},
        {Reward(PART, "PART_HOME_STRETCH"),
         "PART_HOME_STRETCH",
         "CardEpic",
         {"x1", "1/4", "Epic", "Second Wind", "Boosts just before the finish."}},
        {Reward(SKIN, "HatCowboy"), "HatCowboy", "CardRare", {"Rare", "Cowboy Hat", "For your driver"}},
        {Reward(CAR_SKIN, "KART_KART_SKIN_3"), "PaintCandy", "CardEpic", {"Epic", "Candy", "Paint job", "Pepper"}},
        {Reward(BLUEPRINT, "KART_FORMULA", 5),
         "Blueprint",
         "CardPlain",
         {"x5", "17/40", "Blueprint", "Needle", "Needle"}},
        {Reward(PART, "PART_HACKING_LEGENDARY"),
         "PART_HACKING_LEGENDARY",
         "CardLegendary",
         {"x1", "1/1", "New!", "Legendary", "Skeleton Key", "Hitting a rival gives charge and a boost.",
          "Ready to upgrade!"}}};
    std::vector<BackendReward> granted;
    for (const int index : {11, 10, 7, 3, 0, 9, 8, 6, 4, 2, 5, 1})
        granted.push_back(cases[index].reward);
    Claim(chestWithoutModel, granted);
    ASSERT_TRUE(Await("Dealt"));
    Settle();

    for (std::size_t i = 0; i < cases.size(); ++i) {
        SCOPED_TRACE(cases[i].reward.TypeInfo);
        // The bar has filled by then.
        Frames(70);
        EXPECT_THAT(WordsOn(DealtCard()), UnorderedElementsAreArray(cases[i].words));
        EXPECT_EQ(Shown("Dealt/Picture")->Get<Image>()->GetSprite()->name, cases[i].picture);
        EXPECT_EQ(Shown("Dealt/Front")->Get<Image>()->GetSprite()->name, cases[i].background);
        EXPECT_EQ(TextOf("Stack/Count"), std::to_string(cases.size() - i - 1));
        Display::Press(Key::Space);
    }
    ASSERT_EQ(Row().size(), cases.size());
    Frames(150);
    EXPECT_LT(Finger::On(Row().back()->object).x, Screen::Size().x) << "the row has slid to its end";
    Finger().Press(Screen::Size() / 2).MoveBy({20, 0}).MoveBy({3000, 0}).Lift();
    EXPECT_TRUE(RunUntil([] { return Finger::On(Row().front()->object).x > 0; }));
}

TEST_F(ChestOpening, WhatThisVersionDoesNotKnowLeavesTheRestOfTheChest) {
    Claim(chestWithoutModel, {Reward(SKIN, "HatOfTomorrow"), Reward(CAR_SKIN, "PAINT_OF_TOMORROW"),
                              Reward(PART, "PART_OF_TOMORROW"), Reward(CURRENCY, "coins", 5)});
    TapThroughCards();
    ASSERT_EQ(Row().size(), 3u);
    EXPECT_THAT(WordsOn(*Row()[0]), ElementsAre("5", "Coins"));
    EXPECT_THAT(WordsOn(*Row()[1]), ElementsAre("Update the game to see this"));
    EXPECT_THAT(WordsOn(*Row()[2]), ElementsAre("Update the game to see this"));
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("part not found: PART_OF_TOMORROW")));
}

TEST_F(ChestOpening, EveryChestOfTheGameDataHasALookWhoseModelDropsAndOpens) {
    const ChestManager& chests = *ChestManager::Instance();
    for (const SharedChestType& chest : Shared::sharedData().ChestTypes) {
        const Ref<ChestVisualDef> look = chests.GetChestVisuals(chest.Name);
        EXPECT_TRUE(look->icon && look->ID == chest.ChestVisuals) << chest.Name;
        if (!look->displayChest)
            continue;
        const Ref<SceneObject> model = chests.GetChestTemplate(chest.Name);
        EXPECT_EQ(model->name, look->templateName);
        EXPECT_TRUE(model->Get<Animator>()->HasState("chest_drop") && model->Get<Animator>()->HasState("chest_open"));
    }
}

TEST_F(ChestOpening, TheFirstCardWaitsForTheChestAndATapFinishesIt) {
    const double begin = Time::Now();
    Claim(chestWithModel, {Reward(CURRENCY, "coins"), Reward(PART, "PART_ENGINE", 6)});
    ASSERT_TRUE(Await("Dealt"));
    EXPECT_NEAR(Time::Now() - begin, 1.85, 0.1);
    EXPECT_EQ(Scenes::Find("Tier1Chest")->Get<Animator>()->Current().name, "chest_open");

    Display::Press(Key::Space);
    EXPECT_EQ(DealtCard().Look()->itemID, "COINS");
    EXPECT_EQ(DealtCard().transform->LocalScale(), Vec3::one);
    EXPECT_FALSE(Shown("Dealt/Back"));

    Display::Press(Key::Space);
    ASSERT_TRUE(Await("Dealt/Front"));
    EXPECT_EQ(TextOf("Dealt/Progress"), "3/8") << "the bar begins where it stood before this chest";
    Display::Press(Key::Space);
    EXPECT_EQ(TextOf("Dealt/Progress"), "9/8");
}

TEST_F(ChestOpening, AReplyThatComesBeforeTheScreenIsKept) {
    MenuStateController::OpenMenu("SINGLE_RACE");
    Claim(chestWithModel, {Reward(CURRENCY, "coins")});
    ASSERT_NE(CurrentScreen(), chestScreen);
    TapThroughCards();
    EXPECT_EQ(Row().size(), 1u);

    // The next chest is claimed while this screen still fades.
    Finger().Tap(Shown("Claim"));
    Claim(chestWithoutModel, {Reward(CURRENCY, "coins"), Reward(CURRENCY, "diamonds")});
    ASSERT_TRUE(Await("Dealt"));
    TapThroughCards();
    EXPECT_EQ(Row().size(), 2u);
    EXPECT_EQ(Tap(Shown("Claim")), "SINGLE_RACE");
}

TEST_F(ChestOpening, ALateReplyIsShownOrThePlayerLeavesWithoutIt) {
    ChestOpenMenuController::PrepareChest(chestWithModel);
    ASSERT_TRUE(Await("GiveUp"));
    Reply({Reward(CURRENCY, "coins")});
    TapThroughCards();
    EXPECT_EQ(Tap(Shown("Claim")), homeScreen);

    CurrencyAnimationController::Instance()->CacheCurrencyCount();
    ChestOpenMenuController::PrepareChest(chestWithModel);
    ASSERT_TRUE(Await("GiveUp"));
    EXPECT_EQ(Tap(Shown("GiveUp")), homeScreen);
    ChangePlayer([](Account& player) { player.Balance(Currency::coins) = 130; });
    Refresh();
    Reply({Reward(CURRENCY, "coins", 30)});
    EXPECT_EQ(Settle(), homeScreen);
    EXPECT_EQ(TextOf("Currencies/Coins"), "130");

    ChestOpenMenuController::PreparePurchasableChest("shopChestHuge");
    ASSERT_TRUE(Await("Spinner"));
    EXPECT_TRUE(Scenes::Find("Tier5Chest"));
    EXPECT_FALSE(Shown("Dealt")) << "those were the rewards of another chest";
}

TEST_F(ChestOpening, ARefusedAnEmptyAndACardlessChestAllLeadBack) {
    const auto openNoSuchChest = [](HttpCallback reply) { Backend::Instance()->OpenChest(77, reply); };
    ChestClaim{.owner = MenuStateController::Instance(), .chestName = chestWithModel, .send = openNoSuchChest}.Start();
    ASSERT_TRUE(Await("TextPopup"));
    Settle();
    EXPECT_EQ(Tap(Shown("TextPopup/Ok")), homeScreen);

    Claim(chestWithModel, {});
    EXPECT_EQ(Settle(), chestScreen);
    EXPECT_EQ(Tap(Shown("TextPopup/Ok")), homeScreen);
    EXPECT_EQ(OpenPopupName(), "");
    EXPECT_THAT(TakeErrors(), Contains(HasSubstr("The chest could not be opened.")).Times(2));

    Claim(chestWithModel, {Reward(PART, "PART_ENGINE", 0)});
    ASSERT_TRUE(Await("Claim"));
    EXPECT_EQ(Tap(Shown("Claim")), homeScreen);
}

TEST_F(ChestOpening, HammeringOnARealChestEndsAtHomeWithTheCountersRight) {
    int chestId = 0, closings = 0;
    ChangePlayer([&](Account& player) { chestId = GiveChest(player, "raceChestMagic", ChestState::OPENING); });
    ChestOpenMenuController::onViewClose.Add(this, [&](bool) { ++closings; });
    ChestClaim{.owner = MenuStateController::Instance(),
               .chestName = "raceChestMagic",
               .send = [&](HttpCallback reply) { Backend::Instance()->OpenChest(chestId, reply); }}
        .Start();
    ASSERT_TRUE(RunUntil([&] {
        Finger().Press(Screen::Size() / 2).Lift();
        Display::Press(Key::Escape);
        EXPECT_EQ(TextOf("Currencies/Coins"), "100");
        Display::Press(Key::Enter);
        return closings > 0;
    }));
    Display::Press(Key::Enter);
    EXPECT_EQ(Settle(), homeScreen);
    EXPECT_EQ(closings, 1);
    const CurrencyHelper& counter = *CurrencyAnimationController::Instance()->CoinCurrencyHelper();
    EXPECT_TRUE(RunUntil([&] { return !counter.IsAnimating(); }));
    EXPECT_GT(counter.Balance(), 100);
}

TEST_F(ChestOpening, CountersGoOnWhenSomethingElseClosesTheScreen) {
    CurrencyAnimationController::Instance()->CacheCurrencyCount();
    ChestOpenMenuController::PrepareChest(chestWithModel);
    ChangePlayer([](Account& player) {
        player.Balance(Currency::coins) = 130;
        player.Balance(Currency::gems) = 42;
    });
    Refresh();
    Reply({Reward(CURRENCY, "coins", 30)}, 8);
    Settle();
    EXPECT_EQ(TextOf("Currencies/Gems"), "42");
    EXPECT_EQ(TextOf("Currencies/Coins"), "100");
    Open(homeScreen);
    EXPECT_TRUE(RunUntil([] { return TextOf("Currencies/Coins") == "130"; }));
}

TEST_F(ChestOpening, APartThatCanBeUpgradedPointsToTheGarageOnce) {
    constexpr const char* hintKey = "chest_open_garage_tutorial";
    Settings::Remove(hintKey);
    User::Me()->SkillRating = Shared::sharedData().Rank.ChestOpenToGarageTutorial;
    Claim(chestWithoutModel, {Reward(PART, "PART_HOME_STRETCH")});
    TapThroughCards();
    EXPECT_FALSE(Settings::Has(hintKey));

    Claim(chestWithoutModel, {Reward(PART, "PART_ENGINE")});
    TapThroughCards();
    EXPECT_EQ(Settings::Int(hintKey), 1);
    ASSERT_TRUE(RunUntil([] { return MenuTutorialController::IsRunning("GARAGE_FROM_CHEST"); }));
    EXPECT_TRUE(RunUntil([] { return Tap(Shown("ToGarage")) == "GARAGE"; }));
    EXPECT_TRUE(Shown("PART_ENGINE")) << "the garage opens where the upgrade is";
}

} // namespace
