#include "ui/menu/TopBarController.h"

#include "backend/client/Backend.h"
#include "backend/config/FeatureToggleHelper.h"
#include "backend/player/User.h"
#include "core/Menus.h"
#include "engine/describe/Description.h"
#include "engine/interface/text/LocalizedText.h"
#include "engine/interface/text/Text.h"
#include "social/clans/ClanChatHelper.h"
#include "social/clans/ClanEmblem.h"
#include "ui/marks/NewItemNotificationController.h"
#include "ui/menu/MenuStateController.h"

void TopBarController::Describe(Description<TopBarController>& d) {
    d.Field("leftPoint", &TopBarController::leftPoint, Mark::Required);
    d.Field("rightPoint", &TopBarController::rightPoint, Mark::Required);
    d.Field("title", &TopBarController::title, Mark::Required);
    d.Field("indicatorClear", &TopBarController::indicatorClear, Mark::Required);
    d.Field("powerPointsContainer", &TopBarController::powerPointsContainer, Mark::Required);
    d.Field("clanEmblem", &TopBarController::clanEmblem, Mark::Required);
    d.Method("ClearIndicators", &TopBarController::ClearIndicators);
}

void TopBarController::OnEnable() {
    MenuStateController::OnBeforeMenuStateChanged.Add(this, &TopBarController::OnBeforeMenuStateChanged);
    NewItemNotificationController::OnMarksChanged.Add(this, &TopBarController::RefreshIndicatorClear);
    Backend::OnBackendUpdate.Add(this, &TopBarController::RefreshEmblem);
    ClanChatHelper::OnClanUpdated.Add(this, &TopBarController::RefreshEmblem);
}

void TopBarController::OnDisable() {
    MenuStateController::OnBeforeMenuStateChanged.Remove(this, &TopBarController::OnBeforeMenuStateChanged);
    NewItemNotificationController::OnMarksChanged.Remove(this, &TopBarController::RefreshIndicatorClear);
    Backend::OnBackendUpdate.Remove(this, &TopBarController::RefreshEmblem);
    ClanChatHelper::OnClanUpdated.Remove(this, &TopBarController::RefreshEmblem);
}

void TopBarController::OnBeforeMenuStateChanged(const std::string& opening, const std::string&) {
    const MenuStateItem& state = *MenuStateController::Instance()->GetMenuState(opening);
    // A window that slides away keeps its title.
    if (!state.headerTranslationID.empty() || state.type != MenuStateItem::MenuStateType::TAB_MENU) {
        title->Get<Text>()->SetText({});
        title->SetKey(state.headerTranslationID);
    }
    RefreshEmblem();
    RefreshIndicatorClear();
    powerPointsContainer->SetActive(opening == Menus::garage || opening == "CHEST_OPEN");
}

void TopBarController::RefreshEmblem() {
    const std::string& screen = MenuStateController::Instance()->CurrentMenuState();
    const std::shared_ptr<User> me = User::Me();
    const bool isShown = screen != "ZEST_PASS" && screen != "SHOP" && me->HasClan() &&
                         FeatureToggleHelper::GetToggle(FeatureToggleType::Clans);
    clanEmblem->object->SetActive(isShown);
    if (isShown)
        clanEmblem->SetEmblem(me->Clan->Emblem);
}

void TopBarController::RefreshIndicatorClear() {
    const std::string& screen = MenuStateController::Instance()->CurrentMenuState();
    indicatorClear->SetActive(NewItemNotificationController::Instance()->AnyNewOn(screen));
}

void TopBarController::ClearIndicators() {
    indicatorClear->SetActive(false);
    OnMarkSeenPressed.Raise();
}

void TopBarController::SetTransformToTopBarHeight(Transform& placed) const {
    const Vec3 position = placed.Position();
    placed.SetPosition({position.x, leftPoint->Position().y, position.z});
}

void TopBarController::SetTransformToTopBarMiddle(const Ref<Transform>& placed) {
    Start(CentreLater(placed));
}

Routine TopBarController::CentreLater(Ref<Transform> placed) {
    co_await EndOfFrame();
    if (!placed)
        co_return;
    const Vec3 position = placed->Position();
    placed->SetPosition({(leftPoint->Position().x + rightPoint->Position().x) / 2, position.y, position.z});
}
