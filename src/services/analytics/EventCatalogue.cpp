#include "backend/config/ABTestManager.h"
#include "backend/data/Shared.h"
#include "backend/player/TimeManager.h"
#include "backend/player/User.h"
#include "economy/offers/KartSegmentOfferController.h"
#include "economy/offers/OfferController.h"
#include "economy/opening/ChestOpenMenuController.h"
#include "economy/shop/ShopController.h"
#include "economy/slots/ChestSlotManager.h"
#include "engine/describe/Enums.h"
#include "engine/scene/Scenes.h"
#include "garage/drivers/CharacterSelectionController.h"
#include "garage/drivers/TutorialCustomizationGenerator.h"
#include "garage/karts/KartSkinMenuController.h"
#include "garage/panels/KartUnlockMenuController.h"
#include "garage/parts/UpgradeMenuController.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "matchmaking/MatchmakingHelper.h"
#include "matchmaking/MatchmakingResult.h"
#include "matchmaking/custom/CustomRaceHelper.h"
#include "matchmaking/party/PartyHelper.h"
#include "matchmaking/screen/MatchmakingDisplayController.h"
#include "net/game/GameHelper.h"
#include "progression/career/FtueCupController.h"
#include "progression/leagues/LeagueManager.h"
#include "progression/pass/ZestPassManager.h"
#include "race/core/GameManager.h"
#include "race/core/LapCheck.h"
#include "race/core/LevelManager.h"
#include "race/core/RaceController.h"
#include "race/goals/RaceGoalManager.h"
#include "race/results/ResultsController.h"
#include "race/tutorials/LightningTutorial.h"
#include "race/tutorials/StartBoostTutorial.h"
#include "race/tutorials/SteeringTutorialHelper.h"
#include "race/tutorials/TutorialHelper.h"
#include "race/tutorials/WeaponTutorialHelper.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/consent/ConsentPopupHelper.h"
#include "services/notifications/LocalNotificationSender.h"
#include "services/store/Purchaser.h"
#include "social/clanmenus/ClanForms.h"
#include "social/clanmenus/ClanInvites.h"
#include "social/clanmenus/ClanMenuController.h"
#include "social/clanmenus/ClanProfileMenuController.h"
#include "social/clanmenus/LeaveClanPopupHelper.h"
#include "social/clans/ClanManager.h"
#include "social/friends/FriendContainerHelper.h"
#include "social/friends/FriendManager.h"
#include "social/friends/FriendsPopupController.h"
#include "social/parts/PartRequestPopup.h"
#include "social/profile/ProfileMenuController.h"
#include "startup/Startup.h"
#include "startup/StartupLoadingController.h"
#include "startup/assets/AssetDownloadManager.h"
#include "startup/assets/AssetDownloadPopup.h"
#include "ui/popups/PopupController.h"
#include "ui/tutorial/MenuTutorialController.h"
#include "weapons/core/WeaponController.h"

#include <algorithm>

