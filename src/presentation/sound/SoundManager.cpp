/*
 * Plays one-shot sounds by id and ties events of menus, shop and race to them. OnAwake builds the
 * lookup from the described items and then subscribes, either through PlayOn, where an event maps
 * to one fixed sound, or to a handler that decides first. The static functions go through the
 * instance, and sounds end up in Play, which looks up the clip and applies the volume. Bumps and
 * landings keep times between calls to thin out dense bursts.
 */
#include "presentation/sound/SoundManager.h"

#include "core/widgets/AnimatedButton.h"
#include "core/widgets/FlyIn.h"
#include "economy/opening/ChestOpenMenuController.h"
#include "economy/shop/ShopController.h"
#include "economy/slots/ChestSlotVisualHelper.h"
#include "engine/audio/AudioSource.h"
#include "engine/describe/Description.h"
#include "engine/interface/controls/Slider.h"
#include "engine/interface/controls/Toggle.h"
#include "engine/time/Time.h"
#include "garage/panels/KartUnlockMenuController.h"
#include "garage/panels/UpgradeKartPopupHelper.h"
#include "garage/parts/UpgradeMenuController.h"
#include "kart/physics/KartCollisionManager.h"
#include "kart/physics/KartPhysicsController.h"
#include "net/game/MultiplayerCar.h"
#include "race/core/LapCheck.h"
#include "services/store/Purchaser.h"

void SoundManager::SoundItem::Describe(Description<SoundItem>& d) {
    d.Field("soundID", &SoundItem::soundID);
    d.Field("clip", &SoundItem::clip);
}

void SoundManager::Describe(Description<SoundManager>& d) {
    d.Field("soundVolume", &SoundManager::soundVolume);
    d.Field("soundItems", &SoundManager::soundItems);
    d.Field("sound2D", &SoundManager::sound2D);
    d.Field("sound3D", &SoundManager::sound3D);
}

void SoundManager::PlaySound2D(std::string_view soundID) {
    if (const Ref<SoundManager>& manager = Instance())
        manager->Play(soundID, *manager->sound2D);
}

void SoundManager::PlaySound3D(std::string_view soundID, Vec3 position) {
    if (const Ref<SoundManager>& manager = Instance()) {
        // One source serves all placed sounds, so it is moved before each of them.
        manager->sound3D->transform->SetPosition(position);
        manager->Play(soundID, *manager->sound3D);
    }
}

float SoundManager::GetVolume() {
    return Instance() ? masterVolume * Instance()->soundVolume : 0;
}

// A sound 25 metres away keeps 75% of the volume; beyond 100 metres the clamp holds it at 0.
float SoundManager::GetVolumeWithDistance(Vec3 soundPosition, Vec3 playerPosition) {
    constexpr float silentDistance = 100;
    return (1 - Clamp01(Distance(soundPosition, playerPosition) / silentDistance)) * GetVolume();
}

// Accepts events of any signature and drops their arguments. The lambda keeps only the pointer to
// the id, so pass a literal or something else that outlives the subscription.
template<class... Arguments>
void SoundManager::PlayOn(Event<Arguments...>& event, const char* soundID) {
    event.Add(this, [soundID](const Arguments&...) { PlaySound2D(soundID); });
}

