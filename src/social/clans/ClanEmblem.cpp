/*
 * Paints a clan's emblem and shows it as a badge for one player. ClanDisplay decides whether there
 * is anything to show and hands the clan's index list to ClanEmblem, which has ClanManager turn it
 * into a colour and two sprites. Initialize sets the player; each clan update afterwards runs
 * SetClanBadge again.
 */
#include "social/clans/ClanEmblem.h"

#include "backend/config/FeatureToggleHelper.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/render/Sprite.h"
#include "social/clanmenus/ClanProfileMenuController.h"
#include "social/clans/ClanManager.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"

void ClanEmblem::Describe(Description<ClanEmblem>& d) {
    d.Field("color", &ClanEmblem::color, Mark::Required);
    d.Field("pattern", &ClanEmblem::pattern, Mark::Required);
    d.Field("icon", &ClanEmblem::icon, Mark::Required);
}

void ClanEmblem::SetEmblem(const std::vector<int>& emblemIndexes) {
    const EmblemData::EmblemDef emblem = ClanManager::Instance()->EmblemData().GetEmblemDef(emblemIndexes);
    color->SetColor(emblem.BackGroundColor);
    pattern->SetSprite(emblem.Pattern);
    icon->SetSprite(emblem.Icon);
}

void ClanDisplay::Describe(Description<ClanDisplay>& d) {
    d.Field("clanEmblem", &ClanDisplay::clanEmblem, Mark::Required);
    d.Method("OpenClanMenu", &ClanDisplay::OpenClanMenu);
}

/// Not with its activation: while it hides, it must still hear that the player has joined a clan.
void ClanDisplay::OnCreate() {
    ClanManager::OnClanUpdated.Add(this, &ClanDisplay::SetClanBadge);
    // Without a player yet, this hides the badge until Initialize brings one.
    SetClanBadge();
}

void ClanDisplay::Initialize(std::shared_ptr<User> shown) {
    user = std::move(shown);
    SetClanBadge();
}

void ClanDisplay::SetClanBadge() {
    // The toggle hides the badge even for a player who has a clan.
    const bool isShown = user && user->HasClan() && FeatureToggleHelper::GetToggle(FeatureToggleType::Clans);
    object->SetActive(isShown);
    if (isShown)
        clanEmblem->SetEmblem(user->Clan->Emblem);
}

void ClanDisplay::OpenClanMenu() {
    if (!user || !user->HasClan())
        return;
    // With the clan profile already the current menu, a press closes the popup instead of opening
    // the profile again.
    if (MenuStateController::Instance()->CurrentMenuState() == ClanProfileMenuController::menuState)
        PopupManager::Instance()->ClosePopup();
    else
        ClanProfileMenuController::ShowClan(user->Clan->Id);
}
