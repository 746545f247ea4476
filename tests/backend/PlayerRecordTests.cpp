/*
 * Pins down how a player's record is read, written and queried, from the JSON of user data, kart
 * and driver to upgrade prices, part levels and the answers that screens need. The tests change
 * shared state, namely User::Me(), Shared::sharedData() and Settings, and then call the code that
 * reads it, so each value must be set before the call it is meant for. PlayerRecord and GameData
 * are both GameTest and only split the tests into two suites. Much of the expected JSON is
 * compared as text, so the order of its keys counts too.
 */
#include "backend/data/Shared.h"
#include "backend/data/SharedNewsPopupHelper.h"
#include "backend/player/PlayerDataHelper.h"
#include "backend/player/User.h"
#include "core/JsonExtensions.h"
#include "engine/documents/Settings.h"
#include "engine/time/Time.h"
#include "kart/data/PartDef.h"
#include "presentation/characters/CharacterBuilder.h"
#include "support/GameTest.h"
#include "ui/popups/PopupManager.h"

#include <set>

namespace {

using testing::ElementsAre;
using PlayerRecord = GameTest;
using GameData = GameTest;

} // namespace

// User data may arrive as an object or as text that itself holds JSON, under a key in either case.
// Null and a missing key both give an empty object. Writing turns each form into text.
TEST_F(PlayerRecord, ReadsUserDataInEveryFormAndWritesItAsText) {
    for (const auto& [given, expected] : {std::pair{R"({"UserData":{"a":1}})", R"({"a":1})"},
                                          {R"({"userdata":"{\"a\":1}"})", R"({"a":1})"},
                                          {R"({"UserData":null})", "{}"},
                                          {R"({"Unknown":1})", "{}"}}) {
        const User user = JsonExtensions::ParseJson<User>(given).value();
        EXPECT_EQ(user.UserData.Text(), expected);
        EXPECT_EQ(Write(user)["UserData"].AsText(), expected);
    }
    EXPECT_EQ(User{.Id = 7}.GetPublicObject().Text(),
              R"({"Id":7,"Username":"","Country":"","Region":"","Version":"","SkillRating":0,"UserData":{},)"
              R"("ZestPassActive":false})");
}

TEST_F(PlayerRecord, OnlyARealChangeOfThePlayersOwnDataIsAnnounced) {
    int changes = 0;
    User::OnUserChanged.Add(this, [&] { ++changes; });
    User::Me()->ChangeUserData("Note", 1);
    EXPECT_TRUE(std::exchange(User::Me()->HasUserDataChanged, false));
    User::Me()->ChangeUserData("Note", 1);
    User copy = *User::Me();
    // The copy has the same contents but is not the object that Me() holds, so its change raises
    // no event and no flag; the one event comes from the first call.
    copy.ChangeUserData("Note", 2);
    EXPECT_EQ(changes, 1);
    EXPECT_FALSE(User::Me()->HasUserDataChanged || copy.HasUserDataChanged);
}

TEST_F(PlayerRecord, TheKartObjectHasTheFormThatPeersRead) {
    const std::vector<BackendPart> parts = {{"PART_ENGINE", 2, 3}};
    EXPECT_EQ(PlayerDataHelper::GetKartJson("K", "S", std::vector{1.0f, 1.0f, 1.0f}, parts, "T", "", -1).Text(),
              R"({"KART":"K","SKIN":"S","UPGRADESCALARS":[0.0,0.0,0.0,0.0],)"
              R"("PARTS":[{"Name":"PART_ENGINE","Count":2,"UsedCount":3}],"TRAIL":"T","DECALS":""})");

    User bot;
    bot.UserData = Json::ParseOrThrow(R"({"KART":{"LEVEL":4}})");
    // Setting the kart merges into the user data: LEVEL, which this call does not pass, must
    // survive under KART.
    bot.SetUserData({}, "K", "S", "T", "", {}, {});
    EXPECT_EQ(bot.UserData["KART"].Get<int>("LEVEL"), 4);
    EXPECT_EQ(PlayerDataHelper::LoadKartID(nullptr), "KART_KART");
    EXPECT_TRUE(PlayerDataHelper::LoadCharacter(nullptr));
}

