#include "ui/menu/MenuStateController.h"

#include "backend/player/User.h"
#include "core/Menus.h"
#include "core/actions/ActionHandler.h"
#include "core/widgets/AnimatedButton.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Content.h"
#include "engine/describe/Description.h"
#include "engine/device/Device.h"
#include "engine/documents/Texts.h"
#include "engine/input/InputFeed.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/time/Time.h"
#include "garage/panels/KartUnlockMenuController.h"
#include "matchmaking/custom/CustomRaceHelper.h"
#include "net/game/GameHelper.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/FtueCupController.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/goals/RaceGoalManager.h"
#include "social/clanmenus/ClanProfileMenuController.h"
#include "ui/keys/KeyShortcut.h"
#include "ui/menu/MenuDisplay.h"
#include "ui/menu/MenuLink.h"
#include "ui/menu/OnlineRequirement.h"
#include "ui/menu/TabController.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/TopLayer.h"
#include "ui/tutorial/MenuTutorialController.h"

using enum Tessaly::EasingType;

namespace {

/// Screens come from this size, and go to it.
constexpr Vec3 fadedScale{1.1f, 1.1f, 1.1f};

std::string MenuStatePath(const std::string& id) {
    return "MenuStates/" + id;
}

/// A career level that is raced online stays one along this way only.
bool LeadsToOnlineRace(const std::string& id) {
    return id == Menus::garage || id == Menus::garageForward || id == Menus::matchmaking;
}

bool IsInCustomRoom() {
    return CustomRaceHelper::IsCustomRace && GameHelper::Instance()->IsMultiplayerRoom();
}

void StartOnSelectedTrack(GameType type, const std::string& returnTo) {
    LevelManager& levels = *LevelManager::Instance();
    levels.RandomizeLevel();
    levels.LoadSelected(type);
    MenuStateController::nextStart = returnTo;
}

void StartCareerRace() {
    if (FtueCupController::Instance()->IsFtueCupFinished())
        MenuStateController::nextStart = Menus::careerLevels;
    LevelManager::Instance()->Load(GameManager::careerLevel->trackID, GameManager::careerLevel->gameType);
}

/// False for an id that starts no race.
bool RunRaceCommand(const std::string& id) {
    if (id == "START_TIME_TRIAL")
        StartOnSelectedTrack(GameType::TIME_TRIAL, Menus::timeTrial);
    else if (id == "START_SINGLE_RACE")
        StartOnSelectedTrack(GameType::SINGLE_PLAYER, "SINGLE_RACE");
    else if (id == Menus::startCareerRace)
        StartCareerRace();
    else
        return false;
    return true;
}

void AskToQuit() {
    PopupManager::Instance()->TextPopup(Texts::Of("POPUP_CONTENT_EXIT"), Texts::Of("POPUP_TITLE_EXIT"), [](bool ok) {
        if (ok)
            Device::Quit();
    });
}

/// Empty, with an error in the log, if nothing lies behind the screen. The remembered way serves once.
std::string TakeWayBack(MenuStateItem& state) {
    if (state.isMultiLink && !state.previousID.empty()) {
        Log::Info("multilink back: " + state.previousID);
        return std::exchange(state.previousID, {});
    }
    if (!state.parentID.empty())
        Log::Info((state.isMultiLink ? "multilink default: " : "singlelink parent: ") + state.parentID);
    else if (state.isMultiLink)
        Log::Error("can't go back in hierarchy, multi link previous and parent null");
    else
        Log::Error("can't go back in hierarchy, single link menu parent null, current menuItem ID: " + state.ID);
    return state.parentID;
}

} // namespace

void MenuStateController::Describe(Description<MenuStateController>& d) {
    d.Field("menuStateRoot", &MenuStateController::menuStateRoot);
    d.Field("menuTabs", &MenuStateController::menuTabs, Mark::Required);
    d.Field("topBarCurrencies", &MenuStateController::topBarCurrencies);
    d.Field("topBarWindow", &MenuStateController::topBarWindow);
    d.Field("currencyMenuLinks", &MenuStateController::currencyMenuLinks);
    d.Field("backgroundImage1", &MenuStateController::backgroundImage1, Mark::Required);
    d.Field("backgroundImage2", &MenuStateController::backgroundImage2, Mark::Required);
    d.Field("BackButton", &MenuStateController::BackButton);
    d.Field("garage", &MenuStateController::garage);
    d.Field("chestDisplay", &MenuStateController::chestDisplay);
    d.Field("matchmakingDisplay", &MenuStateController::matchmakingDisplay);
    d.Field("animationLength", &MenuStateController::animationLength);
    d.Field("loadedAhead", &MenuStateController::loadedAhead);
}

