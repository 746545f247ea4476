/*
 * Keeps the player's chosen emotes and carries emotes between the players of a race. The selection
 * is loaded when the account switches, changed slot by slot, and written back by
 * SaveSelectedEmotes. DoVanityAction sends an emote as a relay and hands the same message to
 * OnDataReceived, so the player's own emotes and those of others reach the listeners of
 * OnVanityActionReceived by one path. Bots skip the network: theirs are raised on this device
 * after a short wait.
 */
#include "presentation/emotes/VanityActionManager.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "engine/base/Random.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/documents/Settings.h"
#include "engine/time/Time.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "progression/career/FtueCupController.h"
#include "race/core/RaceController.h"
#include "ui/settings/SettingsManager.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

// In seconds, for each bot by itself.
constexpr double botEmoteCooldown = 10;
constexpr float chanceToJoinIn = 0.05f;
constexpr std::size_t defaultEmoteCount = 4;
constexpr std::string_view selectedEmotesKey = "selected-emotes";
constexpr std::string_view vanityMessagePrefix = "vanity";

/// What follows the prefix in a relay, as JSON.
struct VanityMessage {
    static void Describe(Description<VanityMessage>& d) {
        // These names are the keys of the JSON, so devices in one room have to agree on them.
        d.Field("Type", &VanityMessage::Type);
        d.Field("Index", &VanityMessage::Index);
        d.Field("PlayerId", &VanityMessage::PlayerId);
    }

    int Type = static_cast<int>(VanityType::EMOTE);
    // A position in vanityActions, so the list needs the same order on every device.
    int Index = 0;
    std::uint32_t PlayerId = 0;
};