void SoundManager::OnAwake() {
    // On a duplicate id the first clip stays and the later one is only logged.
    for (const SoundItem& item : soundItems)
        if (!soundItemsDict.emplace(item.soundID, item.clip).second)
            Log::Error(fmt::format("two sounds have the id {}", item.soundID));
    PlayOn(AnimatedButton::OnButtonClick, "BUTTON_CLICK1");
    PlayOn(Slider::clicked, "SLIDER");
    Toggle::turned.Add(this, &SoundManager::OnToggle);
    FlyIn::landed.Add(this, &SoundManager::OnLanding);
    PlayOn(ChestSlotVisualHelper::onChestLanded, "CHEST_LAND");
    PlayOn(ChestOpenMenuController::onChestDrop, "CHEST_DROP");
    PlayOn(ChestOpenMenuController::onChestOpen, "CHEST_OPEN");
    PlayOn(ChestOpenMenuController::onChestItemReceived, "CHEST_ITEM_RECEIVED");
    PlayOn(KartUnlockMenuController::OnKartUnlocked, "CHEST_ITEM_RECEIVED");
    PlayOn(ShopController::OnPurchasedItem, "CHEST_ITEM_RECEIVED");
    PlayOn(Purchaser::OnSuccessfulPurchase, "CHEST_ITEM_RECEIVED");
    PlayOn(UpgradeMenuController::OnPartUpgraded, "KART_UPGRADE");
    PlayOn(UpgradeKartPopupHelper::OnKartUpgraded, "KART_UPGRADE");
    LapCheck::OnPlayerFinished.Add(this, &SoundManager::OnPlayerFinished);
    KartPhysicsController::OnWallCollision.Add(this, &SoundManager::OnWallCollision);
    KartCollisionManager::OnCurrentPlayerCollision.Add(this, &SoundManager::OnBump);
}

// There is nothing to update, since Play asks GetVolume anew for each sound.
void SoundManager::OnVolumeChanged() {
    Log::Info("sound volume changed");
}

// The map's transparent comparison lets a string_view be looked up without building a string. An
// unknown id is logged and plays nothing.
void SoundManager::Play(std::string_view soundID, AudioSource& source, float pitch) const {
    if (const auto found = soundItemsDict.find(soundID); found != soundItemsDict.end())
        source.PlayOnce(found->second, GetVolume(), pitch);
    else
        Log::Error(fmt::format("cannot play sound {}", soundID));
}

void SoundManager::OnPlayerFinished(Ref<LapCheck> lapCheck) {
    if (!lapCheck->IsMe())
        return;
    PlaySound2D("RACE_FINISHED");
    if (lapCheck->IsOnPodium())
        PlaySound2D("CHEER");
}

void SoundManager::OnWallCollision(Ref<KartPhysicsController> kart, const Contact&) {
    // The event also reports other karts, whose wall hits stay silent.
    if (MultiplayerCar::localPlayer && MultiplayerCar::localPlayer->object == kart->object)
        OnBump();
}

void SoundManager::OnBump() {
    // Karts that rub along each other, or along a wall, touch anew in step after step.
    constexpr double pause = 0.35;
    // Touches within the pause don't prolong it, so steady rubbing is heard about every 0.35
    // seconds. Walls and karts share this one pause.
    if (Time::Now() < nextBumpTime)
        return;
    nextBumpTime = Time::Now() + pause;
    PlaySound2D("BUMP");
}

/// What flies into a counter: a dozen in half a second are heard as one run that rises.
void SoundManager::OnLanding() {
    constexpr double leastGap = 0.06, longestGap = 0.5;
    constexpr std::array semitones{0, 2, 4, 7, 9, 12, 14, 16};
    const double gap = Time::Now() - lastLandingTime;
    // Returns before storing the time, so gaps add up until one is long enough: with landings
    // 0.045 seconds apart, every second one sounds.
    if (gap < leastGap)
        return;
    lastLandingTime = Time::Now();
    // Each landing within half a second climbs one step and stays on the last; a longer gap starts
    // again at the first.
    landingsInRow = gap < longestGap ? std::min<int>(landingsInRow + 1, semitones.size() - 1) : 0;
    // Twelve semitones double the pitch: step 7 gives about 1.5, step 12 gives 2.
    Play("LANDING", *sound2D, std::exp2(semitones[landingsInRow] / 12.0f));
}

void SoundManager::OnToggle(const Toggle& toggle) {
    // A toggle in a group sounds like a tab whether it was turned on or off.
    PlaySound2D(toggle.Group() ? "TAB" : toggle.IsOn() ? "SWITCH_ON" : "SWITCH_OFF");
}