void MenuStateController::OnCreate() {
    instance = this;
    GatherBarButtons();
    menuTabs->OnTabSelected.Add(this, &MenuStateController::OnTabItemSelected);
}

void MenuStateController::OnStart() {
    Start(Texture::BringBack());
    for (const std::string& id : loadedAhead)
        LoadMenuState(id);
    if (IsInCustomRoom()) {
        OpenMenu(Menus::customRaceLobby);
        return;
    }
    if (!nextStart.empty())
        startMenuState = std::exchange(nextStart, {});
    OpenMenu(startMenuState);
    // A first screen that was refused must not leave the player in an empty menu.
    if (currentMenuState.empty())
        OpenMenu(defaultMenuState);
}

// Late, so that a button with the same key has had its turn.
void MenuStateController::OnLateFrame() {
    if (!Input::KeyPressed(Key::Escape) || KeyShortcut::HasTakenKey() || TopLayer::IsOpen() ||
        LevelManager::Instance()->IsLoading())
        return;
    const Ref<MenuTutorialController>& tutorial = MenuTutorialController::Instance();
    const Ref<MenuStateItem> current = GetMenuState(currentMenuState);
    const bool isLocked = current && (current->DisableBackButton || currentMenuState == "CHEST_OPEN");
    if (!isLocked && !(tutorial && tutorial->TakeBackKey()))
        BackInHierarchy();
}

bool MenuStateController::HasTemplate(const std::string& id) {
    return Content::Exists(MenuStatePath(id) + ".json");
}

bool MenuStateController::LoadMenuState(const std::string& id) {
    if (menuStates.Has(id))
        return false;
    if (!HasTemplate(id)) {
        Log::Error("menustate not found in resources!");
        return true;
    }
    const Ref<SceneObject> original = Assets::Load<SceneObject>(MenuStatePath(id));
    // It must not wake before it is the current screen, and it may yet be refused.
    original->SetActive(false);
    const Ref<SceneObject> screen = SceneObject::Create(original, menuStateRoot);
    if (!screen->Get<CanvasGroup>())
        screen->Add<CanvasGroup>();
    const Ref<MenuStateItem> state = screen->Get<MenuStateItem>();
    menuStates[state->ID] = state;
    Log::Info("loaded menu state from resources");
    return true;
}

Ref<MenuStateItem> MenuStateController::GetMenuState(const std::string& id) const {
    const Ref<MenuStateItem>* state = menuStates.Find(id);
    return state ? *state : nullptr;
}

bool MenuStateController::IsMenuStateOpen(const std::string& id) const {
    const Ref<MenuStateItem> state = GetMenuState(id);
    return state && state->object->ActiveInHierarchy();
}

float MenuStateController::MenuTime() const {
    return static_cast<float>((Time::UtcNow() - menuChanged).TotalSeconds());
}

void MenuStateController::OpenMenu(const std::string& id, std::optional<MenuStateType> type) {
    if (IsInCustomRoom() && !CustomRaceHelper::IsMenuStateAllowed(id)) {
        AskToLeaveRoom(id, type);
        return;
    }
    if (!LeadsToOnlineRace(id))
        RaceGoalManager::Instance()->SetMultiplayerCareer(false);
    OpenMenuState(id, type);
}