TEST_F(PlayerRecord, ADriverIsStoredSlotBySlotAndWhatIsUnknownFallsBack) {
    const auto storedAgain = [](const std::string& text) {
        const Json stored = Json::ParseOrThrow(text);
        return PlayerDataHelper::GetCharacterJson(PlayerDataHelper::LoadCharacter(&stored));
    };
    // From before drivers had more than a suit and a helmet.
    const std::string old = R"({"BODY":"SuitBear","HELMET":"CrestFrog","SKIN":"SkinTan","HAIRCOLOR":"HairBrown"})";
    const Json completed = storedAgain(old);
    EXPECT_EQ(completed.Text(),
              R"({"CHAR":"Basics","HEAD":"HeadSnout","HAIR":"HairShort","BODY":"SuitBear","LEGS":"LegsRacer",)"
              R"("FEET":"FeetBoots","HANDS":"HandsGloves","EXTRA":"ExtraNone","HELMET":"CrestFrog","EYES":"EyesBold",)"
              R"("MOUTH":"MouthCheerful","SKIN":"SkinTan","HAIRCOLOR":"HairBrown"})");
    // Four slots were given and nine filled in. A second pass must change nothing, or the driver
    // would alter with each load and save.
    EXPECT_EQ(storedAgain(completed.Text()), completed);

    // Each entry is wrong in its own way: an unknown item (BODY), a name that does not fit the
    // slot (HEAD, EYES), an empty name (SKIN), an unknown slot (HAT), a value that is not text
    // (HELMET, HAIRCOLOR). FEET is missing, and only LEGS is valid. The bad helmet leaves its slot
    // empty instead of giving the default.
    const Json odd = storedAgain(R"({"BODY":"SuitOfNextYear","LEGS":"LegsTutu","HAT":"Fez","HELMET":7,"SKIN":"",
                                     "HEAD":"FeetWinged","EYES":"HatCap","HAIRCOLOR":[]})");
    for (const auto& [slot, item] : {std::pair{"BODY", "SuitFox"},
                                     {"LEGS", "LegsTutu"},
                                     {"HEAD", "HeadSnout"},
                                     {"FEET", "FeetBoots"},
                                     {"EYES", "EyesBold"},
                                     {"SKIN", "SkinTan"}})
        EXPECT_EQ(odd[slot], Json(item)) << slot;
    EXPECT_FALSE(odd.Has("HAT") || odd.Has("HELMET"));

    EXPECT_EQ(storedAgain("null")["HELMET"], Json("CrestFox"));
    // The flag sits on the shared builder and overrides even valid stored items, here CrestFrog,
    // so it is set after the other loads.
    CharacterBuilder::Instance()->forceDefaultCharacter = true;
    EXPECT_EQ(storedAgain(old)["HELMET"], Json("CrestFox"));
}

TEST_F(PlayerRecord, OnlyLoadingADriverFillsItsGaps) {
    const Json stored = Json::ParseOrThrow(R"({"HELMET":"CrestBull","HAIRCOLOR":"HairPink"})");
    const Ref<CharacterDef> driver = PlayerDataHelper::LoadCharacter(&stored);
    EXPECT_TRUE(driver->PieceIn(CharacterPieceType::BODY) && driver->AccessoryIn(AccessoryType::EYES));
    // Loading gave the driver a default body and eyes. Copying from the same JSON clears them
    // again, as it takes over what is stored; only the skin stays filled although the JSON names
    // none.
    PlayerDataHelper::CopyCharacterData(*driver, &stored);
    EXPECT_EQ(PlayerDataHelper::GetCharacterJson(driver).Text(),
              R"({"HELMET":"CrestBull","SKIN":"SkinTan","HAIRCOLOR":"HairPink"})");
}

