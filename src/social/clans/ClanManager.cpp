/*
 * Follows the player's clan through backend updates and chat broadcasts, passes both on as
 * OnClanUpdated, and notices when the clan has been lost. The stored WasInClan setting is the
 * memory for that: it becomes 1 once the player is in a clan, and a 1 without a clan means a
 * removal still to be told. CheckRemoval waits for a fitting screen, then TellOfRemoval informs
 * the player and clears the setting. The rest serves the clan screens with emblems, badges, names,
 * donations and invitation links.
 */
#include "social/clans/ClanManager.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "core/JsonExtensions.h"
#include "engine/device/Device.h"
#include "engine/documents/Codes.h"
#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/render/Sprite.h"
#include "net/game/SyncedTimeHelper.h"
#include "net/servers/Hosts.h"
#include "net/transport/NetUtils.h"
#include "race/core/LevelManager.h"
#include "social/clans/ClanChatHelper.h"
#include "social/clans/ClanInfoMessage.h"
#include "social/clans/ClanRequests.h"
#include "ui/menu/MenuStateController.h"
#include "ui/menu/QuietMenu.h"
#include "ui/popups/PopupManager.h"
#include "ui/tooltips/ToolTipManager.h"

namespace {

constexpr std::string_view wasInClanKey = "WasInClan";

// A negative index gives the first entry: in a list of 4, -1 becomes 0 and 9 becomes 3. The list
// must have at least one entry.
template<class T>
const T& AtOrLast(const std::vector<T>& list, int index) {
    return list.at(std::clamp(index, 0, int(list.size()) - 1));
}

} // namespace

void EmblemData::Describe(Description<EmblemData>& d) {
    d.Field("backgroundColors", &EmblemData::backgroundColors);
    d.Field("patterns", &EmblemData::patterns);
    d.Field("icons", &EmblemData::icons);
}

EmblemData::EmblemDef EmblemData::GetEmblemDef(const std::vector<int>& emblem) const {
    // The fallback gives the lookups below three indexes whatever came in, so a list of two isn't
    // read past its end.
    const std::vector<int>& indexes = emblem.size() == 3 ? emblem : std::vector{0, 0, 0};
    return {AtOrLast(backgroundColors, indexes[0]), AtOrLast(patterns, indexes[1]), AtOrLast(icons, indexes[2])};
}

void ClanManager::ClanBadge::Describe(Description<ClanBadge>& d) {
    d.Field("ID", &ClanBadge::ID);
    d.Field("sprite", &ClanBadge::sprite);
}

void ClanManager::Describe(Description<ClanManager>& d) {
    d.Field("badges", &ClanManager::badges, Mark::Required);
    d.Field("locations", &ClanManager::locations, Mark::Required);
    d.Field("emblemData", &ClanManager::emblemData);
}

void ClanManager::OnAwake() {
    Backend::OnBackendUpdate.Add(this, [] {
        OnClanUpdated.Raise();
        const bool hasClan = User::Me()->HasClan();
        // Leaving it has failed, and a removal that comes later is one.
        isLeaving &= !hasClan;
        // Only the way into a clan is recorded here. Writing 0 when the clan is gone would erase
        // the sign that CheckRemoval looks for.
        if (hasClan && Settings::Int(wasInClanKey) == 0)
            UpdateUserClanPrefs();
        // Who leaves of their own accord has told so by the next frame.
        InvokeHelper::Invoke(&ClanManager::CheckRemoval, 0);
    });
    // A broadcast only raises the event; the check for a removal runs on backend updates.
    ClanChatHelper::OnClanUpdated.Add(this, [] { OnClanUpdated.Raise(); });
}

std::vector<std::string> ClanManager::GetBadgeIDList() const {
    std::vector<std::string> ids;
    for (const ClanBadge& badge : badges)
        ids.push_back(badge.ID);
    return ids;
}

const ClanManager::ClanBadge& ClanManager::GetClanBadge(std::string_view ID) const {
    const auto badge = std::ranges::find(badges, ID, &ClanBadge::ID);
    // With no badges at all, at(0) throws.
    return badge == badges.end() ? badges.at(0) : *badge;
}

void ClanManager::DonateParts(const PartRequest& request, int amount, HttpCallback callback) {
    // The callback hears of success and failure alike, and on success after the members and the
    // listeners of OnPartDonated have been told.
    const auto complete = [amount, callback = std::move(callback)](HttpRequest& reply) {
        if (reply.IsSuccess()) {
            const auto updated = JsonExtensions::GetValue<PartRequest>(reply.ResponseJsonObject(), "PartRequest");
            ClanChatHelper::Instance()->RemoteClanUpdate();
            OnPartDonated.Raise(updated, amount);
        }
        if (callback)
            callback(reply);
    };
    Backend::Instance()->DonatePart(request.UserId, amount, complete);
}

