#include "presentation/emotes/VanityActionManager.h"

#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/time/Time.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "progression/career/FtueCupController.h"
#include "race/core/RaceController.h"
#include "ui/settings/SettingsManager.h"

#include <algorithm>

namespace {

constexpr double botEmoteCooldown = 10;
constexpr float chanceToJoinIn = 0.05f;

bool IsTimeForBotEmotes() {
    const Ref<RaceController>& race = RaceController::Instance();
    const int lesson = FtueCupController::Instance()->GetFtueCupRaceIndex();
    return (!race || race->raceState == RaceState::RACE) && (lesson < 0 || lesson > 2);
}

Routine ShowAfterThinking(Ref<VanityAction> action, std::uint32_t playerID) {
    co_await Seconds(Random::looks.Float(0.5f, 3));
    VanityActionManager::OnVanityActionReceived.Raise(action, playerID);
}

} // namespace

void BotEmoteReference::Describe(Description<BotEmoteReference>& d) {
    d.Field("BotEmoteEvent", &BotEmoteReference::BotEmoteEvent);
    d.Field("VanityActions", &BotEmoteReference::VanityActions);
    d.Field("Chance", &BotEmoteReference::Chance);
}

void VanityActionManager::Describe(Description<VanityActionManager>& d) {
    d.Field("vanityActions", &VanityActionManager::vanityActions);
    d.Field("botEmoteEventChanceReferences", &VanityActionManager::botEmoteEventChanceReferences);
}

bool VanityActionManager::CanShowEmotes() {
    const Setting* setting = SettingsManager::GetSetting("SHOW_EMOTES");
    return setting && setting->ToggleValue();
}

void VanityActionManager::DoVanityAction(const Ref<VanityAction>& action) {
    const std::uint32_t playerID = GameHelper::Instance()->GetPlayer()->ID;
    OnVanityActionSent.Raise(action, playerID);
    if (CanShowEmotes())
        OnVanityActionReceived.Raise(action, playerID);
}

void VanityActionManager::DoBotVanityAction(BotEmoteEvent event, std::uint32_t playerID, float chance) {
    const auto answer = std::ranges::find(botEmoteEventChanceReferences, event, &BotEmoteReference::BotEmoteEvent);
    if (answer == botEmoteEventChanceReferences.end() || answer->VanityActions.empty() || !IsTimeForBotEmotes())
        return;

    const int drawn = Random::looks.Int(0, static_cast<int>(answer->VanityActions.size()));
    if (!TryBotEmote(answer->VanityActions[drawn], playerID, chance > 0 ? chance : answer->Chance))
        return;
    for (const std::shared_ptr<Player>& member : GameHelper::Instance()->GetCurrentRoomPlayers())
        if (member->IsBot)
            DoBotVanityAction(event, member->ID, chanceToJoinIn);
}

void VanityActionManager::DoBotVanityAction(const Ref<VanityAction>& action, std::uint32_t playerID, float chance) {
    TryBotEmote(action, playerID, chance);
}

bool VanityActionManager::TryBotEmote(const Ref<VanityAction>& action, std::uint32_t playerID, float chance) {
    if (playerID == GameHelper::Instance()->GetPlayer()->ID || !CanShowEmotes() || Random::looks.Float() >= chance)
        return false;
    const auto last = botEmoteCastTimes.find(playerID);
    if (last != botEmoteCastTimes.end() && Time::Now() - last->second < botEmoteCooldown)
        return false;

    botEmoteCastTimes[playerID] = Time::Now();
    Start(ShowAfterThinking(action, playerID));
    return true;
}