TEST_F(PlayerRecord, PointsPayForWhatAKartStillLacks) {
    SharedCar& rules = Shared::sharedData().Cars[0];
    rules.LevelRequirementStat = "DRIVE_METERS";
    rules.LevelRequirements = {1000};
    Shared::sharedData().CarSettings = {"powerpoints", {40}, {100}};
    User::Me()->Balances = Read<std::vector<BackendBalance>>(
        Json::ParseOrThrow(R"([{"Name":"coins","Amount":100},{"Name":"powerpoints","Amount":30}])"));

    // Points pay for the missing share of the 1000 metres, counted from the 500 in the second set
    // of stats. At 750 metres 250 are done, so 40 * 750 / 1000 = 30 points, exactly the balance.
    // At 1700 the requirement is exceeded and the price stops at 0. Levels 0 and 2 have no entry
    // in the lists of one element, hence unaffordable.
    const struct {
        int level, metres, coins, points;
        bool can;
    } cases[] = {{1, 500, 100, 40, false},
                 {1, 750, 100, 30, true},
                 {1, 1700, 100, 0, true},
                 {2, 9000, BackendCar::unaffordable, BackendCar::unaffordable, false},
                 {0, 9000, BackendCar::unaffordable, BackendCar::unaffordable, false}};
    for (const auto& [level, metres, coins, points, can] : cases) {
        const BackendCar car{
            .Name = rules.Name, .Level = level, .Stats = {{{"DRIVE_METERS", metres}}, {{"DRIVE_METERS", 500}}}};
        int coinCost = 0, pointCost = 0;
        EXPECT_EQ(car.CanLevelUp(coinCost, pointCost), can) << metres;
        EXPECT_EQ(coinCost, coins);
        EXPECT_EQ(pointCost, points);
    }
}

