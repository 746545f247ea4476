#pragma once

#include "core/widgets/RowPool.h"
#include "engine/scene/Component.h"

class Image;
class RectTransform;
class ScrollView;
class Text;

/// The trophy road: one strip through all leagues, with the rewards where they are won and the player's kart where the
/// player stands.
class LeagueViewController : public Component {
public:
    static constexpr const char* menuState = "ARENA_VIEW";

    /// Empty until the screen has been opened in this scene.
    static inline Ref<LeagueViewController> Instance;

    static void Describe(Description<LeagueViewController>& d);

    /// Scrolls there within a second, unless it is on its way somewhere already.
    void AlignToRank(int rank);
    void GoToTargetAlignment();
    /// The scroll position at which that count is in the middle, or as near to it as the road's ends allow.
    float GetRankNormalizedHorizontalPosition(int rank) const;

    void OnCreate() override { Instance = this; }
    void OnEnable() override;
    void OnDisable() override;
    void OnLateFrame() override;

private:
    void LayRoad();
    void ShowProgress();
    Routine PrepareWhatComesNear();
    Routine KeepSeasonFresh();
    Routine ScrollTo(float position);
    /// From the road's left end.
    float PlaceOf(int rank) const;
    float MiddleOfView() const;
    float HalfOfView() const;

    RowPool grounds, segments;
    Ref<ScrollView> scrollRect;
    /// They lead back to the player's kart while it is out of sight.
    Ref<SceneObject> scrollLeftButton, scrollRightButton;
    Ref<Image> leagueIcon;
    Ref<Text> playerName, rank;
    Ref<SceneObject> season;
    Ref<Text> seasonText, seasonTimeLeftText;

    RoutineHandle aligning;
};
