/*
 * Turns a pressed gesture button into a gesture on this device and on the others. MenuEmoteButtons
 * calls ShowEmoteLocal, which plays it on the player's own figure and sends the id; a call from
 * another device arrives in ShowEmoteRemote, and both ways meet in PlayEmote. The players and
 * their figures come from SetPlayers, and until then there is nobody to move.
 */
#include "presentation/emotes/EmoteManager.h"

#include "engine/assets/Assets.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Button.h"
#include "engine/render/Camera.h"
#include "matchmaking/MatchmakingHelper.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "presentation/emotes/EmoteController.h"
#include "presentation/emotes/EmoteDef.h"
#include "presentation/emotes/EmoteSelector.h"

namespace {

// Sender and receiver find each other by this text, so it has to be the same on every device.
constexpr const char* emoteCall = "ShowEmoteRemote";

} // namespace

void EmoteManager::Describe(Description<EmoteManager>& d) {
    d.Field("emoteControllerPrefab", &EmoteManager::emoteControllerPrefab);
}

void EmoteManager::OnAwake() {
    emoteDefs = Assets::LoadAll<EmoteDef>("EmoteDefs");
}

void EmoteManager::OnStart() {
    MatchmakingHelper::Instance()->rpcHelper.Hook(this, &EmoteManager::ShowEmoteRemote, emoteCall);
    GameHelper::Instance()->rpcHelper.Hook(this, &EmoteManager::ShowEmoteRemote, emoteCall);
}

void EmoteManager::SetPlayers(std::vector<std::shared_ptr<Player>> shown, std::vector<Ref<SceneObject>> characters,
                              const Ref<Camera>& camera) {
    players = std::move(shown);
    playerCharacters = std::move(characters);
    // Keeps both lists equally long, since the loops below use one index for both. With three
    // players and two figures the third figure is empty, and PlayEmote passes over it.
    playerCharacters.resize(players.size());
    usedCamera = camera;
}

void EmoteManager::ShowEmoteLocal(const EmoteDef& emote) {
    for (std::size_t i = 0; i < players.size(); ++i) {
        if (!players[i] || !players[i]->IsMe)
            continue;
        PlayEmote(playerCharacters[i], emote.emoteID);
        const Message call = RPCHelper::CreateRPC(emoteCall, {players[i]->ID, emote.emoteID});
        MatchmakingHelper::Instance()->Send(call);
        GameHelper::Instance()->Send(call);
    }
}

void EmoteManager::ShowEmoteRemote(const RPCHelper::Arguments& input) {
    // The count is checked before either argument is touched, because the call comes from another
    // device.
    const std::uint32_t* playerID = input.size() < 2 ? nullptr : input[0].As<std::uint32_t>();
    const std::string* emoteID = input.size() < 2 ? nullptr : input[1].As<std::string>();
    if (!playerID || !emoteID) {
        Log::Warning("Another player's gesture is dropped: it doesn't name a player and a gesture");
        return;
    }
    for (std::size_t i = 0; i < players.size(); ++i)
        if (players[i] && players[i]->ID == *playerID)
            PlayEmote(playerCharacters[i], *emoteID);
}

void EmoteManager::PlayEmote(const Ref<SceneObject>& character, std::string_view id) {
    const auto emote = std::ranges::find_if(emoteDefs, [&](const Ref<EmoteDef>& each) { return each->emoteID == id; });
    if (!character || emote == emoteDefs.end())
        return;
    // A bubble made earlier still hangs beneath the character, so a repeated gesture uses it
    // again.
    Ref<EmoteController> bubble = character->InChildren<EmoteController>(Inactive::Include);
    if (!bubble) {
        bubble = CreateFrom(emoteControllerPrefab, character);
        // On the character's layer, the bubble is drawn by the cameras that draw the character.
        bubble->object->SetLayer(character->GetLayer(), true);
    }
    bubble->PlayEmote(*character, **emote, usedCamera);
}

void MenuEmoteButtons::Describe(Description<MenuEmoteButtons>& d) {
    d.Field("emoteOptionPrefab", &MenuEmoteButtons::emoteOptionPrefab);
}

void MenuEmoteButtons::OnStart() {
    // The list is filled in the manager's OnAwake, which has to have run by now.
    for (const Ref<EmoteDef>& emote : EmoteManager::Instance()->EmoteDefs()) {
        EmoteOption& option = *CreateFrom(emoteOptionPrefab, object);
        option.object->name = emote->name;
        option.image->SetSprite(emote->emoteIcon);
        option.button->clicked.Add(option.object, [emote] { EmoteManager::Instance()->ShowEmoteLocal(*emote); });
    }
}
