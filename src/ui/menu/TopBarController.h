#pragma once

#include "core/SingletonBehaviour.h"

#include <string>

class ClanEmblem;
class LocalizedText;

/// Keeps what stands in the top bar right for the screen that opens. It goes with the menu's scene.
class TopBarController : public SingletonBehaviour<TopBarController> {
public:
    /// The player wants all new things marked as seen.
    static inline Event<> OnMarkSeenPressed;

    static void Describe(Description<TopBarController>& d);

    bool DontDestroy() const override { return false; }
    void OnEnable() override;
    void OnDisable() override;

    void ClearIndicators();
    /// For what a screen puts into the bar.
    void SetTransformToTopBarHeight(Transform& placed) const;
    /// At the end of the frame, when the bar is laid out.
    void SetTransformToTopBarMiddle(const Ref<Transform>& placed);

private:
    void OnBeforeMenuStateChanged(const std::string& opening, const std::string& closing);
    void RefreshEmblem();
    void RefreshIndicatorClear();
    Routine CentreLater(Ref<Transform> placed);

    /// The ends of the bar's free middle.
    Ref<Transform> leftPoint, rightPoint;
    Ref<LocalizedText> title;
    Ref<SceneObject> indicatorClear;
    Ref<SceneObject> powerPointsContainer;
    /// Of the player's clan. At home it lies on the button that leads there.
    Ref<ClanEmblem> clanEmblem;
};
