#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "matchmaking/custom/RoomListEntry.h"

class FillImage;
class Image;
class Sprite;
class Text;

enum class FilterType { PRIVATE, INPROGRESS, FULL, PLAYERCOUNT };

/// A button above the list of rooms that shows a kind of room or hides it, or orders them.
class CustomLobbyFilter : public Component {
public:
    /// For `PLAYERCOUNT`: the emptiest first, the fullest first, as they came.
    enum Statuses { off, on, ignored };

    static void Describe(Description<CustomLobbyFilter>& d);

    void OnCreate() override { SetStatus(Status); }
    void CycleStatus();
    void SetStatus(int status);

    Event<int, FilterType> OnStatusChange;
    FilterType Type = FilterType::PRIVATE;
    int Status = on;

private:
    Ref<SceneObject> enabledImage, disabledImage;
    bool canIgnore = false;
};

/// One room in the list.
class RoomItemHelper : public Component {
public:
    static void Describe(Description<RoomItemHelper>& d);

    void SetData(RoomListEntry entry);
    const RoomListEntry& Data() const { return room; }
    void OnClick();

private:
    Ref<Text> roomName, playerCount, hostName;
    Ref<SceneObject> statusText;
    Ref<Image> privacyIcon;
    Ref<Sprite> publicSprite, passwordSprite;
    Ref<FillImage> trackImage;
    RoomListEntry room;
};

/// The screen that lists the custom races of all game servers, and asks for them again now and then.
class CustomRaceMenuController : public Component {
public:
    static void Describe(Description<CustomRaceMenuController>& d);

    void OnCreate() override;
    void OnEnable() override;

private:
    Routine KeepUpToDate();
    void OnReply(const HttpRequest& reply);
    void OnFilterChange(int, FilterType) { FilterAndSort(); }
    int StatusOf(FilterType type) const;
    bool PassesFilters(const RoomListEntry& room) const;
    void FilterAndSort();

    Ref<RoomItemHelper> rowTemplate;
    Ref<SceneObject> contentRoot, filterParent;
    /// Stands in place of the rows while there are none.
    Ref<Text> loadingIndicator;
    /// Empty for all.
    std::string region;
    float updateInterval = 10;

    std::vector<Ref<CustomLobbyFilter>> filters;
    /// In the order in which they came.
    std::vector<Ref<RoomItemHelper>> roomItems;
    /// What stands there while no room does.
    std::string_view noticeKey;
};
