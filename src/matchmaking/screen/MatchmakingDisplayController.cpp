#include "matchmaking/screen/MatchmakingDisplayController.h"

#include "backend/player/PlayerDataHelper.h"
#include "backend/player/User.h"
#include "core/Extensions.h"
#include "core/Menus.h"
#include "core/actions/ActionHandler.h"
#include "engine/describe/Description.h"
#include "engine/render/Camera.h"
#include "net/game/GameHelper.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/characters/CharacterDef.h"
#include "presentation/emotes/EmoteManager.h"
#include "social/profile/PlayerNameController.h"
#include "ui/menu/MenuStateController.h"

#include <algorithm>

using enum Tessaly::EasingType;

namespace {

/// Until home's screen begins to appear.
constexpr float coverTime = 0.18f;
/// Baking a driver takes most of a frame, so they come one after the other.
constexpr float secondsBetweenArrivals = 0.06f;
/// The hops below are given in fifths of a metre.
constexpr float hop = 0.2f;

Vec3 AtHeight(float hops) {
    return Vec3::up * hops * hop;
}

void DropIn(Tessaly::ActionHandler& actions, const Ref<SceneObject>& driver) {
    constexpr Vec3 stretched{0.7f, 1.5f, 0.7f}, squashed{1.5f, 0.7f, 1.5f};
    driver->transform->SetLocalScale(stretched);
    // First, because a step with a start of its own puts the driver there at once.
    actions.Delay(0.2f)
        ->MoveTo(driver, AtHeight(1), AtHeight(-1), 0.1f, SINE_OUT)
        ->MoveTo(driver, AtHeight(-1), Vec3::zero, 0.2f, SINE_IN);
    driver->transform->SetLocalPosition(AtHeight(30));
    actions.MoveTo(driver, AtHeight(1), 0.2f)
        ->ScaleTo(driver, squashed, 0.1f, SINE_OUT)
        ->ScaleTo(driver, squashed, Vec3::one, 0.2f, SINE_IN);
}

void JumpAway(Tessaly::ActionHandler& actions, const Ref<SceneObject>& driver) {
    constexpr Vec3 stretched{0.3f, 3, 0.3f}, squashed{2, 0.5f, 2};
    actions.ScaleTo(driver, squashed, 0.15f, SINE_OUT)->ScaleTo(driver, squashed, stretched, 0.2f, SINE_IN);
    actions.MoveTo(driver, AtHeight(-1.5f), 0.15f, SINE_OUT)
        ->MoveTo(driver, AtHeight(-1.5f), AtHeight(6), 0.2f, SINE_IN)
        ->MoveTo(driver, AtHeight(6), AtHeight(50), 0.3f)
        ->Destroy(driver);
    // The steps above have put the driver where they begin.
    driver->transform->SetLocalPosition(Vec3::zero);
}

Tessaly::ActionHandler& ClearedActionsOf(const SceneObject& object) {
    Tessaly::ActionHandler& actions = *object.Get<Tessaly::ActionHandler>();
    actions.ClearActions();
    return actions;
}

/// In the race's room; the player at this device stands there from the beginning.
std::vector<std::shared_ptr<Player>> Rivals() {
    GameHelper& game = *GameHelper::Instance();
    std::vector<std::shared_ptr<Player>> rivals;
    if (game.IsMultiplayerRoom())
        std::ranges::copy_if(game.GetCurrentRoomPlayers(), std::back_inserter(rivals),
                             [](const std::shared_ptr<Player>& member) { return !member->IsMe && member->User; });
    return rivals;
}

} // namespace

void MatchmakingDisplayController::Describe(Description<MatchmakingDisplayController>& d) {
    d.Field("displayRoot", &MatchmakingDisplayController::displayRoot, Mark::Required);
    d.Field("displayCamera", &MatchmakingDisplayController::displayCamera, Mark::Required);
    d.Field("spawnPointsRoot", &MatchmakingDisplayController::spawnPointsRoot, Mark::Required);
    d.Field("nameTagTemplate", &MatchmakingDisplayController::nameTagTemplate, Mark::Required);
}