std::optional<VanityMessage> ReadVanityMessage(std::string_view text) {
    try {
        // The text comes from another device, so whatever fails to parse becomes an empty result
        // instead of an exception.
        return Read<VanityMessage>(Json::ParseOrThrow(text));
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

bool IsTimeForBotEmotes() {
    const Ref<RaceController>& race = RaceController::Instance();
    const int lesson = FtueCupController::Instance()->GetFtueCupRaceIndex();
    // Bots also emote where there is no race at all. Race indices 0 to 2 of the cup keep them
    // quiet; a negative index or 3 and up doesn't.
    return (!race || race->raceState == RaceState::RACE) && (lesson < 0 || lesson > 2);
}

// The parameters are taken by value because the routine goes on after its caller has returned.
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

void VanityActionManager::OnEnable() {
    Backend::OnAccountSwitched.Add(this, &VanityActionManager::LoadSelectedEmotes);
    GameHelper::OnDataReceived.Add(this, &VanityActionManager::OnDataReceived);
}

void VanityActionManager::OnDisable() {
    Backend::OnAccountSwitched.Remove(this, &VanityActionManager::LoadSelectedEmotes);
    GameHelper::OnDataReceived.Remove(this, &VanityActionManager::OnDataReceived);
}

Ref<VanityAction> VanityActionManager::GetEmoteDef(int index) const {
    // The index can come from the network, so one outside the list gives null.
    return index >= 0 && index < std::ssize(vanityActions) ? vanityActions[index] : nullptr;
}

Ref<VanityAction> VanityActionManager::GetEmoteDef(std::string_view id) const {
    const auto found = std::ranges::find_if(vanityActions, [&](auto& action) { return action->Id == id; });
    return found == vanityActions.end() ? nullptr : *found;
}

std::vector<std::string> VanityActionManager::DefaultEmotes() const {
    std::vector<std::string> ids;
    for (const Ref<VanityAction>& action : vanityActions)
        if (action->AlwaysUnlocked && ids.size() < defaultEmoteCount)
            ids.push_back(action->Id);
    return ids;
}

std::vector<std::string> VanityActionManager::GetUnlockedEmotes() const {
    std::vector<std::string> ids = DefaultEmotes();
    // Without a user, the defaults are all there is.
    if (User::Me())
        ids.insert(ids.end(), User::Me()->Emotes.begin(), User::Me()->Emotes.end());
    return ids;
}

void VanityActionManager::SetEmoteForSlot(int slot, std::string_view id) {
    // Places skipped over become empty: slot 5 in a list of three makes it six long, with 3 and 4
    // empty. A negative slot makes `at` throw.
    if (slot >= std::ssize(cachedEmotes))
        cachedEmotes.resize(slot + 1);
    cachedEmotes.at(slot) = GetEmoteDef(id);
}

void VanityActionManager::LoadSelectedEmotes() {
    const std::string stored = Settings::Text(selectedEmotesKey, fmt::to_string(fmt::join(DefaultEmotes(), ",")));
    cachedEmotes.clear();
    // An id that no emote has leaves an empty slot, so those after it don't move up. The comma
    // separates, so no id may contain one.
    for (const std::string_view id : Split(stored, ','))
        cachedEmotes.push_back(GetEmoteDef(id));
}

void VanityActionManager::SaveSelectedEmotes() const {
    std::vector<std::string> ids;
    for (const Ref<VanityAction>& action : cachedEmotes)
        ids.push_back(action ? action->Id : "");
    Settings::Set(selectedEmotesKey, fmt::to_string(fmt::join(ids, ",")));
    Settings::Save();
}

void VanityActionManager::DoVanityAction(const Ref<VanityAction>& action) {
    const VanityMessage sent{.Type = static_cast<int>(action->ActionType),
                             .Index =
                                 static_cast<int>(std::ranges::find(vanityActions, action) - vanityActions.begin()),
                             .PlayerId = GameHelper::Instance()->GetPlayer()->ID};
    const Message relay = Message::Relay(ToBytes(std::string(vanityMessagePrefix) + Write(sent).Text()));
    GameHelper::Instance()->Send(relay);
    OnVanityActionSent.Raise(action, sent.PlayerId);
    // The player's own emote passes the same checks, so it isn't shown either when the setting is
    // off.
    OnDataReceived(relay);
}

void VanityActionManager::OnDataReceived(const Message& message) {
    const std::string_view payload = AsText(message.Data);
    // Other relays come through here as well, and the prefix tells them apart.
    if (!message.IsRelay() || !payload.starts_with(vanityMessagePrefix) || !CanShowEmotes())
        return;
    const std::optional<VanityMessage> received = ReadVanityMessage(payload.substr(vanityMessagePrefix.size()));
    const Ref<VanityAction> action = received ? GetEmoteDef(received->Index) : nullptr;
    // Without a readable message `action` is null, so `received` is read only where it holds
    // something.
    if (!action || static_cast<int>(action->ActionType) != received->Type) {
        Log::Warning("Another player's emote is dropped: this version doesn't know it");
        return;
    }
    OnVanityActionReceived.Raise(action, received->PlayerId);
}

void VanityActionManager::DoBotVanityAction(BotEmoteEvent event, std::uint32_t playerID, float chance) {
    const auto answer = std::ranges::find(botEmoteEventChanceReferences, event, &BotEmoteReference::BotEmoteEvent);
    if (answer == botEmoteEventChanceReferences.end() || answer->VanityActions.empty() || !IsTimeForBotEmotes())
        return;

    const int drawn = Random::looks.Int(0, static_cast<int>(answer->VanityActions.size()));
    // A chance of zero or less stands for the one set with the event.
    if (!TryBotEmote(answer->VanityActions[drawn], playerID, chance > 0 ? chance : answer->Chance))
        return;
    for (const std::shared_ptr<Player>& member : GameHelper::Instance()->GetCurrentRoomPlayers())
        if (member->IsBot)
            DoBotVanityAction(event, member->ID, chanceToJoinIn);
}

void VanityActionManager::DoBotVanityAction(const Ref<VanityAction>& action, std::uint32_t playerID, float chance) {
    // A given emote is tried without regard to the state of the race, and no other bot joins in.
    TryBotEmote(action, playerID, chance);
}

bool VanityActionManager::TryBotEmote(const Ref<VanityAction>& action, std::uint32_t playerID, float chance) {
    // The player of this device never emotes as a bot. A failed draw leaves no time behind, so the
    // next event may try again at once.
    if (playerID == GameHelper::Instance()->GetPlayer()->ID || !CanShowEmotes() || Random::looks.Float() >= chance)
        return false;
    const auto last = botEmoteCastTimes.find(playerID);
    if (last != botEmoteCastTimes.end() && Time::Now() - last->second < botEmoteCooldown)
        return false;

    // The time is that of the decision, not of the showing. Two decisions ten seconds apart, with
    // waits of 3 and 0.5 seconds, are seen 7.5 seconds apart.
    botEmoteCastTimes[playerID] = Time::Now();
    Start(ShowAfterThinking(action, playerID));
    return true;
}
