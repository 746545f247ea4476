#include "backend/data/Shared.h"
#include "backend/player/PlayerDataHelper.h"
#include "economy/claims/EconomyCall.h"
#include "economy/currencies/CurrencyManager.h"
#include "economy/purchase/PartDisplayController.h"
#include "economy/purchase/PurchasePopupHelper.h"
#include "engine/assets/Assets.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/text/Text.h"
#include "kart/data/KartDef.h"
#include "presentation/characters/CharacterBuilder.h"
#include "support/Display.h"
#include "support/GameTest.h"
#include "support/MenuTest.h"
#include "ui/popups/PopupManager.h"

namespace {

using testing::ElementsAre;

class PurchasePopup : public MenuTest {
protected:
    static PurchasePopupHelper& OpenPopup() {
        return *PopupManager::Instance()->OpenPopup(PurchasePopupHelper::popupName)->Get<PurchasePopupHelper>();
    }

    static float FillOf(std::string_view path) { return Shown(path)->Find("Fill")->Get<Image>()->Fill(); }

    static void TryOn(const std::string& item) {
        Open("CHARACTER_MENU");
        Tap(Shown("HatsTab"));
        Shown(item)->Get<Button>()->clicked.Raise();
        Settle();
    }

    static bool Wears(const User& player, const std::string& item) {
        return PlayerDataHelper::LoadCharacter(player.UserData.Find("CHARACTER"))
            ->IsEquipped(CharacterBuilder::Instance()->GetAccessory(item));
    }
};

TEST_F(PurchasePopup, ShowsEachKindOfOfferWithItsProgress) {
    EnterMenu([](Account& player) { player.Parts = {{"PART_ENGINE", 12, 7}, {"PART_TURBO", 0, 9999}}; });
    PurchasePopupHelper& popup = OpenPopup();
    for (const auto& [part, count, fill, canUpgrade] : {std::tuple{"PART_ENGINE", "12/8", 1.0f, true},
                                                        {"PART_GEARBOX", "0/0", 0, false},
                                                        {"PART_TURBO", "Max", 1, false}}) {
        popup.SetData({.rewards = {{5, 5, "PART", part}}});
        EXPECT_EQ(TextOf("PartCounter/Copies"), count);
        EXPECT_EQ(FillOf("PartCounter/Copies"), fill);
        EXPECT_EQ(bool(Shown("PartCounter/UpgradeArrow")), canUpgrade) << part;
    }

    for (const auto& [owned, needed, fill] : {std::tuple{3, 10, 0.3f}, {0, 0, 1}}) {
        popup.SetBlueprintAmount(owned, needed);
        popup.SetData({.itemID = "KART_QUAD", .rewards = {{1, 1, "BLUEPRINT"}}});
        EXPECT_FLOAT_EQ(FillOf("PurchasePopup/Blueprints"), fill);
        ASSERT_EQ(Shown("KartStand")->ChildCount(), 1);
        EXPECT_EQ(Shown("KartStand")->InChildren<KartDef>()->kartID, "KART_QUAD");
    }

    popup.SetData({.priceAmount = "1200", .rewards = {{5, 5, "PART", "PART_ENGINE"}, {9, 9, "CURRENCY", "coins"}}});
    EXPECT_FALSE(Shown("PartCounter") || Shown("PurchasePopup/Preview"));
    EXPECT_EQ(TextOf("PurchasePopup/Buy"), "1 200");
}

TEST_F(PurchasePopup, SellsTheItemThatIsTriedOnOnceTheGemsAreThere) {
    EnterMenu([](Account& player) { player.Balance(Currency::gems) = 79; });
    TryOn("HatCowboy");
    Tap(Shown("PurchaseTile"));
    EXPECT_EQ(TextOf("PurchasePopup/Buy"), "80");
    EXPECT_EQ(Shown("DriverStand")->ChildCount(), 1);
    Tap(Shown("PurchasePopup/Buy"));
    EXPECT_EQ(OpenPopupName(), "MissingCurrencyPopup");
    EXPECT_FALSE(Wears(*User::Me(), "HatCowboy"));

    ChangePlayer([](Account& player) { player.Balance(Currency::gems) = 100; });
    Refresh();
    Display::Press(Key::Escape);
    Settle();
    ASSERT_EQ(OpenPopupName(), PurchasePopupHelper::popupName);
    Tap(Shown("PurchasePopup/Buy"));
    ASSERT_TRUE(RunUntil([] { return !Shown("PurchaseTile") && !Backend::Instance()->IsSaving(); }));
    EXPECT_EQ(StoredPlayer().GetBalance(Currency::gems), 20);
    EXPECT_TRUE(Wears(StoredPlayer(), "HatCowboy"));
}

TEST_F(PurchasePopup, TheServerSellsNothingThatIsOwnedUnknownOrTooDear) {
    EnterMenu([](Account& player) {
        player.Balance(Currency::gems) = 100;
        player.CharacterPieces = {"HatCowboy"};
    });
    for (const char* item : {"HatCowboy", "HatOfTomorrow", "HatCrown"}) {
        std::optional<bool> isSold;
        EconomyCall::Send([item](HttpCallback reply) { Backend::Instance()->PurchaseSkin(item, reply); },
                          [&](bool succeeded) { isSold = succeeded; });
        ASSERT_TRUE(RunUntil([&] { return isSold.has_value(); }));
        EXPECT_FALSE(*isSold) << item;
    }
    EXPECT_EQ(StoredPlayer().GetBalance(Currency::gems), 100);
    TakeErrors();
}

using RewardLooks = GameTest;

TEST_F(RewardLooks, APreviewTakesOffWhatWouldHideTheItem) {
    const CharacterBuilder& builder = *CharacterBuilder::Instance();
    for (const auto& [worn, shown, staysOn] : {std::tuple{"CrestBull", "HairPink", false},
                                               {"CrestBull", "HairCurls", false},
                                               {"MaskHero", "BeardFull", false},
                                               {"HeadwearBow", "EyesCat", false},
                                               {"MaskHero", "FeetBoots", true}}) {
        const Ref<CharacterDef> driver = builder.GetDefaultCharacter();
        driver->ChangeAccessory(builder.GetAccessory(worn));
        PurchasePopupHelper::DressToShow(*driver, builder.GetCharacterCustomizationDef(shown));
        EXPECT_TRUE(driver->IsEquipped(builder.GetCharacterCustomizationDef(shown))) << shown;
        EXPECT_EQ(driver->IsEquipped(builder.GetAccessory(worn)), staysOn) << worn << " with " << shown;
    }
}

TEST_F(RewardLooks, AChestListsThePartsThatItSurelyHolds) {
    const SharedChestDrop maybe{.max = 3, .min = 0, .partName = "PART_TURBO"};
    const SharedChestType chest{.Drops = {{{.max = 2, .min = 2, .partName = "PART_ENGINE"}, maybe},
                                          {{.max = 9, .min = 9, .typeInfo = "coins"}},
                                          {{.max = 1, .min = 1, .partName = "PART_OF_TOMORROW"}},
                                          {{.max = 3, .min = 1, .partName = "PART_ENGINE"}}}};
    EXPECT_TRUE(PartDisplayController::ShouldVisualizeChest(chest));
    EXPECT_FALSE(PartDisplayController::ShouldVisualizeChest({.Drops = {{maybe}}}));

    const Ref<SceneObject> list = SceneObject::Create(Assets::Load<SceneObject>("Chests/PartList"));
    for (int i = 0; i < 2; ++i)
        list->Get<PartDisplayController>()->Initialize(chest);
    std::vector<std::string> counts;
    for (const Ref<Text>& label : list->AllInChildren<Text>())
        counts.push_back(label->GetText());
    EXPECT_THAT(counts, ElementsAre("2", "1-3"));
}

} // namespace
