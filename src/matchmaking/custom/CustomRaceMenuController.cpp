#include "matchmaking/custom/CustomRaceMenuController.h"

#include "backend/client/Backend.h"
#include "core/Extensions.h"
#include "core/widgets/FillImage.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/TextInput.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "matchmaking/hub/HubNotices.h"
#include "race/core/LevelManager.h"
#include "ui/popups/PopupManager.h"
#include "ui/tutorial/MenuTutorialController.h"

#include <algorithm>

void CustomLobbyFilter::Describe(Description<CustomLobbyFilter>& d) {
    d.Field("enabledImage", &CustomLobbyFilter::enabledImage, Mark::Required);
    d.Field("disabledImage", &CustomLobbyFilter::disabledImage, Mark::Required);
    d.Field("canIgnore", &CustomLobbyFilter::canIgnore);
    d.Field("Type", &CustomLobbyFilter::Type);
    d.Field("Status", &CustomLobbyFilter::Status);
    d.Method("CycleStatus", &CustomLobbyFilter::CycleStatus);
}

void CustomLobbyFilter::CycleStatus() {
    SetStatus(Status == off ? on : Status == on && canIgnore ? ignored : off);
}

void CustomLobbyFilter::SetStatus(int status) {
    Status = status;
    enabledImage->SetActive(status == on);
    disabledImage->SetActive(status == off);
    OnStatusChange.Raise(status, Type);
}

void RoomItemHelper::Describe(Description<RoomItemHelper>& d) {
    d.Field("roomName", &RoomItemHelper::roomName, Mark::Required);
    d.Field("playerCount", &RoomItemHelper::playerCount, Mark::Required);
    d.Field("hostName", &RoomItemHelper::hostName, Mark::Required);
    d.Field("statusText", &RoomItemHelper::statusText, Mark::Required);
    d.Field("privacyIcon", &RoomItemHelper::privacyIcon, Mark::Required);
    d.Field("publicSprite", &RoomItemHelper::publicSprite, Mark::Required);
    d.Field("passwordSprite", &RoomItemHelper::passwordSprite, Mark::Required);
    d.Field("trackImage", &RoomItemHelper::trackImage, Mark::Required);
    d.Method("OnClick", &RoomItemHelper::OnClick);
}

void RoomItemHelper::SetData(RoomListEntry entry) {
    room = std::move(entry);
    const std::string& name = room.FriendlyName ? *room.FriendlyName : room.Name;
    roomName->SetText(name.empty() ? "Custom Race Room" : name);
    hostName->SetText(room.HostPlayer);
    playerCount->SetText(fmt::format("{}/{}", room.RealPlayerCount, room.MaxPlayers));
    statusText->SetActive(room.InProgress);
    privacyIcon->SetSprite(room.Password.empty() ? publicSprite : passwordSprite);

    const LevelManager& levels = *LevelManager::Instance();
    const Ref<TrackDef> track = room.IsRandomLevel ? nullptr : levels.GetLevel(room.SelectedLevel);
    trackImage->SetSprite(track ? track->trackImage : levels.randomIcon);
}

void RoomItemHelper::OnClick() {
    if (!room.RequireSeat())
        return;
    if (room.Password.empty())
        return room.OpenLobby();
    // By value: the list may change while the player types.
    const auto onTyped = [room = room](const std::optional<std::string>& typed) {
        if (typed == room.Password)
            room.OpenLobby(*typed);
        else if (typed && !typed->empty())
            RoomListEntry::Refuse("ERRORPOPUP_CUSTOM_RACE_WRONG_PASSWORD");
    };
    PopupManager::Instance()
        ->InputPopup(Texts::Of("SETTINGS_CUSTOMRACE_PASSWORD1"), Texts::Of("INPUTPOPUP_PASSWORD_ENTER"), onTyped)
        ->input->SetQuietly("");
}

void CustomRaceMenuController::Describe(Description<CustomRaceMenuController>& d) {
    d.Field("rowTemplate", &CustomRaceMenuController::rowTemplate, Mark::Required);
    d.Field("contentRoot", &CustomRaceMenuController::contentRoot, Mark::Required);
    d.Field("filterParent", &CustomRaceMenuController::filterParent, Mark::Required);
    d.Field("loadingIndicator", &CustomRaceMenuController::loadingIndicator, Mark::Required);
    d.Field("region", &CustomRaceMenuController::region);
    d.Field("updateInterval", &CustomRaceMenuController::updateInterval);
}