TEST_F(PlayerRecord, APartsLevelFollowsFromTheCopiesSpent) {
    auto& prices = Shared::sharedData().Cars[0].PartUpgradePrices;
    // Each pair is a price in coins and a number of copies. The 6 copies spent cover 1 + 2 = 3 but
    // not 3 + 4 = 7, so the level is 2 of 5 and the scalar 0.4. The level for display lies 5
    // higher.
    prices[Rarity::RARE] = {{10, 1}, {10, 2}, {999'999, 4}, {10, 8}, {10, 16}};
    BackendPart& part = User::Me()->Parts.emplace_back("PART_ENGINE", 4, 6);
    part.partDef()->Rarity = Rarity::RARE;
    EXPECT_THAT((std::array{part.GetCurrentLevel(), part.GetCurrentLevelUI(), part.GetMaxLevelUI()}),
                ElementsAre(2, 7, 10));
    EXPECT_THAT((std::array{part.GetLevelScalar(), part.GetNextOrLastScalar()}), ElementsAre(0.4f, 0.6f));
    // The 4 unspent copies are enough for the next step, its 999'999 coins are not. Passing true
    // leaves the coins out of account.
    EXPECT_TRUE(User::Me()->CanUpgrade(part.Name, true));
    EXPECT_FALSE(User::Me()->CanUpgrade(part.Name, false));

    // 1 + 2 + 4 + 8 + 16 = 31 copies make the last level, where the next scalar stays at 1.
    part.UsedCount = 31;
    EXPECT_EQ(part.GetNextOrLastScalar(), 1);
    EXPECT_FALSE(User::Me()->CanUpgrade(part.Name, true));
    EXPECT_EQ((BackendPart{"PART_OF_A_LATER_VERSION", 1, 9}.GetValue()), 1);
}

TEST_F(PlayerRecord, EquippedPartsMultiplyAndLostOnesDropOut) {
    const std::shared_ptr<User> me = User::Me();
    me->Parts = {{"PART_ENGINE"}, {"PART_TURBO"}};
    for (float factor = 1.1f; const BackendPart& part : me->Parts) {
        part.partDef()->StatModifiers = {PartStatModifier()};
        part.partDef()->StatModifiers[0].DefaultValue = std::exchange(factor, 1.2f);
    }
    me->SelectPartsForKart("KART_KART", me->Parts);
    // The factors multiply, 1.1 * 1.2 = 1.32, and the 0.32 above 1 is added to 0.1. Adding the
    // bonuses would give only 0.3.
    EXPECT_NEAR(me->GetUpgradeTWithParts("KART_KART", KartUpgradeType::SPEED), 0.1 + 0.32, 1e-6);
    EXPECT_NEAR(me->GetUpgradeTWithParts("KART_KART", KartUpgradeType::NITRO, 5), 0.5, 1e-6);

    // Nothing is selected anew here, so a part that is no longer owned must drop out when the
    // selection is read.
    me->Parts.pop_back();
    EXPECT_TRUE(me->IsPartSelected("KART_KART", "PART_ENGINE"));
    EXPECT_FALSE(me->IsPartSelected("KART_KART", "PART_TURBO"));
    Settings::Set("KART_KART_PARTS", "{broken");
    EXPECT_TRUE(me->GetSelectedParts("KART_KART").empty());
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(PlayerRecord, AnswersWhatScreensAsk) {
    const std::shared_ptr<User> me = User::Me();
    ReadInto(*me, Json::ParseOrThrow(R"({"Id": 5, "DailyDealsClaimed": "AgQ=", "Chests": [{"SecondsLeft": 60}],
        "Highscores": [{"Id": 1, "Leaderboard": "A", "Score": 9}, {"Id": 2, "Leaderboard": "A", "Score": 8},
                       {"Id": 3, "Leaderboard": "A", "Score": 8}, {"Id": 4, "Leaderboard": "B", "Score": 1}],
        "Clan": {"Members": [{"UserId": 4, "Level": 10}, {"UserId": 5, "Level": 5}]}})"));
    // The lowest score is the best one. Entries 2 and 3 tie at 8, and the first of them wins.
    EXPECT_EQ(me->GetHighscore("A")->Id, 2);
    EXPECT_TRUE(me->HasClaimedDailyDeal(4) && !me->HasClaimedDailyDeal(3));
    EXPECT_TRUE(me->IsClanSeniorMember() && !me->IsClanLeader());
    EXPECT_TRUE(me->CanOpenVideoChest("shopVideoChest") && !me->CanOpenVideoChest("questChest"));

    // The done time lies two seconds beyond the 60 left. It is a fixed moment, so it must not move
    // while the clock runs on.
    const DateTime done = Time::UtcNow().AddSeconds(62);
    EXPECT_EQ(me->Chests[0].GetDoneTime(), done);
    Frames(100);
    EXPECT_EQ(me->Chests[0].GetDoneTime(), done);

    SharedChestType chest{.Drops = {{{.type = "CAR_SKIN", .carSkinName = "KART_KART_SKIN_1"}}}};
    EXPECT_FALSE(me->ChestContainsOwnedItems(chest));
    chest.Drops.push_back({{.type = "CAR_SKIN", .carSkinName = "KART_KART_SKIN_0"}});
    EXPECT_TRUE(me->ChestContainsOwnedItems(chest));
}

TEST_F(GameData, BotNamesRepeatOnlyWhenAllAreTaken) {
    std::vector<int> used;
    std::set<std::string> names;
    const size_t count = Shared::sharedData().BotNames.Regions["EU"].size();
    // Each call has to record its pick in `used`, or this loop would not end. Once all are taken,
    // a further call must still return a known name.
    while (used.size() < count)
        names.insert(Shared::GetRandomBotName(used, "EU"));
    EXPECT_EQ(names.size(), count);
    EXPECT_TRUE(names.contains(Shared::GetRandomBotName(used, "EU")));
}

TEST_F(GameData, NewsShowUntilTheyAreConfirmed) {
    std::optional<SharedNews>& news = Shared::sharedData().News;
    const Ref<PopupController> popup = PopupManager::Instance()->OpenPopup("SharedNewsPopup");
    const Ref<SharedNewsPopupHelper> helper = popup->Get<SharedNewsPopupHelper>();
    news = {.Enabled = true, .Id = "a"};
    helper->ShowNews();
    popup->OnClosePopup();
    // Closing the popup does not confirm the news, OK does. The confirmation holds for one Id, so
    // a new Id is due again.
    EXPECT_TRUE(SharedNewsPopupHelper::ShouldShowNews());
    helper->ShowNews();
    popup->OkButton();
    EXPECT_FALSE(SharedNewsPopupHelper::ShouldShowNews());
    news->Id = "b";
    EXPECT_TRUE(SharedNewsPopupHelper::ShouldShowNews());
    news->AlwaysOnStartup = true;
    EXPECT_FALSE(SharedNewsPopupHelper::ShouldShowNews());
}

TEST_F(GameData, ASpecialEventRunsStrictlyBetweenItsDates) {
    SharedSpecialEvent event{.StartDate = "2030-01-01T00:00:00Z", .EndDate = "2030-01-02"};
    // The clock stands exactly on the start, which does not count yet; one frame later the event
    // runs.
    Time::SetUtcNow(DateTime::FromCalendar({2030}));
    EXPECT_FALSE(event.IsActive());
    Frames(1);
    EXPECT_TRUE(event.IsActive());
    event.EndDate = "soon";
    EXPECT_FALSE(event.IsActive());
}