void MenuStateController::AskToLeaveRoom(const std::string& id, std::optional<MenuStateType> type) {
    const auto currentState = [] { return instance ? instance->GetMenuState(instance->currentMenuState) : nullptr; };
    const auto onAnswer = [=](bool leaves) {
        if (!leaves)
            return;
        if (const Ref<MenuStateItem> left = currentState())
            left->SetPrevious(left->ID);
        RaceGoalManager::Instance()->SetMultiplayerCareer(false);
        // First, or the list of rooms would still name this one.
        GameHelper::Instance()->Disconnect(DisconnectReason::GRACEFUL);
        OpenMenuState(id, type);
        if (const Ref<MenuStateItem> entered = currentState())
            entered->previousID = defaultMenuState;
    };
    PopupManager::Instance()->ConfirmationPopup(Texts::Of("POPUP_CONTENT_LEAVEROOM"),
                                                Texts::Of("POPUP_TITLE_LEAVEROOM"), onAnswer);
}

void MenuStateController::OpenMenuState(std::string id, std::optional<MenuStateType> type) {
    Log::Info("Opening menu state: " + id);
    if (instance && instance->openingMenu) {
        instance->menuQueue = id;
        return;
    }
    if (id == "HOME" || (id == Menus::clan && !User::Me()->HasClan()) ||
        (id == ClanProfileMenuController::menuState && !ClanProfileMenuController::Clan()))
        id = defaultMenuState;
    nextStart.clear();
    if (id == Menus::garageForward && instance) {
        OnGarageForward.Raise();
        id = instance->garageForwardMenuState;
        if (id == Menus::customRaceLobby)
            CustomRaceHelper::SetReady(true);
    }
    if (RunRaceCommand(id))
        return;
    if (id == Menus::matchmaking)
        nextStart = defaultMenuState;

    if (id == Menus::clanOpen)
        OpenMenu(User::Me()->HasClan() ? Menus::clan : "CLAN_MENU_SEARCH");
    else if (!instance)
        OpenFromOutside(id);
    else if (const Ref<MenuStateItem> state = instance->Admit(id))
        instance->ChangeTo(*state, type.value_or(state->type));
}

void MenuStateController::OpenFromOutside(const std::string& id) {
    nextStart = id;
    if (!LevelManager::Instance()->IsLoading())
        LevelManager::Instance()->LoadMenu();
}

Ref<MenuStateItem> MenuStateController::Admit(const std::string& id) {
    if (id == currentMenuState) {
        Log::Warning("Tried to open the same menu that is currently open");
        return {};
    }
    LoadMenuState(id);
    const Ref<MenuStateItem> state = GetMenuState(id);
    if (!state)
        Log::Error("Menustate not found! " + id);
    else if (state->requireBackendLogin && !RequireBackend())
        return CanStay() ? nullptr : Admit(defaultMenuState);
    return state;
}

/// Some screens only lead on, as a chest's does, and a lobby without its room would wait for ever.
bool MenuStateController::CanStay() const {
    const Ref<MenuStateItem> current = GetMenuState(currentMenuState);
    const bool isLobby = currentMenuState == Menus::customRaceLobby;
    return !current || (current->canBeReturnedTo && (!isLobby || IsInCustomRoom()));
}

void MenuStateController::ChangeTo(MenuStateItem& state, MenuStateType type) {
    openingMenu = true;
    menuChanged = Time::UtcNow();
    previousMenuState = std::exchange(currentMenuState, state.ID);
    preventNav = type == MenuStateType::NO_NAV;
    if (state.opensByItself)
        Input::IgnoreHastyKeys(2 * animationLength);
    // Before anything is called that could throw: the animation's end is what frees the menu again.
    AnimateChange(state);

    menuTabs->UpdateSelected(currentMenuState);
    ActivateChangingStates();
    RecordWayBack(state);
    ShowBars(type);
    ShowDisplays(state);
    OnBeforeMenuStateChanged.Raise(currentMenuState, previousMenuState);
    if (currentMenuState == defaultMenuState)
        for (const auto& [id, each] : menuStates)
            each->previousID.clear();
}

void MenuStateController::ActivateChangingStates() {
    // A copy, since a screen that wakes may load another.
    for (const auto& [id, state] : OrderedMap(menuStates)) {
        const bool isActive = id == currentMenuState || id == previousMenuState;
        state->object->SetActive(isActive);
        if (isActive && state->backgroundSprite) {
            backgroundImage1->SetSprite(state->backgroundSprite);
            backgroundImage2->SetSprite(state->backgroundSprite);
        }
    }
}