void ClanManager::CreateAndShareInviteUrl() {
    if (!User::Me()->HasClan())
        throw std::logic_error("User is not in clan");
    // The code is made here and reaches the clipboard only once the backend has accepted it.
    const std::string password = Codes::NewUuid();
    const auto share = [password](const HttpRequest& reply) {
        // The clan may have gone while the request was under way, and the link needs its id.
        if (!reply.IsSuccess() || !User::Me()->HasClan())
            return;
        const std::string link =
            fmt::format("https://{}/vantor/join?clan={}&pass={}", Hosts::webHost, User::Me()->Clan->Id, password);
        Device::Copy(Texts::Of("TEAM_INVITATION_TITLE") + "\n" + link);
        ToolTipManager::Instance()->OpenToolTip(Texts::Of("TOOLTIP_COPIED_CLIPBOARD"));
    };
    Backend::Instance()->ClanInvite({.Password = password, .Message = User::Me()->Username}, Backend::WithPopup(share));
}

void ClanManager::AnnounceJoin() {
    ClanInfoMessage::Send(ClanInfoMessage::JoinType);
    ClanChatHelper::Instance()->RemoteClanUpdate();
    UpdateUserClanPrefs();
}

std::string ClanManager::OwnName() {
    const std::shared_ptr<User> me = User::Me();
    return me->Clan ? me->Clan->Name : "";
}

std::string ClanManager::NameOfType(ClanType type) {
    return Texts::Of(type == ClanType::OPEN     ? "TEAM_TYPE_OPEN"
                     : type == ClanType::CLOSED ? "TEAM_TYPE_CLOSED"
                                                : "TEAM_TYPE_INVITE");
}

std::vector<std::string> ClanManager::LocationNames() const {
    std::vector<std::string> names;
    for (const std::string& location : locations)
        names.push_back(NameOfLocation(location));
    return names;
}

std::vector<std::string> ClanManager::TypeNames() {
    return {NameOfType(ClanType::OPEN), NameOfType(ClanType::CLOSED), NameOfType(ClanType::INVITE_ONLY)};
}

std::string ClanManager::TimeSince(DateTime time) {
    const TimeSpan age = SyncedTimeHelper::GetSyncedUtcTime() - time;
    // An age of 59 seconds reads as online, and so does a time slightly ahead of the clock, whose
    // age is negative.
    return age.TotalMinutes() < 1
               ? Texts::Of("TEAM_ONLINE")
               : Texts::Format(Texts::Of("UI_TIME_AGO"), NetUtils::HumanTimeAgo(float(age.TotalSeconds())));
}

// Saves at once, so the memory outlives the program. Called before a removal has been told, it
// would wipe out that removal for good.
void ClanManager::UpdateUserClanPrefs() {
    isLeaving = false;
    Settings::Set(wasInClanKey, int(User::Me()->HasClan()));
    Settings::Save();
}

bool ClanManager::IsRemovalUntold() {
    return Settings::Int(wasInClanKey) == 1 && !User::Me()->HasClan();
}

void ClanManager::TellOfRemoval() {
    // Returning before the setting changes keeps the removal untold, so a later check finds it
    // again.
    if (!LevelManager::Instance()->IsMainMenuOrStartup())
        return;
    if (!isLeaving)
        PopupManager::Instance()->ErrorPopup(Texts::Of("TEAM_KICKED_SUBTITLE"), Texts::Of("TEAM_KICKED_TITLE"));
    LeaveScreens();
    // Comes last, since it resets isLeaving, which decides about the popup above.
    UpdateUserClanPrefs();
}

void ClanManager::LeaveScreens() {
    const Ref<MenuStateController>& menu = MenuStateController::Instance();
    if (menu && menu->CurrentMenuState().starts_with("CLAN_"))
        MenuStateController::OpenMenu(MenuStateController::defaultMenuState);
}

/// Other screens are left in peace until the player comes home.
void ClanManager::CheckRemoval() {
    const Ref<MenuStateController>& menu = MenuStateController::Instance();
    if (!menu || !IsRemovalUntold())
        return;
    const std::string& screen = menu->CurrentMenuState();
    const bool isAtHome = screen == MenuStateController::defaultMenuState && IsMenuQuiet();
    // A clan screen doesn't wait for a quiet menu, since it may show a clan that the player no
    // longer has.
    if (isAtHome || screen.starts_with("CLAN_"))
        TellOfRemoval();
}
