/*
 * Keeps one entry per driver, in order of place, and uses it to bring an emote to the row and the
 * name plate of whoever sent it. AddDriver must fill the entries before GivePlate can index them,
 * and Begin starts the computer drivers' time of interest. The player's own emotes and those
 * received both end in PlayRemoteEmote, which looks the driver up by ID. The player's own also
 * restart the cooldown and give the computer drivers another chance to react.
 */
#include "race/results/ResultsEmotes.h"

#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/interface/Canvas.h"
#include "engine/time/Time.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "presentation/emotes/EmoteBubble.h"
#include "presentation/emotes/EmoteSelector.h"
#include "presentation/emotes/VanityActionManager.h"
#include "race/results/ResultItemHelper.h"
#include "race/results/ResultNameHelper.h"

namespace {

constexpr float emoteSeconds = 6;

} // namespace

void BotEmoteWeight::Describe(Description<BotEmoteWeight>& d) {
    d.Field("VanityAction", &BotEmoteWeight::VanityAction);
    d.Field("Weight", &BotEmoteWeight::Weight);
}

void BotEmoteWeightList::Describe(Description<BotEmoteWeightList>& d) {
    d.Field("Weights", &BotEmoteWeightList::Weights);
    d.Field("TotalWeight", &BotEmoteWeightList::TotalWeight);
}

// Takes a number from 0 up to but not including the total and walks down the weights until it
// falls below zero. With weights 3 and 2 of a total of 10, a 4 leaves 1 and then -1, which picks
// the second; a 7 leaves 2 at the end, so the result is empty.
Ref<VanityAction> BotEmoteWeightList::Draw() const {
    int rest = Random::looks.Int(0, TotalWeight);
    for (const BotEmoteWeight& each : Weights) {
        rest -= each.Weight;
        if (rest < 0)
            return each.VanityAction;
    }
    return {};
}

void ResultsEmotes::Describe(Description<ResultsEmotes>& d) {
    d.Field("emoteRoot", &ResultsEmotes::emoteRoot);
    d.Field("emoteSelectorCanvasGroup", &ResultsEmotes::emoteSelectorCanvasGroup);
    d.Field("emoteCooldown", &ResultsEmotes::emoteCooldown);
    d.Field("botEmoteWeights", &ResultsEmotes::botEmoteWeights);
    d.Field("botEmoteChance", &ResultsEmotes::botEmoteChance);
    d.Field("botEmoteMinTimeInSeconds", &ResultsEmotes::botEmoteMinTimeInSeconds);
    d.Field("botEmoteMaxTimeInSeconds", &ResultsEmotes::botEmoteMaxTimeInSeconds);
}

void ResultsEmotes::OnStart() {
    emoteRoot->SetActive(VanityActionManager::CanShowEmotes());
    EmoteSelector::OnEmoteSelected.Add(this, &ResultsEmotes::PlayLocalEmote);
    VanityActionManager::OnVanityActionReceived.Add(this, &ResultsEmotes::PlayRemoteEmote);
}

void ResultsEmotes::AddDriver(std::shared_ptr<Player> player, Ref<ResultItemHelper> row) {
    drivers.push_back({std::move(player), std::move(row)});
}

void ResultsEmotes::GivePlate(std::size_t place, Ref<ResultNameHelper> plate) {
    drivers.at(place).plate = std::move(plate);
}

void ResultsEmotes::Begin() {
    // The times must be set before the first round, because they start at 0 and DoBotEmotes skips
    // a driver whose time has passed.
    for (Driver& driver : drivers)
        driver.losesInterestAt = Time::Now() + Random::looks.Float(botEmoteMinTimeInSeconds, botEmoteMaxTimeInSeconds);
    DoBotEmotes();
}

void ResultsEmotes::PlayLocalEmote(const Ref<VanityAction>& emote) {
    PlayRemoteEmote(emote, GameHelper::Instance()->GetPlayer()->ID);
    // A cooldown still running is stopped first, or two would write the same alpha.
    cooldown.Stop();
    cooldown = Start(CoolDown());
    DoBotEmotes();
}

void ResultsEmotes::PlayRemoteEmote(const Ref<VanityAction>& emote, std::uint32_t playerID) {
    for (const Driver& driver : drivers) {
        if (driver.player->ID != playerID)
            continue;
        driver.row->emoteBubble->ShowEmote(*emote, emoteSeconds);
        if (driver.plate)
            driver.plate->ShowEmote(*emote, emoteSeconds);
    }
}

void ResultsEmotes::DoBotEmotes() {
    for (std::size_t place = 0; place < drivers.size() && place < botEmoteWeights.size(); ++place) {
        const Driver& driver = drivers[place];
        if (!driver.player->IsBot || Time::Now() >= driver.losesInterestAt)
            continue;
        if (const Ref<VanityAction> emote = botEmoteWeights[place].Draw())
            VanityActionManager::Instance()->DoBotVanityAction(emote, driver.player->ID, botEmoteChance);
    }
}

// The choice fades out in the first second, and in again in the second after the wait.
Routine ResultsEmotes::CoolDown() {
    emoteSelectorCanvasGroup->SetInteractable(false);
    // With a cooldown of 12, alpha is 0.5 at 0.5 seconds, held at 0 by the clamp at 5, and 0.25 at
    // 12.25.
    for (float elapsed = 0; elapsed < emoteCooldown + 1; elapsed += Time::Delta()) {
        emoteSelectorCanvasGroup->alpha = Clamp01(elapsed < emoteCooldown ? 1 - elapsed : elapsed - emoteCooldown);
        co_await NextFrame();
    }
    emoteSelectorCanvasGroup->alpha = 1;
    emoteSelectorCanvasGroup->SetInteractable(true);
}
