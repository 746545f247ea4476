#include "race/results/ResultItemHelper.h"

#include "backend/data/Currency.h"
#include "backend/data/Shared.h"
#include "backend/player/PlayerDataHelper.h"
#include "backend/player/User.h"
#include "core/JsonExtensions.h"
#include "engine/assets/Theme.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "matchmaking/MatchmakingHelper.h"
#include "net/room/Player.h"
#include "net/transport/NetUtils.h"
#include "presentation/emotes/EmoteBubble.h"
#include "progression/events/EventManager.h"
#include "race/results/RaceResult.h"
#include "social/profile/NameColorer.h"

#include <algorithm>

namespace {

constexpr int podiumPlaces = 3;

int PassTokensFor(const RaceResult& result) {
    const SharedData& shared = Shared::sharedData();
    const std::vector<int>& byPlacement = shared.ZestPassData.TokensPerPlacement;
    if (!shared.ZestPassData.ZestPassEnabled || byPlacement.empty() || !result.HasFinished())
        return 0;

    int tokens = byPlacement[Clamp(result.Placement, 1, static_cast<int>(byPlacement.size())) - 1];
    const auto* event =
        shared.Events.TryGetEventCurrencyMultiplier(EventManager::CurrentEvent(), Currency::passAllowance);
    if (event && event->ChangeMultiplier > 0)
        tokens *= event->ChangeMultiplier;
    if (result.Player->IsMe && !User::Me()->ZestPassActive)
        tokens = std::min(tokens, User::CachedZestPassFreeTokens);
    return tokens;
}

} // namespace

void ResultItemHelper::Describe(Description<ResultItemHelper>& d) {
    d.Field("moveRoot", &ResultItemHelper::moveRoot);
    d.Field("playerBackground", &ResultItemHelper::playerBackground);
    d.Field("otherPlayerBackground", &ResultItemHelper::otherPlayerBackground);
    d.Field("positionImage", &ResultItemHelper::positionImage);
    d.Field("positionSprites", &ResultItemHelper::positionSprites);
    d.Field("position", &ResultItemHelper::position);
    d.Field("name", &ResultItemHelper::name);
    d.Field("time", &ResultItemHelper::time);
    d.Field("lapTimes", &ResultItemHelper::lapTimes);
    d.Field("levelText", &ResultItemHelper::levelText);
    d.Field("nameColorer", &ResultItemHelper::nameColorer);
    d.Field("kartImage", &ResultItemHelper::kartImage);
    d.Field("emoteBubble", &ResultItemHelper::emoteBubble);
    d.Field("rankRoot", &ResultItemHelper::rankRoot);
    d.Field("chestContainer", &ResultItemHelper::chestContainer);
    d.Field("rankText", &ResultItemHelper::rankText);
    d.Field("deltaText", &ResultItemHelper::deltaText);
    d.Field("passTokensGainedText", &ResultItemHelper::passTokensGainedText);
}

void ResultItemHelper::SetData(const RaceResult& result) {
    const bool isRanked = MatchmakingHelper::IsRankedGame();
    ShowTimes(result);
    positionImage->SetSprite(positionSprites.at(Clamp(result.Placement, 1, podiumPlaces + 1) - 1));
    chestContainer->SetActive(isRanked && result.HasFinished() && result.Placement <= podiumPlaces &&
                              !result.isChestWithheld);
    try {
        ShowDriver(*result.Player);
    } catch (const std::exception&) {
        Log::CaughtException("the record of " + result.Player->ToString());
        name->SetText("ERROR");
    }
    rankRoot->SetActive(isRanked);
    if (isRanked)
        ShowRankChange(result);
}

void ResultItemHelper::ShowTimes(const RaceResult& result) {
    if (!result.HasFinished()) {
        position->SetText("-");
        time->SetText(Texts::Of(result.TotalTime < 0 ? "UI_DISCONNECTED" : "UI_NOT_FINISHED"));
        lapTimes->SetText(time->GetText());
        return;
    }
    std::string laps;
    for (const float lap : result.LapTimes)
        laps += (laps.empty() ? "" : ", ") + NetUtils::HumanTime(lap);
    position->SetText(std::to_string(result.Placement) + ".");
    time->SetText(NetUtils::HumanTime(result.TotalTime));
    lapTimes->SetText(laps);
}

void ResultItemHelper::ShowDriver(const Player& player) {
    playerBackground->SetActive(player.IsMe);
    otherPlayerBackground->SetActive(!player.IsMe);
    name->SetText(player.Username());
    nameColorer->RefreshColor(*player.User);

    const Json* kart = player.User->UserData.Find("KART");
    const int level = JsonExtensions::GetValue<int>(kart, "LEVEL");
    if (level <= 0)
        Log::Info("Kart level zero or negative: " + std::to_string(level));
    levelText->SetText(std::to_string(std::max(level, 1)));
    kartImage->SetSprite(KartManager::Instance()->GetKartDef(PlayerDataHelper::LoadKartID(kart))->kartIcon);
}

void ResultItemHelper::ShowRankChange(const RaceResult& result) {
    const int delta = result.DeltaSkillRating;
    rankText->SetText(std::to_string(result.OriginalSkillRating));
    deltaText->SetText((delta > 0 ? "+" : "") + std::to_string(delta));
    deltaText->SetColor(Theme::ColorOf(delta == 0 ? "White" : delta > 0 ? "Green" : "Coral"));

    const int tokens = PassTokensFor(result);
    passTokensGainedText->object->Parent()->SetActive(tokens > 0);
    passTokensGainedText->SetText(std::to_string(tokens));
}