void MatchmakingDisplayController::OnCreate() {
    for (const Ref<SceneObject>& spawnPoint : spawnPointsRoot->Children())
        spots.push_back({spawnPoint});
    displayRoot->SetActive(false);
}

void MatchmakingDisplayController::Open(const std::string&) {
    if (following.Running())
        return;
    ClearedActionsOf(*object);
    displayRoot->SetActive(true);
    ClearCharacters();
    MenuStateController::OnBackButton.Add(this, &MatchmakingDisplayController::OnBackButton);
    following = Start(FollowRoom());
}

void MatchmakingDisplayController::Close() {
    if (!following.Running())
        return;
    Stop(following);
    MenuStateController::OnBackButton.Remove(this, &MatchmakingDisplayController::OnBackButton);
    ClearedActionsOf(*object).Delay(coverTime)->Disable(displayRoot);
}

void MatchmakingDisplayController::OnBackButton(std::string leftState) {
    if (leftState == Menus::matchmaking)
        OnCancelMatchmaking.Raise();
}

Routine MatchmakingDisplayController::FollowRoom() {
    // Stands for the player, who has no place in a room yet.
    const auto me = std::make_shared<Player>(0);
    me->Init();
    SpawnCharacter(me);
    for (;;) {
        co_await RealSeconds(secondsBetweenArrivals);
        // The others know the player's gestures by the id that the room gives.
        me->ID = GameHelper::Instance()->GetPlayer()->ID;
        const std::vector<std::shared_ptr<Player>> rivals = Rivals();
        for (const Spot& spot : std::vector(spots))
            if (spot.player && spot.player != me && !std::ranges::count(rivals, spot.player))
                RemoveCharacter(spot.player);
        const auto isMissing = [&](const auto& rival) { return !std::ranges::count(spots, rival, &Spot::player); };
        if (const auto next = std::ranges::find_if(rivals, isMissing); next != rivals.end())
            SpawnCharacter(*next);
    }
}

void MatchmakingDisplayController::SpawnCharacter(const std::shared_ptr<Player>& player) {
    const auto spot = std::ranges::find(spots, nullptr, &Spot::player);
    if (spot == spots.end())
        return;
    // Whoever is still jumping away from here would be left hanging in the air.
    Extensions::DestroyChildren(*spot->spawnPoint);
    const Ref<CharacterDef> looks = PlayerDataHelper::LoadCharacter(player->User->UserData.Find("CHARACTER"));
    spot->player = player;
    spot->character = CharacterBuilder::Instance()->Build(looks, spot->spawnPoint, false, {.isInGroup = true});
    DropIn(ClearedActionsOf(*spot->spawnPoint), spot->character);
    SceneObject::Create(nameTagTemplate)
        ->Get<PlayerNameController>()
        ->Set(spot->character->transform, player->Username(), player->ID, false, {}, displayCamera, player->User.get());
    TellEmoteManager();
}

void MatchmakingDisplayController::RemoveCharacter(const std::shared_ptr<Player>& player) {
    const auto spot = std::ranges::find(spots, player, &Spot::player);
    if (spot == spots.end())
        return;
    JumpAway(ClearedActionsOf(*spot->spawnPoint), spot->character);
    *spot = {spot->spawnPoint};
    TellEmoteManager();
}

void MatchmakingDisplayController::ClearCharacters() {
    for (Spot& spot : spots) {
        Extensions::DestroyChildren(*spot.spawnPoint);
        spot = {spot.spawnPoint};
    }
}

void MatchmakingDisplayController::TellEmoteManager() const {
    std::vector<std::shared_ptr<Player>> players;
    std::vector<Ref<SceneObject>> characters;
    for (const Spot& spot : spots) {
        if (spot.player) {
            players.push_back(spot.player);
            characters.push_back(spot.character);
        }
    }
    EmoteManager::Instance()->SetPlayers(std::move(players), std::move(characters), displayCamera);
}