namespace {

/// These three stand for seven parameters each.
constexpr const char *fps = "fps", *ping = "tcpPing", *queue = "tcpQueue";
constexpr const char* timePlayed = "total_time_played_s";
constexpr int podiumPlaces = 3;

Json ClanName() {
    return User::Me() && User::Me()->Clan ? User::Me()->Clan->Name : "";
}

/// The server chooses the track of a league race, whatever the player has selected.
Json TrackId() {
    const Ref<TrackDef> track = LevelManager::Instance()->GetCurrentLevel();
    return track ? track->trackID : LevelManager::Instance()->SelectedLevelId();
}

/// The player's own time with `isOwn`, else the best of the others.
float RaceTime(bool isOwn) {
    float best = isOwn ? 0 : 1'000'000;
    for (const RaceResult& each : ResultsController::SortedResults)
        if (each.HasFinished() && (each.Player && each.Player->IsMe) == isOwn)
            best = isOwn ? each.TotalTime : std::min(best, each.TotalTime);
    return best;
}

Json EquippedPart(std::size_t index) {
    const std::vector<BackendPart> parts =
        User::Me()->GetSelectedParts(KartManager::Instance()->GetSelectedKart()->kartID);
    return index < parts.size() ? parts[index].Name : "";
}

struct Fact {
    std::string_view key;
    Json (*value)();
};

constexpr Fact facts[] = {
    {"track_id", TrackId},
    {"kart_id", [] { return Json(KartManager::Instance()->GetSelectedKart()->kartID); }},
    {"rank", [] { return Json(GameHelper::Instance()->GetPlayer()->User->SkillRating); }},
    {"placement", [] { return Json(ResultsController::GetLatestPlayerPlacement()); }},
    {"time", [] { return Json(RaceController::Instance()->GetElapsedTime()); }},
    {"player_time", [] { return Json(RaceTime(true)); }},
    {"bot_time", [] { return Json(RaceTime(false)); }},
    {"kart_part_1", [] { return EquippedPart(0); }},
    {"kart_part_2", [] { return EquippedPart(1); }},
    {"kart_part_3", [] { return EquippedPart(2); }},
    {"party_id", [] { return Json(PartyHelper::CachedParty() ? PartyHelper::CachedParty()->Id : ""); }},
    {"time_played_s", [] { return Json(User::Me()->UserData["PlayerStats"].Get("TimePlayed", 0.0)); }},
    {timePlayed,
     [] { return Json(TimeManager::Instance() ? TimeManager::Instance()->GetTotalTimePlayedSeconds() : 0); }},
};

/// "Gold II" becomes "gold2".
std::string LeagueWord(int index) {
    const std::vector<League>& leagues = LeagueManager::Instance()->GetLeagues();
    if (index < 1 || index >= std::ssize(leagues))
        return {};
    std::string word = leagues[index].friendlyName;
    for (const auto& [numeral, digit] : {std::pair(" III", "3"), std::pair(" II", "2"), std::pair(" I", "1")})
        if (word.ends_with(numeral))
            word.replace(word.size() - std::strlen(numeral), std::string::npos, digit);
    std::ranges::transform(word, word.begin(), [](unsigned char letter) { return char(std::tolower(letter)); });
    return word;
}

} // namespace

void AnalyticsManager::AddFact(Json& parameters, const std::string& key) const {
    const auto addAll = [&](const Json& statistics) {
        for (const auto& [name, value] : statistics.Members())
            parameters.Set(name, value);
    };
    if (key == fps)
        return addAll(GetFps());
    if (key == ping)
        return addAll(GetTcpPing());
    if (key == queue)
        return addAll(GetTcpQueueSize());
    if (key == "bot_count")
        parameters.Set(key, botCount);
    else
        parameters.Set(key, std::ranges::find(facts, key, &Fact::key)->value());
}

void AnalyticsManager::SendFacts(const std::string& name, const Keys& keys, const Json& first) {
    Json parameters = Json::Object();
    for (const auto& [key, value] : first.Members())
        if (std::ranges::find(keys, std::string_view(key)) == keys.end())
            parameters.Set(key, value);
    for (const char* key : keys)
        if (const Json* given = first.Find(key))
            parameters.Set(key, *given);
        else
            AddFact(parameters, key);
    LogEvent(name, parameters);
}

void AnalyticsManager::ReportRaces() {
    When(RaceController::OnRaceStart, [this] { OnRaceStart(); });
    When(GameHelper::OnGameFinished, [this] { OnGameFinished(); });
    When(RaceGoalManager::OnCareerRaceStart, [this](int levelID) { OnCareerRaceStart(levelID); });
    When(RaceGoalManager::OnCareerRaceEnd, [this](int levelID) { OnCareerRaceEnd(levelID); });
    When(LapCheck::OnPlayerFinished, [this](const Ref<LapCheck>& kart) {
        // The standings are still those of the race before.
        if (kart->IsMe() && CustomRaceHelper::IsCustomRace)
            SendFacts(
                "race_custom_finished",
                {"track_id", "kart_id", "kart_part_1", "kart_part_2", "kart_part_3", timePlayed, fps, ping, queue},
                Json::Object({{"time", RaceController::Instance()->GetElapsedTime()},
                              {"placement", kart->GetCurrentPosition() + 1}}));
    });
}

void AnalyticsManager::OnRaceStart() {
    if (CustomRaceHelper::IsCustomRace)
        SendFacts("race_custom_started", {"track_id", "kart_id", fps, ping, queue});
    if (GameHelper::Instance()->IsPartyRace())
        SendFacts("race_party_started", {"rank", "kart_id", "party_id", fps, ping, queue});
    else if (GameManager::gameType == GameType::TIME_TRIAL)
        SendFacts("race_timetrial_started", {"rank", "track_id", "kart_id", fps});
    else if (GameManager::IsOnline())
        SendFacts("race_league_started", {"rank", "track_id", "kart_id", fps, ping, queue});
}