void MenuStateController::RecordWayBack(MenuStateItem& state) {
    const Ref<MenuStateItem> previous = GetMenuState(previousMenuState);
    if (previous && previous->previousID == state.ID) {
        previous->previousID.clear();
        Log::Warning(
            fmt::format("Reset previous, was same than them menu we are opening {} {}", previous->ID, state.ID));
    }
    // Two screens that each lead back to the other would hold the player for ever.
    if (std::exchange(wayBack, {}) != state.ID)
        state.SetPrevious(previous && !previous->canBeReturnedTo ? previous->previousID : previousMenuState);
}

void MenuStateController::ShowDisplays(const MenuStateItem& state) {
    const std::pair<Ref<MenuDisplay>, bool> displays[] = {{garage, state.showGarage},
                                                          {chestDisplay, state.showChestDisplay},
                                                          {matchmakingDisplay, state.showMatchmakingDisplay}};
    for (const auto& [display, isShown] : displays) {
        if (display && isShown)
            display->Open(state.ID);
        else if (display)
            display->Close();
    }
}

void MenuStateController::AnimateChange(const MenuStateItem& state) {
    constexpr float settlingTime = 0.01f;
    Tessaly::ActionHandler& actions = *Get<Tessaly::ActionHandler>();
    actions.ClearActions();
    const Ref<CanvasGroup> root = InParents<CanvasGroup>();
    root->SetInteractable(false);
    SetBarButtonsInteractable(false);

    const Ref<MenuStateItem> previous = GetMenuState(previousMenuState);
    const Ref<SceneObject> closing = previous ? previous->object : nullptr;
    actions.ScaleTo(closing, Vec3::one, fadedScale, animationLength, SINE_OUT);
    actions.FadeTo(closing, 1, 0, animationLength, SINE_OUT)->Func([this, closing, root] {
        if (closing)
            closing->SetActive(false);
        // A press mustn't take the place of what the new screen has asked for.
        root->SetInteractable(!menuQueue);
    });

    actions.Delay(animationLength)->FadeTo(state.object, 0, 1, animationLength, SINE_OUT);
    actions.Delay(animationLength)
        ->ScaleTo(state.object, fadedScale, Vec3::one, animationLength, SINE_OUT)
        ->Delay(settlingTime)
        ->Func([this] { EndChange(); });
    actions.Delay(animationLength + Time::Delta())->Func([this] { Guarded("FireEvent", [this] { FireEvent(); }); });
}

void MenuStateController::FireEvent() {
    ShowUnlockedKart();
    OnMenuStateClosed.Raise(previousMenuState);
    OnMenuStateChanged.Raise(currentMenuState);
}

void MenuStateController::ShowUnlockedKart() {
    User& me = *User::Me();
    if (!me.UnlockedCar.empty())
        KartUnlockMenuController::unlockedKart = me.UnlockedCar;
    if (KartUnlockMenuController::unlockedKart.empty() || menuQueue)
        return;
    if (currentMenuState == "CHEST_OPEN") {
        Log::Info("ignoring KART_UNLOCKED because menu state is " + currentMenuState);
        return;
    }
    OpenMenu(Menus::kartUnlocked);
    me.UnlockedCar.clear();
}

void MenuStateController::EndChange() {
    openingMenu = false;
    SetBarButtonsInteractable(true);
    InParents<CanvasGroup>()->SetInteractable(true);
    if (const std::optional<std::string> next = std::exchange(menuQueue, std::nullopt))
        OpenMenu(*next);
}

void MenuStateController::BackInHierarchy() {
    OnBackButton.Raise(currentMenuState);
    const Ref<MenuStateItem> current = GetMenuState(currentMenuState);
    PopupManager& popups = *PopupManager::Instance();
    if (!current || popups.IsForcedPopup())
        return;
    if (popups.IsPopupActive())
        popups.ClosePopup();
    else if (currentMenuState == defaultMenuState)
        AskToQuit();
    else if (wayBack = TakeWayBack(*current); !wayBack.empty())
        OpenMenu(std::string(wayBack));
}

void MenuStateController::OnTabItemSelected(int, const Ref<TabItemController>& tab) {
    if (const Ref<MenuLink> link = tab->Get<MenuLink>())
        link->ActivateLink();
}
