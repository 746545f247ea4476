/*
 * Invites the player to the community's Discord server and claims a one-time chest for it.
 * Accepting the popup registers GetDiscordReward for the player's return to the game and then
 * opens the link; on return the handler unhooks itself and starts the claim. The claimed chest in
 * the player's record is what later counts as having joined.
 */
#include "social/community/SocialManager.h"

#include "backend/client/Backend.h"
#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "economy/claims/ChestClaim.h"
#include "engine/device/Device.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/input/Input.h"
#include "engine/program/Program.h"
#include "startup/guards/GameReloadHandler.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

namespace {

constexpr std::string_view shownKey = "popup_discord_shown";
constexpr const char* rewardChest = "discordJoin";

const std::string* CommunityLink() {
    return Shared::sharedData().Links.Find("Discord");
}

} // namespace

bool SocialManager::HasJoinedDiscord() {
    return std::ranges::count(User::Me()->ClaimedChests, rewardChest) > 0;
}

bool SocialManager::CanShowDiscordPopup() {
    if (!CommunityLink() || User::BestSkillRating() < Shared::sharedData().Rank.DiscordPopup || HasJoinedDiscord())
        return false;
    // The stored mark limits it to one showing. Holding D lifts that for developers, but not the
    // conditions above.
    return Settings::Int(shownKey) == 0 || (Program::Options().isForDevelopers && Input::KeyHeld(Key::D));
}

SharedChestDrop SocialManager::GetDiscordJoinReward() {
    const SharedChestType* chest = Shared::GetChestDef(rewardChest);
    // Only the first drop of the first list is looked at; without one, the reward is a default
    // SharedChestDrop.
    const bool hasDrop = chest && !chest->Drops.empty() && !chest->Drops.front().empty();
    return hasDrop ? chest->Drops.front().front() : SharedChestDrop();
}

std::string SocialManager::RewardText() {
    const SharedChestDrop reward = GetDiscordJoinReward();
    // The text names the minimum alone: a min of 50 in coins gives 50 and the coins sprite, and
    // any other type gets the diamonds one.
    return fmt::format("{} <sprite=\"{}\" index=0>", reward.min, reward.typeInfo == "coins" ? "coins" : "diamonds");
}

void SocialManager::ShowDiscordPopup() {
    // Marked before the answer, so a refusal counts as shown too.
    Settings::Set(shownKey, 1);
    Settings::Save();
    const auto onClose = [self = Ref(this)](bool isAccepted) {
        if (!isAccepted || !self)
            return;
        // Beside the browser the game's window stays where it is.
        GameReloadHandler::OnGameForegrounded.Add(&*self, &SocialManager::GetDiscordReward);
        Device::focusRegained.Add(&*self, &SocialManager::GetDiscordReward);
        self->OpenDiscordLink();
    };
    PopupManager::Instance()
        ->TextPopup(Texts::Format(Texts::Of("POPUP_CONTENT_DISCORD"), RewardText()), Texts::Of("POPUP_TITLE_DISCORD"),
                    onClose)
        ->SetOkButtonText("<sprite=\"discord\" index=0> " + Texts::Of("FRIENDS_INVITE_BUTTON_JOIN"));
}

void SocialManager::PressDiscordButton() {
    if (HasJoinedDiscord())
        OpenDiscordLink();
    else
        ShowDiscordPopup();
}

void SocialManager::OpenDiscordLink() const {
    if (const std::string* link = CommunityLink())
        Device::OpenUrl(*link);
}

/// The backend gives it once; whether the player has joined, nobody checks.
void SocialManager::GetDiscordReward() {
    // Either event may bring the player back; removing both handlers keeps the other from starting
    // a second claim.
    GameReloadHandler::OnGameForegrounded.Remove(this, &SocialManager::GetDiscordReward);
    Device::focusRegained.Remove(this, &SocialManager::GetDiscordReward);
    ChestClaim{
        .owner = this,
        .chestName = rewardChest,
        .send = [](HttpCallback reply) { Backend::Instance()->ClaimOnetimeChest(rewardChest, "discord", reply); },
        .returnTo = MenuStateController::defaultMenuState}
        .Start();
}
