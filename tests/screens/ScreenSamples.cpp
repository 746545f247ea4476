#include "screens/ScreenSamples.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/data/SharedNewsPopupHelper.h"
#include "core/widgets/FillImage.h"
#include "economy/chests/ChestManager.h"
#include "economy/currencies/CurrencyAnimationController.h"
#include "economy/currencies/CurrencyManager.h"
#include "economy/deals/DailyDealManager.h"
#include "economy/opening/ChestOpenMenuController.h"
#include "economy/purchase/PurchasePopupHelper.h"
#include "economy/rewards/DailyLoginRewardManager.h"
#include "economy/rewards/LoginRewardHelper.h"
#include "economy/slots/PurchaseChestPopupHelper.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Content.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/Button.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/time/Time.h"
#include "garage/karts/KartSelector.h"
#include "garage/panels/KartLevelPopupHelper.h"
#include "garage/panels/KartUnlockMenuController.h"
#include "garage/parts/PartSelectController.h"
#include "garage/parts/UpgradeMenuController.h"
#include "garage/scene/GarageController.h"
#include "localserver/store/Transaction.h"
#include "matchmaking/MatchmakingHelper.h"
#include "matchmaking/custom/CustomRaceMenuController.h"
#include "matchmaking/custom/CustomRaceSettingsController.h"
#include "matchmaking/party/PartyHelper.h"
#include "net/servers/ServerHelper.h"
#include "presentation/decals/DecalManager.h"
#include "progression/quests/QuestManager.h"
#include "race/core/LevelManager.h"
#include "race/menus/LevelSelectController.h"
#include "screens/SampleParts.h"
#include "social/leaderboards/LeaderboardController.h"
#include "startup/DeeplinkRewardPopupHelper.h"
#include "startup/guards/AccountDeleteHelper.h"
#include "support/EngineTest.h"
#include "support/Goods.h"
#include "support/Loopback.h"
#include "support/Rivals.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

#include <filesystem>

