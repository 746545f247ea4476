#pragma once

#include "engine/scene/Component.h"

#include <string>

class Image;
class StatsViewController;
class Text;
struct KartUnlockProgress;

/// A kart's name, and for one that the player owns its level and the experience that upgraded parts have brought it.
class KartInfoController : public Component {
public:
    static void Describe(Description<KartInfoController>& d);
    /// "LVL 3"
    static std::string LevelText(int level);

    void UpdateKartInfo(const std::string& kartID) const;

private:
    Ref<Text> kartName, kartLevel, xpText;
    Ref<SceneObject> levelRoot, xpRoot;
    Ref<Image> progressBar;
};

/// Tells about the kart on the garage's stage: what it is good at, or while it is locked how it is won.
class KartPanelController : public Component {
public:
    static void Describe(Description<KartPanelController>& d);

    void OnEnable() override;
    void OnDisable() override;

    void SetKart(const std::string& kartID);

private:
    void Refresh();
    void ShowTrophies(const KartUnlockProgress& progress) const;
    void ShowBlueprints(const KartUnlockProgress& progress) const;

    Ref<KartInfoController> info;
    Ref<StatsViewController> stats;
    Ref<SceneObject> trophyRoot, blueprintRoot;
    Ref<Text> trophyRewardText, currentTrophiesText, bluePrintText;
    Ref<Image> trophyProgressBar, bluePrintProgress;

    std::string currentKartID;
};