void AnalyticsManager::OnGameFinished() {
    if (CustomRaceHelper::IsCustomRace)
        return;
    if (GameHelper::Instance()->IsPartyRace())
        return SendFacts("race_party_finished", {"rank", "bot_count", "time", "placement", "kart_id", timePlayed,
                                                 "party_id", fps, ping, queue});
    if (GameManager::gameType == GameType::TIME_TRIAL)
        return SendFacts("race_timetrial_finished", {"rank", "time", "placement", "track_id", "kart_id", "kart_part_1",
                                                     "kart_part_2", "kart_part_3", timePlayed, fps});
    if (!GameManager::IsOnline())
        return;
    SendFacts("race_league_finished", {"rank", "bot_count", "time", "placement", "track_id", "kart_id", "kart_part_1",
                                       "kart_part_2", "kart_part_3", timePlayed, fps, ping, queue});
    if (const int placement = ResultsController::GetLatestPlayerPlacement(); placement <= podiumPlaces)
        LogEvent(fmt::format("race_league_finished_podium{}", placement));
}

void AnalyticsManager::OnCareerRaceStart(int levelID) {
    const int lesson = FtueCupController::Instance()->GetFtueCupRaceIndex();
    if (lesson == 0) {
        SendFunnelStep("1st_race_started", GetFps());
        SendDownloadStep("ftue_started");
    } else if (lesson > 0) {
        SendFacts("race_tutorial_started", {"track_id", "kart_id", fps});
    } else {
        SendFacts("race_career_started", {"track_id", "kart_id", "level_id", fps},
                  Json::Object({{"level_id", levelID}}));
    }
}

void AnalyticsManager::OnCareerRaceEnd(int levelID) {
    if (!FtueCupController::Instance()->IsFtueCupRace())
        return SendFacts("race_career_finished",
                         {"player_time", "bot_time", "placement", "track_id", "kart_id", "level_id", timePlayed, fps},
                         Json::Object({{"level_id", levelID}}));
    const int placement = ResultsController::GetLatestPlayerPlacement();
    SendFunnelStep("1st_race_finished", Json::Object({{"placement", placement}}));
    if (placement <= podiumPlaces)
        SendFunnelStep("podium", Json::Object({{"podium_placement", placement}}));
    SendFacts("race_tutorial_finished",
              {"player_time", "bot_time", "placement", "track_id", "kart_id", timePlayed, fps});
    if (!FtueCupController::Instance()->IsFtueCupFinished())
        return;
    SendDownloadStep("ftue_finished");
    SendFacts("ftue_tutorial_finished", {timePlayed});
}

void AnalyticsManager::ReportConnections() {
    Report(GameHelper::OnBeginConnect, "game_connection_begin");
    When(GameHelper::OnConnected, [] {
        LogEvent("game_connected", Json::Object({{"connect_time", GameHelper::Instance()->netClient.ConnectTime()}}));
    });
    Report(GameHelper::OnConnectionFailed, "game_connection_failed");
    When(GameHelper::OnDisconnected, [this](DisconnectReason reason) { OnGameDisconnected(reason); });

    Report(MatchmakingHelper::OnJoinedMatchmaking, "matchmaking_start");
    Report(MatchmakingDisplayController::OnCancelMatchmaking, "matchmaking_cancel");
    When(MatchmakingHelper::OnMatchFound, [this](const MatchmakingResult& match) {
        botCount = Shared::sharedData().Settings.Matchmaking.PlayerCount - int(match.Clients.size());
        SendFacts("matchmaking_found", {"bot_count"}, Json::Object({{"matchmaking_time", match.matchmakingTime}}));
    });
    Report(MatchmakingHelper::OnBeginConnect, "matchmaking_connection_begin");
    When(MatchmakingHelper::OnConnected, [] {
        LogEvent("matchmaking_connected",
                 Json::Object({{"connect_time", MatchmakingHelper::Instance()->netClient.ConnectTime()}}));
    });
    Report(MatchmakingHelper::OnConnectionFailed, "matchmaking_connection_failed");
    When(MatchmakingHelper::OnDisconnected, [](DisconnectReason reason) {
        LogEvent("matchmaking_disconnected", Json::Object({{"reason", EnumName(reason)}}));
    });
}

