#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class CareerButtonHelper;
class CareerCupDef;
class CareerLockHelper;
class CareerRewardButtonHelper;
class CupButtonController;
class FillImage;
class Graphic;
class Image;
class RectTransform;
class ScrollView;
class Sprite;
class Text;
struct NodeData;

namespace Tessaly {
class ActionHandler;
}

/// The map of the selected cup, with the board that tells of the chosen level. It is built anew whenever it is shown,
/// and chooses the farthest level that is open.
class CareerLevelsMenuController : public Component {
public:
    static void Describe(Description<CareerLevelsMenuController>& d);

    void OnEnable() override { LoadLevels(); }
    void OnLateFrame() override;

    void LoadLevels();
    void SelectButton(int levelIndex);
    void SnapTo(const RectTransform& button);

    Ref<ScrollView> scrollRect;
    Ref<RectTransform> content;
    Ref<FillImage> land;
    /// Each has its origin at the middle of the map's lower edge.
    Ref<SceneObject> linesRoot, cornerNodesRoot, buttonRoot;
    Ref<Graphic> cornerNodePrefab;
    Ref<CareerButtonHelper> levelNodePrefab;
    Ref<CareerRewardButtonHelper> rewardNodePrefab;
    Ref<CareerLockHelper> lockNodePrefab;
    Ref<Sprite> lineSprite;

    Ref<CupButtonController> cupButton;
    /// It rests at its anchor.
    Ref<SceneObject> cupDisplay;
    Ref<FillImage> trackImage;
    Ref<Text> levelName, gameMode, primaryGoalInfo, secondaryGoalInfoA, secondaryGoalInfoB;
    std::vector<Ref<Image>> medals;
    Color visibleMedalColor = Color::white, invisibleMedalColor = Color::black;
    Ref<SceneObject> nextButton;
    Ref<Tessaly::ActionHandler> actionHandler;

private:
    void TakeSelectedCup();
    Routine ShowLand(std::string path);
    void SetNodes(const NodeData& node, bool locked);
    void SetLevelNode(const NodeData& node, bool locked);
    void SetRewardNode(const NodeData& node, bool locked);
    void SetLockNode(const NodeData& node, bool locked);
    void SetNodeLine(const NodeData& from, const NodeData& to, bool locked);
    void ChooseLevel(int levelIndex);
    /// Slides the board out, and in again with this level.
    void SetCupDisplay(int levelIndex);
    void SetDisplayInfo(int levelIndex);

    Ref<CareerCupDef> careerCup;
    int cupIndex = 0;
    int levelsBeforeThisCup = 0;
    int lastAvailableLevel = 0;
    std::vector<Ref<CareerButtonHelper>> levelButtons;
    /// The button that the map is about to scroll to.
    Ref<RectTransform> focusTarget;
    /// It goes before the button.
    Ref<RectTransform> waitingChest;
};

/// The start button of a cup's map: it leads through the garage into the chosen level.
class CareerLobbyController : public Component {
public:
    static void Describe(Description<CareerLobbyController>& d);

    void StartCareerRace();
};