void CustomRaceMenuController::OnCreate() {
    filters = filterParent->AllInChildren<CustomLobbyFilter>(Inactive::Include);
    for (const Ref<CustomLobbyFilter>& filter : filters)
        filter->OnStatusChange.Add(this, &CustomRaceMenuController::OnFilterChange);
}

void CustomRaceMenuController::OnEnable() {
    HubNotices::TellOfLostConnection();
    Extensions::DestroyChildren(*contentRoot);
    roomItems.clear();
    noticeKey = "LOADINGSCREEN_INDICATOR_LOADING";
    FilterAndSort();
    const Ref<MenuTutorialController>& tutorial = MenuTutorialController::Instance();
    if (tutorial && tutorial->CheckMenuLockedTutorial())
        return;
    MenuTutorialController::QueueOnce("MODE_CUSTOM", "tutorial_custom_shown");
    Start(KeepUpToDate());
}

Routine CustomRaceMenuController::KeepUpToDate() {
    const HttpCallback onReply = [self = Ref(this)](const HttpRequest& reply) {
        if (self && !reply.IsResendPending)
            self->OnReply(reply);
    };
    for (;;) {
        if (region.empty())
            Backend::Instance()->GetServers(onReply);
        else
            Backend::Instance()->GetServers(region, onReply);
        co_await Seconds(updateInterval);
    }
}

void CustomRaceMenuController::OnReply(const HttpRequest& reply) {
    const std::optional<std::vector<RoomListEntry>> rooms = RoomListEntry::ReadAll(reply);
    noticeKey = rooms ? "CUSTOMRACE_UI_NO_ROOMS" : "CONNECTION_ERROR_DESC";
    if (rooms) {
        std::erase_if(roomItems, [&](const Ref<RoomItemHelper>& row) {
            const bool isGone = !std::ranges::count(*rooms, row->Data().Name, &RoomListEntry::Name);
            if (isGone)
                row->object->Destroy();
            return isGone;
        });
        for (const RoomListEntry& room : *rooms) {
            auto row = std::ranges::find(roomItems, room.Name, [](const auto& each) { return each->Data().Name; });
            if (row == roomItems.end())
                row =
                    roomItems.insert(row, SceneObject::Create(rowTemplate->object, contentRoot)->Get<RoomItemHelper>());
            (*row)->SetData(room);
        }
    }
    FilterAndSort();
}

int CustomRaceMenuController::StatusOf(FilterType type) const {
    const auto filter = std::ranges::find(filters, type, [](const Ref<CustomLobbyFilter>& each) { return each->Type; });
    return filter == filters.end() ? CustomLobbyFilter::on : (*filter)->Status;
}

bool CustomRaceMenuController::PassesFilters(const RoomListEntry& room) const {
    const auto hides = [this](FilterType type) { return StatusOf(type) != CustomLobbyFilter::on; };
    return !(room.IsFull() && hides(FilterType::FULL)) && !(room.InProgress && hides(FilterType::INPROGRESS)) &&
           !(!room.Password.empty() && hides(FilterType::PRIVATE));
}

void CustomRaceMenuController::FilterAndSort() {
    const int order = StatusOf(FilterType::PLAYERCOUNT);
    const int direction = order == CustomLobbyFilter::off ? 1 : order == CustomLobbyFilter::on ? -1 : 0;
    std::vector<Ref<RoomItemHelper>> rows = roomItems;
    std::ranges::stable_sort(rows, {},
                             [&](const auto& row) { return std::int64_t{direction} * row->Data().PlayerCount; });

    bool showsAny = false;
    for (const Ref<RoomItemHelper>& row : rows) {
        row->object->SetSiblingIndex(-1);
        row->object->SetActive(PassesFilters(row->Data()));
        showsAny |= row->object->ActiveSelf();
    }
    loadingIndicator->object->SetActive(!showsAny);
    loadingIndicator->SetText(Texts::Of(noticeKey));
}