void AnalyticsManager::OnGameDisconnected(DisconnectReason reason) {
    const Json cause = Json::Object({{"reason", EnumName(reason)}});
    // Every online race ends with a disconnect of its own will.
    if (reason != DisconnectReason::GRACEFUL)
        Log::Error("Send game_disconnected event: " + cause.Text());
    SendFacts("game_disconnected", {fps, ping, queue}, cause);
    // `IsCustomRace` has ended with the connection. Only rooms that players are matched for have a queue.
    if (!GameHelper::Instance()->netClient.Room->RoomData.Has("queue"))
        SendFacts("race_custom_disconnected", {"track_id", "kart_id", "reason", fps, ping, queue}, cause);
    else if (GameManager::IsOnline())
        SendFacts("race_league_disconnected", {"rank", "track_id", "kart_id", "reason", fps, ping, queue}, cause);
}

void AnalyticsManager::SendFunnelStep(const std::string& step, const Json& more) {
    Json parameters = Json::Object({{"tutorial_step", step}});
    for (const auto& [key, value] : more.Members())
        parameters.Set(key, value);
    LogEvent("ftue_funnel", parameters);
}

void AnalyticsManager::FirstChestTapped() {
    SendFunnelStep("tap_chest");
}

/// What a new player does, step by step, and the lessons.
void AnalyticsManager::ReportFirstTime() {
    const std::pair<Event<>*, const char*> steps[] = {
        {&SteeringTutorialHelper::OnSteeringTutorialOpened, "steering_tutorial_opened"},
        {&SteeringTutorialHelper::OnSteeringTutorialClosed, "steering_tutorial_closed"},
        {&WeaponTutorialHelper::OnTutorialOpened, "weapon_tutorial_opened"},
        {&WeaponTutorialHelper::OnTutorialClosed, "weapon_tutorial_closed"},
        {&CharacterSelectionPopupHelper::DriverChosen, "choose_driver"},
        {&ResultsController::NamePopUpShown, "name_popup_shown"},
        {&PopupController::DriverNameEntered, "enter_driver_name"}};
    for (const auto& [trigger, step] : steps)
        When(*trigger, [this, step] { SendFunnelStep(step); });

    const std::tuple<Event<std::string>*, const char*, const char*> stepsWithText[] = {
        {&CharacterSelectionController::CharacterAppearanceChanged, "character_appearance_changed",
         "appearance_option"},
        {&WeaponController::CollectCrate, "collect_crate", "powerup_type"},
        {&WeaponController::PowerUpActivated, "activate_powerup", "powerup_type"},
        {&LapCheck::CrossedCheckpoint, "crossed_checkpoint", "checkpoint"}};
    for (const auto& [trigger, step, key] : stepsWithText)
        When(*trigger,
             [this, step, key](const std::string& text) { SendFunnelStep(step, Json::Object({{key, text}})); });
    When(LapCheck::FinishedFirstLap,
         [this](float time) { SendFunnelStep("finished_first_lap", Json::Object({{"laptime", time}})); });

    const std::tuple<Event<>*, Event<>*, const char*> lessons[] = {
        {&SteeringTutorialHelper::OnSteeringTutorialOpened, &SteeringTutorialHelper::OnSteeringTutorialClosed,
         "STEERING"},
        {&SteeringTutorialHelper::OnDriftTutorialOpened, &SteeringTutorialHelper::OnDriftTutorialClosed, "DRIFTING"},
        {&StartBoostTutorial::OnStartBoostTutorialOpened, &StartBoostTutorial::OnStartBoostTutorialClosed,
         "STARTBOOST"},
        {&LightningTutorial::OnLightningChargeTutorialOpened, &LightningTutorial::OnLightningChargeTutorialClosed,
         "LIGHTNING"},
        {&WeaponTutorialHelper::OnTutorialOpened, &WeaponTutorialHelper::OnTutorialClosed, "WEAPON"}};
    for (const auto& [opened, closed, id] : lessons) {
        const Json parameters = Json::Object({{"tutorial_id", id}});
        When(*opened, [parameters] { LogEvent("tutorial_begin", parameters); });
        When(*closed, [parameters] { LogEvent("tutorial_complete", parameters); });
    }
    Report(TutorialHelper::OnGameTutorialOpened, "tutorial_begin", {"tutorial_id"});
    Report(TutorialHelper::OnGameTutorialClosed, "tutorial_complete", {"tutorial_id"});
    Report(MenuTutorialController::OnMenuTutorialOpened, "tutorial_menu_begin", {"tutorial_id"});
    Report(MenuTutorialController::OnMenuTutorialClosed, "tutorial_menu_complete", {"tutorial_id"});
    Report(CharacterSelectionPopupHelper::OnCharacterSelectionConfirmed, "character_tutorial_selected",
           {"character_id"});
    Report(TutorialCustomizationGenerator::OnCharacterSelectionConfirmed, "character_tutorial_selected",
           {"character_id"});
}