namespace {

std::string LongWords() {
    return Texts::Of("POPUP_CONTENT_RESULTS_TIMEOUT");
}

std::string SomeTitle() {
    return Texts::Of("POPUP_TITLE_SERVER_ERROR");
}

void OpenWhenServersAnswer(const std::string& id) {
    ASSERT_TRUE(RunUntilReally([] { return ServerHelper::Instance()->BestServer(); }));
    MenuStateController::OpenMenu(id);
    ASSERT_TRUE(TestEngine::RunUntil([] { return !MenuStateController::Instance()->IsChanging(); }));
}

void WinTwoChests(Account& player) {
    player.SkillRating = 65;
    player.Balance("chestTokens") = 2;
    GiveChest(player, "raceChestSmall");
    GiveChest(player, "raceChestLarge");
}

void StayHome() {}

void OfferChest() {
    const Ref<PopupController> popup = PopupManager::Instance()->OpenPopup("PurchaseChestPopup");
    popup->SetHeader(Texts::Of("SHOP_HEADER_CHESTS")).SetContentText(Texts::Of("CHEST_HUGE"));
    popup->Get<PurchaseChestPopupHelper>()->SetData(
        {.itemSprite = ChestManager::Instance()->GetChestSprite("shopChestHuge"),
         .priceAmount = "1200",
         .costSprite = Assets::Load<Sprite>("Ui/Icons/Gem.png"),
         .rewards = {{.typeInfo = "shopChestHuge"}}});
}

/// One to claim, one claimed, and one under way, with the longest words.
void GiveQuests(Account& player) {
    const auto quest = [](const char* id, int progress, int target) {
        QuestData::QuestSlot slot;
        slot.QuestId = id;
        slot.Progress = progress;
        slot.TargetProgress = target;
        return slot;
    };
    std::vector<QuestData::QuestSlot>& daily = player.QuestData.Quests.at(0);
    daily = {quest("X_FASTEST_LAPS", 2, 2), quest("HIT_X_PLAYERS_KART", 5, 6), quest("DRIVE_X_METERS", 10'000, 10'000)};
    daily[0].Claimed = true;
    daily[0].ClaimTime = TestEngine::FirstDay().AddSeconds(-3600);
    daily[1].Params = {{"KART_KART"}};
}

/// The whole first cup, and the second up to its first lock.
void GiveCareerMedals(Account& player) {
    for (int level = 0; level < 11; ++level)
        player.Career.push_back({level / 8, level % 8, level < 8 ? 7 - level % 3 * 2 : 1});
}

void OpenCareerMap(int cup) {
    LevelManager::selectedCup = LevelManager::Instance()->CareerCups[cup];
    MenuStateController::OpenMenu("CAREER_LEVELS");
    // The map is decoded beside the frames.
    ASSERT_TRUE(RunUntilReally([] {
        const Ref<SceneObject> map = Scenes::Find("Map");
        return map && map->Find("Land")->Get<FillImage>()->GetSprite()->texture->path.ends_with("Land.jpg");
    }));
}

void OpenLineUp() {
    MatchmakingHelper::Instance()->SetQueue("Ranked");
    OpenWhenServersAnswer("MATCHMAKING");
}

void OpenRoomList() {
    OpenWhenServersAnswer("CUSTOM_RACE");
    ASSERT_TRUE(RunUntilReally([] { return !Backend::Instance()->IsRequesting; }));
    Scenes::Find("Notice")->SetActive(false);
    for (const bool isLocked : {false, true}) {
        const Ref<SceneObject> row =
            SceneObject::Create(Assets::Load<SceneObject>("Menu/RoomRow"), Scenes::Find("List")->Find("Content"));
        row->Get<RoomItemHelper>()->SetData({.FriendlyName = "Sunday evening champions",
                                             .HostPlayer = "Mira Comet",
                                             .SelectedLevel = "City_Speedway",
                                             .IsRandomLevel = isLocked,
                                             .InProgress = isLocked,
                                             .RealPlayerCount = 2,
                                             .MaxPlayers = 6,
                                             .Password = isLocked ? "x" : ""});
    }
}

void OpenGarageWithDecal() {
    User::Me()->SelectPartsForKart("KART_KART", std::span(User::Me()->Parts).first(2));
    Settings::Set("KART_KARTDECAL", "DECAL_STAR");
    DecalManager::Instance()->ChangeDecal("KART_KART", "DECAL_STAR");
    GarageController::Instance()->kartSelector->SetCurrentKart("KART_KART");
    MenuStateController::Instance()->SetGarageForward("START_SINGLE_RACE");
    MenuStateController::OpenMenu("GARAGE");
}

void OpenGarageWithTrail() {
    Settings::Set("KART_KARTTRAIL", "TRAIL_RAINBOW");
    OpenGarageWithDecal();
    ASSERT_TRUE(TestEngine::RunUntil([] { return bool(Scenes::Find("TrailsTab")); }));
    Scenes::Find("TrailsTab")->Get<Button>()->clicked.Raise();
}

void OpenDeeplinkReward() {
    const Ref<PopupController> popup = PopupManager::Instance()->OpenPopup("DeeplinkRewardPopup");
    popup->Get<DeeplinkRewardPopupHelper>()->ShowDeeplinkReward("KART_KART_SKIN_3");
}

/// The longest names: of a part, of a currency and of a kart's look.
void OpenFullChest() {
    CurrencyAnimationController::Instance()->CacheCurrencyCount();
    ChestOpenMenuController::PrepareChest("roadChest150");
    User::Me()->Rewards = {{RewardType::PART, "PART_BOOST_WHEN_NO_WEAPON", "", 12},
                           {RewardType::PART, "PART_HOME_STRETCH", "", 1},
                           {RewardType::CAR_SKIN, "TRAIL_CONFETTI", "", 1},
                           {RewardType::CURRENCY, "powerpoints", "", 12'500}};
    ChestOpenMenuController::OnOpenChest(0);
}

/// A card takes two taps: one to finish it, and one to go on.
std::function<void()> ChestAfterTaps(int taps) {
    return [taps] {
        OpenFullChest();
        TestEngine::Frames();
        for (int i = 0; i < taps; ++i)
            ChestOpenMenuController::Instance()->ShowNextCard();
    };
}

std::function<void()> PurchasePopupOf(std::string itemID, ShopReward reward) {
    return [=] {
        PurchasePopupHelper& popup = *PopupManager::Instance()->OpenPopup("PurchasePopup")->Get<PurchasePopupHelper>();
        const Ref<Sprite> gem = Assets::Load<Sprite>("Ui/Icons/Gem.png");
        popup.SetBlueprintAmount(79, 80);
        popup.SetData({.itemID = itemID,
                       .itemSprite = gem,
                       .priceAmount = "12500",
                       .costSprite = gem,
                       .Rarity = Rarity::LEGENDARY,
                       .rewards = {reward}});
    };
}

std::function<void()> GarageOn(std::string kartID) {
    return [kartID] {
        MenuStateController::Instance()->SetGarageForward("START_SINGLE_RACE");
        OpenWhenServersAnswer("GARAGE");
        Scenes::Find(kartID)->Get<Button>()->clicked.Raise();
    };
}

std::function<void()> PartPopupOf(std::string partName) {
    return [partName] {
        OpenGarageWithDecal();
        ASSERT_TRUE(TestEngine::RunUntil([] { return bool(UpgradeMenuController::Instance()); }));
        UpgradeMenuController::Instance()->OnUpgradePartButton(partName);
    };
}

void OpenPartSelector() {
    const std::vector<BackendPart>& parts = User::Me()->Parts;
    PopupManager::Instance()
        ->OpenPopup("PartSelectorPopup")
        ->Get<PartSelectController>()
        ->Init({parts[0], parts[3], parts[4]}, parts[5]);
}

void OpenKartLevelPopup() {
    PopupManager::Instance()
        ->OpenPopup("KartLevelPopup")
        ->Get<KartLevelPopupHelper>()
        ->SetData("KART_KART", 1, 2, 32, 50);
}

void OpenKartUnlocked() {
    KartUnlockMenuController::unlockedKart = "KART_DIRT";
    MenuStateController::OpenMenu("KART_UNLOCKED");
}

void OpenNews() {
    Shared::sharedData().News =
        SharedNews{.Id = "first",
                   .HeaderText = "A new track",
                   .DescriptionText = "Race through the harbour until Sunday, and win a golden chest!"};
    PopupManager::Instance()->OpenPopup("SharedNewsPopup")->Get<SharedNewsPopupHelper>()->ShowNews();
}

void OpenGhostPopup() {
    PopupManager::Instance()->OpenPopup("GhostPopup", [](const Ref<PopupController>& popup) {
        popup->SetHeader(Texts::Of("CHARACTER_GHOST")).SetContentText(Texts::Of("POPUP_TITLE_GHOST_RACE"));
    });
}

void OpenLobby() {
    CustomRaceSettingsController::settings = {.roomName = "Sunday evening champions", .selectedLevel = "City_Speedway"};
    OpenWhenServersAnswer("CUSTOM_RACE_LOBBY");
    ASSERT_TRUE(RunUntilReally([] { return bool(Scenes::Find("Ready")); }));
}

void AddRivals(ServerWorld& world, int) {
    int place = 0;
    for (const char* name : {"Mira Comet", "Быстрый Ёжик", "闪电小熊猫", "Zoë Ünal", "The longest name on the grid",
                             "Pip", "Turbo Tess", "Ravi", "Nils", "Okoro"}) {
        AddRival(world, name, 1600 - 97 * place, 71.28f + 1.47f * float(place), "City_Speedway",
                 place % 3 == 0 ? "AT" : "NZ");
        ++place;
    }
}

/// Beats every ghost of one track, so that all rows and medals show.
void GiveBestTime(ServerWorld& world, int player) {
    world.scores.Offer({.player = player, .track = "City_Speedway", .kart = "KART_KART", .seconds = 41.5f}, "");
    world.Transact([&](Transaction& change) { world.scores.UpdateRecord(change.Player(player)); });
}

void AwaitLeaderboard() {
    ASSERT_TRUE(RunUntilReally([] { return bool(Scenes::Find("Container0")); }));
}

void OpenTimeTrial() {
    LeaderboardController::country.clear();
    OpenWhenServersAnswer("TIME_TRIAL");
    AwaitLeaderboard();
}

void OpenTopPlayers() {
    LeaderboardController::country.clear();
    PopupManager::Instance()->OpenPopup("TopPlayers");
    AwaitLeaderboard();
}

void OpenTopPlayersOfCountry() {
    LeaderboardController::country = User::Me()->Country;
    PopupManager::Instance()->OpenPopup("TopPlayers");
    AwaitLeaderboard();
}

/// So that it doesn't open above the sample.
void EmptyCalendar(Account& player) {
    player.hidden.loginWeekStart = TestEngine::FirstDay();
    player.hidden.loginDaysClaimed = 0b1111111;
}

/// The fourth day of a week with one chest claimed and two missed.
void ComeNowAndThen(Account& player) {
    player.SkillRating = 60;
    player.hidden.loginWeekStart = TestEngine::FirstDay().AddSeconds(-3 * 86'400);
    player.hidden.loginDaysClaimed = 1;
}

void OpenCalendar() {
    const DailyLoginRewardManager& calendar = *DailyLoginRewardManager::Instance();
    ASSERT_TRUE(RunUntilReally([&] { return !calendar.RewardChestNames().empty(); }));
    PopupManager::Instance()->ClosePopup(true);
    DailyLoginRewardManager::Instance()->ShowRewardPopup();
}

void LoseTrophies(Account& player) {
    EmptyCalendar(player);
    player.SkillRating = 3600;
    player.hidden.lastReset = SeasonReset{2, 4100, 3600};
}

void KeepTrophies(Account& player) {
    EmptyCalendar(player);
    player.SkillRating = 1250;
    player.hidden.lastReset = SeasonReset{2, 1250, 1250};
}

/// Only the game learns of the chest, or home would show it already.
void EndSeason() {
    User::Me()->PendingSeasonChest = "seasonChest2";
    Backend::OnBackendUpdate.Raise();
    ASSERT_TRUE(RunUntilReally([] { return !Backend::Instance()->IsRequesting; }));
}

void OpenSeasonEndPopup() {
    EndSeason();
    PopupManager::Instance()->OpenPopup("SeasonEndPopup");
}

std::function<void()> SeasonEndAfter(float seconds) {
    return [seconds] {
        EndSeason();
        MenuStateController::OpenMenu("SEASON_END");
        TestEngine::RunUntil([] { return !MenuStateController::Instance()->IsChanging(); });
        if (seconds > 0)
            Scenes::Find("GoOn")->Get<Button>()->clicked.Raise();
        TestEngine::Frames(static_cast<int>(seconds * 50));
    };
}

void CollectTokens(Account& player) {
    player.Balance("zestPassToken") = 940;
    player.ZestPassActive = true;
}

void OpenPassChallenges() {
    User::Me()->QuestData.Quests.resize(3);
    User::Me()->QuestData.Quests[1] = {
        {.QuestId = "WEEKLY_X_LAPS", .Progress = 12, .TargetProgress = 30},
        {.QuestId = "WEEKLY_HIT_X_PLAYERS", .Progress = 40, .TargetProgress = 40},
        {.QuestId = "WEEKLY_DRIFT_X_METERS", .Progress = 900, .TargetProgress = 9000, .ZestPassExclusive = true}};
    MenuStateController::OpenMenu("ZEST_PASS");
    TestEngine::RunUntil([] { return !MenuStateController::Instance()->IsChanging(); });
    Scenes::Find("ChallengesTab")->Get<Button>()->clicked.Raise();
}

void OpenPassRewards() {
    MenuStateController::OpenMenu("ZEST_PASS");
    TestEngine::RunUntil([] { return !MenuStateController::Instance()->IsChanging(); });
    Scenes::Find("RewardsTab")->Get<Button>()->clicked.Raise();
}

/// The calendar of the tests begins between two parties.
void BeginParty(std::string_view kind) {
    Party& party = *std::ranges::find_if(Shared::sharedData().PartySettings.Parties,
                                         [&](const Party& each) { return each.Id.starts_with(kind); });
    party.StartDate = Time::UtcNow().AddSeconds(-60);
    party.EndDate = Time::UtcNow().AddSeconds(100'000);
    User::Me()->PartyProgress = PartyProgress{party.Id, 1, 2};
    User::Me()->QuestData.Quests.resize(3);
    User::Me()->QuestData.Quests[2] = {{.QuestId = party.Challenges.at(1).Quest, .Progress = 2, .TargetProgress = 3}};
}

void OpenParty() {
    BeginParty("ROCKET_RUSH");
    MenuStateController::OpenMenu("PARTY");
}

void ShowPartyAtHome() {
    BeginParty("MIRROR_SPRINT");
    Backend::OnBackendUpdate.Raise();
}

/// The server holds no party, so the search has begun before it.
void SearchDuringParty() {
    OpenLineUp();
    BeginParty("ROCKET_RUSH");
    MatchmakingHelper::Instance()->SetQueue(PartyHelper::GetCurrentParty()->Id);
    QuestManager::OnQuestsChanged.Raise();
}

void OpenWonParty() {
    BeginParty("BOX_FRENZY");
    User::Me()->QuestData.Quests[2].front().Progress = 3;
    User::Me()->PartyProgress->LivesLeft = 0;
    MenuStateController::OpenMenu("PARTY");
}

void OpenTracksWithMedals() {
    LevelSelectController::showTimeTrial = true;
    MenuStateController::OpenMenu("LEVEL_SELECT");
}

/// As on Sundays. Three are bought.
void DoubleDeals(ServerWorld& world, int player) {
    world.balance.Deals.Count = world.balance.Deals.SundayCount;
    world.Transact([&](Transaction& change) { change.Player(player).hidden.deals = {}; });
}

void OpenShopWithManyDeals() {
    bool areThere = false;
    DailyDealManager::Instance()->GetCurrentDeals([&] { areThere = true; });
    ASSERT_TRUE(TestEngine::RunUntil([&] { return areThere; }));
    User::Me()->DailyPartStatus = 0b101;
    User::Me()->CharacterPieces = {DailyDealManager::Instance()->DailyPropIDs().at(1)};
    MenuStateController::OpenMenu("SHOP");
}

/// With a team's emblem, a new part and the garage's points, the top bar is as full as it gets.
void GiveTeamAndNewPart(ServerWorld& world, int player) {
    world.Transact([=](Transaction& transaction) {
        GivePart(transaction.Player(player), "PART_STEERING", 1);
        FoundTeam(transaction, player);
    });
}

} // namespace

void FillEverySlot(Account& player) {
    player.ZestPassActive = true;
    GiveChest(player, "raceChestSmall", ChestState::OPENING);
    GiveChest(player, "raceChestMagic", ChestState::OPENING, 35'000);
    GiveChest(player, "raceChestLarge", ChestState::QUEUED, 42'200);
    GiveChest(player, "raceChestHuge");
}

void FillGarage(Account& player) {
    GiveKart(player, "KART_DIRT");
    player.Kart("KART_KART").XP = 32;
    player.Kart("KART_FORMULA").BlueprintCount = 12;
    player.Kart("KART_ROCKET").BlueprintCount = 3;
    player.Parts = {{"PART_ENGINE", 11, 7},       {"PART_GEARBOX", 3, 3},   {"PART_TURBO", 0, 9999},
                    {"PART_BATTERY_SPEED", 1, 1}, {"PART_HOME_STRETCH", 1}, {"PART_BOOST_WHEN_NO_WEAPON", 0}};
}

const SamplesByName& ScreenSamples() {
    static const SamplesByName samples = [] {
        SamplesByName all{
            {"AccountDeletePopup", {AccountDeleteHelper::StartAccountDeletion}},
            {"ARENA_VIEW_Tracks",
             {[] { MenuStateController::OpenMenu("ARENA_VIEW"); },
              [](Account& player) {
                  player.SkillRating = 640;
                  player.ClaimedChests = {"roadChest500"};
              }}},
            {"CAREER_CUPS", {{}, GiveCareerMedals}},
            {"CAREER_LEVELS", {[] { OpenCareerMap(0); }, GiveCareerMedals}},
            {"CAREER_LEVELS_Canyon", {[] { OpenCareerMap(1); }, GiveCareerMedals}},
            {"CHEST_OPEN", {ChestAfterTaps(0), FillGarage}},
            {"CHEST_OPEN_Part", {ChestAfterTaps(6), FillGarage}},
            {"CHEST_OPEN_Summary", {ChestAfterTaps(8), FillGarage}},
            {"ConfirmationPopup", {[] { PopupManager::Instance()->ConfirmationPopup(LongWords(), SomeTitle(), {}); }}},
            {"CUSTOM_RACE", {OpenRoomList}},
            {"CUSTOM_RACE_LOBBY", {OpenLobby}},
            {"DailyRewardPopup", {OpenCalendar, ComeNowAndThen}},
            {"DeeplinkRewardPopup", {OpenDeeplinkReward}},
            {"GARAGE", {OpenGarageWithDecal, FillGarage, GiveTeamAndNewPart}},
            {"GARAGE_Blueprints", {GarageOn("KART_FORMULA"), FillGarage}},
            {"GARAGE_Road", {GarageOn("KART_QUAD")}},
            {"GARAGE_Trails", {OpenGarageWithTrail, FillGarage}},
            {"GhostPopup", {OpenGhostPopup}},
            {"InputPopup", {[] { PopupManager::Instance()->InputPopup(LongWords(), SomeTitle(), [](auto) {}); }}},
            {"KART_UNLOCKED", {OpenKartUnlocked}},
            {"KartLevelPopup", {OpenKartLevelPopup}},
            {"LEVEL_SELECT_Medals", {OpenTracksWithMedals, {}, GiveBestTime}},
            {"LoadingPopup", {[] { PopupManager::Instance()->WaitingPopup(LongWords(), SomeTitle()); }}},
            {"LoginRewardPopup", {[] {
                 LoginRewardHelper::SetReceivedLoginReward("welcomeBack");
                 LoginRewardHelper::ShowReceivedLoginReward();
             }}},
            {"MATCHMAKING", {OpenLineUp}},
            {"MATCHMAKING_Party", {SearchDuringParty}},
            {"MissingCurrencyPopup",
             {[] { CurrencyManager::Instance()->CheckBalance(Currency::coins, 20'000, true); }}},
            {"MissingCurrencyPopup_Gems",
             {[] { CurrencyManager::Instance()->CheckBalance(Currency::gems, 900, true); }}},
            {"MULTIPLAYER_Busy", {StayHome, FillEverySlot}},
            {"MULTIPLAYER_NearlyOpen",
             {StayHome, [](Account& player) { GiveChest(player, "raceChestMagic", ChestState::OPENING, 1500); }}},
            {"MULTIPLAYER_Party", {ShowPartyAtHome}},
            {"MULTIPLAYER_Waiting", {StayHome, WinTwoChests}},
            {"PartSelectorPopup", {OpenPartSelector, FillGarage}},
            {"PARTY", {OpenParty}},
            {"PARTY_Won", {OpenWonParty}},
            {"PurchaseChestPopup", {OfferChest}},
            {"PurchasePopup", {PurchasePopupOf("", {1, 1, "SKIN", "HeadwearPhones"})}},
            {"PurchasePopup_Kart", {PurchasePopupOf("KART_ROCKET", {1, 1, "BLUEPRINT"})}},
            {"PurchasePopup_Part", {PurchasePopupOf("", {20, 20, "PART", "PART_ENGINE"}), FillGarage}},
            {"QuestPopup", {{}, GiveQuests}},
            {"RewardedInterstitialPopup_Coins",
             {[] { PopupManager::Instance()->OpenPopup("RewardedInterstitialPopup"); }, FillEverySlot}},
            {"SEASON_END", {SeasonEndAfter(0), LoseTrophies}},
            {"SEASON_END_Chest", {SeasonEndAfter(7), LoseTrophies}},
            {"SEASON_END_Kept", {SeasonEndAfter(7), KeepTrophies}},
            {"SeasonEndPopup", {OpenSeasonEndPopup, LoseTrophies}},
            {"SharedNewsPopup", {OpenNews}},
            {"SHOP_Sunday", {OpenShopWithManyDeals, FillGarage, DoubleDeals}},
            {"TextPopup", {[] { PopupManager::Instance()->TextPopup(LongWords(), SomeTitle()); }}},
            {"TIME_TRIAL", {OpenTimeTrial, {}, AddRivals}},
            {"TIME_TRIAL_Champion", {OpenTimeTrial, {}, GiveBestTime}},
            {"TopPlayers", {OpenTopPlayers, {}, AddRivals}},
            {"TopPlayers_Country",
             {OpenTopPlayersOfCountry, [](Account& player) { player.Country = "AT"; }, AddRivals}},
            {"UpgradePopup", {PartPopupOf("PART_BATTERY_AMOUNT"), FillGarage}},
            {"UpgradePopup_Ready", {PartPopupOf("PART_ENGINE"), FillGarage}},
            {"UpgradePopup_Short", {PartPopupOf("PART_BOOST_WHEN_NO_WEAPON"), FillGarage}},
            {"ZEST_PASS", {OpenPassRewards, CollectTokens}},
            {"ZEST_PASS_Bonus", {OpenPassRewards, [](Account& player) { player.Balance("zestPassToken") = 9000; }}},
            {"ZEST_PASS_Challenges", {OpenPassChallenges}},
        };
        for (SamplesByName part : {AdSamples(), ClanSamples(), FriendSamples(), OfferSamples()})
            all.merge(part);
        return all;
    }();
    return samples;
}

std::set<std::string> NamesOfScreens() {
    std::set<std::string> names;
    for (const char* folder : {"/MenuStates", "/Popups", "/Sheets"})
        for (const auto& entry : std::filesystem::directory_iterator(Content::FolderBesideProgram() + folder))
            if (entry.is_regular_file())
                names.insert(entry.path().stem());
    names.erase("Frame");
    names.erase("Manager");
    for (const auto& [name, sample] : ScreenSamples())
        names.insert(name);
    return names;
}