void AnalyticsManager::SendDownloadStep(const std::string& step) {
    const AssetDownloadManager& download = *AssetDownloadManager::Instance();
    LogEvent("play_asset_delivery_funnel",
             Json::Object({{"step", step},
                           {"new_player", Startup::IsFirstSession() ? "yes" : "no"},
                           {"download_time", std::round(download.DownloadTimer() * 100) / 100},
                           {"retry_count", download.RetryCount()}}));
}

void AnalyticsManager::ReportStart() {
    When(Scenes::loaded,
         [](const Scene& scene) { LogEvent("scene_loaded", Json::Object({{"scene_name", scene.name}})); });
    Report(ConsentPopupHelper::OnPrivacyPolicyAccepted, "privacy_policy_accept");
    Report(LocalNotificationSender::OnOpenedAppFromLocalNotification, "local_notification_open", {"notification_id"});
    for (Event<std::string>* step : {&AssetDownloadManager::PADFunnelStep, &AssetDownloadPopup::PADFunnelStep})
        When(*step, [this](const std::string& name) { SendDownloadStep(name); });
    Report(StartupLoadingController::OnHandleDownloadingAssetsPopup, "handle_asset_download");
    When(StartupLoadingController::OnCrossPromotionInstall, [](const StartupLoadingController::Conversion& install) {
        LogEvent("on_cross_promotion_install", Json::Object({{"click_time", install.clickTime},
                                                             {"install_time", install.installTime},
                                                             {"media_source", install.mediaSource},
                                                             {"campaign", install.campaign},
                                                             {"http_referrer", install.httpReferrer},
                                                             {"is_first_session", install.isFirstSession}}));
    });
    When(StartupLoadingController::OnInstallDeepLinkRewardClaimed,
         [](const std::string& key, const std::string& value) {
             LogEvent("reward_claimed",
                      Json::Object({{"reward_source", "deeplink"}, {"reward_type", key}, {"reward_id", value}}));
         });
    Report(ABTestManager::OnTestSegmentAssigned, "segment_assigned", {"test_name", "segment"});
    Report(ABTestManager::OnTestSegmentAssignFailed, "segment_assign_failed", {"test_name"});
}

void AnalyticsManager::ReportEconomy() {
    Report(ChestOpenMenuController::OnChestCollected, "chest_collected", {"chest_id", timePlayed});
    Report(ChestOpenMenuController::OnCustomizationUnlocked, "customization_unlocked", {"type", "name"});
    Report(ChestSlotManager::OnOpenEarlyChest, "chest_early_collected", {"cost"});
    Report(KartUnlockMenuController::OnKartUnlocked, "vehicle_unlocked", {"vehicle_id", "time_played_s", timePlayed});
    Report(UpgradeMenuController::OnPartUpgraded, "part_upgraded", {"part_id", "cost_coins", "cost_parts", timePlayed});
    Report(KartSkinMenuController::OnKartCustomizationChanged, "kart_customized", {"kart", "skin", "trail", "decal"});
    Report(ZestPassManager::LogZestPassTierAndSeason, "zest_pass_progression",
           {"zest_pass_tier", "zest_pass_season", "zest_pass_premium"});
    When(LeagueManager::OnLeagueUp, [](int rank) {
        LogEvent("league_rank_up", Json::Object({{"rank", rank}}));
        if (const std::string league = LeagueWord(rank); !league.empty())
            LogEvent("league_rank_up_" + league);
    });
}

void AnalyticsManager::ReportPurchases() {
    When(ShopController::OnPurchasedItem, [this](const auto& item, const std::string& currency) {
        SendFacts("shop_item_purchased", {timePlayed},
                  Json::Object({{"item_id", item.itemID}, {"currency", currency}, {"cost", item.priceValue}}));
    });
    Report(OfferController::OnOfferViewed, "offer_viewed", {"offer_id", "product_id"});
    for (auto* viewed : {&OfferController::OnDualOfferViewed, &KartSegmentOfferController::OnDualOfferViewed})
        Report(*viewed, "offer_viewed", {"offer_id1", "offer_id2", "product_id1", "product_id2"});
    for (auto* clicked : {&OfferController::OnOfferClicked, &KartSegmentOfferController::OnOfferClicked})
        Report(*clicked, "offer_clicked", {"offer_id", "product_id"});
    for (auto* purchased : {&OfferController::OnOfferPurchased, &KartSegmentOfferController::OnOfferPurchased})
        Report(*purchased, "offer_purchased", {"offer_id", "product_id"});

    When(Purchaser::OnBeginPurchase, [this](const StoreProduct& product) {
        SendPurchase("in_app_purchase_begin", "in_app_purchase_begin", product);
    });
    When(Purchaser::OnSuccessfulPurchase, [this](const StoreProduct& product) {
        if (const std::string special = SendPurchase("in_app_purchase_internal", "in_app_purchase", product);
            !special.empty())
            LogAttributionEvent(special);
    });
    When(Purchaser::OnPreRegistrationRewardClaimed, [](const std::string& product) {
        LogEvent("pre_registration_reward_claimed", Json::Object({{"id", product}, {"currency", "iap"}}));
    });
}

/// Two kinds of products have an event of their own, which follows. Gives its name.
std::string AnalyticsManager::SendPurchase(const std::string& name, const std::string& specialName,
                                           const StoreProduct& product) {
    const Json parameters =
        Json::Object({{"id", product.id}, {"currency", product.isoCurrency}, {"price", product.localPrice.ToDouble()}});
    SendFacts(name, {timePlayed}, parameters);
    for (const auto& [beginning, ending] : {std::pair(Purchaser::ZestPassProductId, "_zestpass"),
                                            std::pair("com.orvalis.vantor_bundle_starter", "_starter_bundle")})
        if (product.id.starts_with(beginning)) {
            SendFacts(specialName + ending, {timePlayed}, parameters);
            return specialName + ending;
        }
    return {};
}

void AnalyticsManager::ReportTeamsAndFriends() {
    for (Event<std::string>* created : {&CreateClanPopup::OnClanCreated, &ClanCreateMenuController::OnClanCreated})
        Report(*created, "team_created", {"team_id"});
    for (Event<std::string>* joined :
         {&ClanProfileMenuController::OnClanJoined, &ClanInviteItem::OnClanJoined, &ClanManager::OnClanJoined})
        Report(*joined, "team_joined", {"team_id"});
    Report(LeaveClanPopupHelper::OnClanLeft, "team_left");
    Report(ClanMenuController::OnClanRewardClaimed, "team_reward_claimed", {"team_id"});
    When(ClanManager::OnPartDonated, [](const PartRequest& request, int) {
        LogEvent("team_part_donate", Json::Object({{"team_id", ClanName()}, {"part_id", request.PartId}}));
    });
    When(PartRequestPopup::OnPartRequested, [](const PartRequest& request) {
        LogEvent("team_part_request", Json::Object({{"team_id", ClanName()}, {"part_id", request.PartId}}));
    });
    Report(ProfileMenuController::OnKickedFromClan, "team_kicked");

    Report(FriendManager::AddedFriendFromDynamicLink, "friend_added_from_dynamic_link");
    Report(FriendContainerHelper::OnFriendRequestAccepted, "friend_request_accepted");
    for (Event<>* sent : {&FriendsPopupController::OnFriendRequestSent, &ProfileMenuController::OnFriendRequestSent})
        Report(*sent, "friend_request_sent");
    for (Event<>* removed : {&FriendContainerHelper::OnFriendRemoved, &ProfileMenuController::OnFriendRemoved})
        Report(*removed, "friend_removed");
}
