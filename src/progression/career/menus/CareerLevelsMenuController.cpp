/*
 * Builds the map of the selected cup from its nodes and shows the details of the level picked on
 * it. LoadLevels clears the old map, settles the cup and walks the nodes from the root. The walk
 * passes down whether the road is blocked, and notes the last open level and a chest to collect,
 * to which the next OnLateFrame scrolls. Picking a level slides new details in and sets
 * GameManager::careerLevel, which CareerLobbyController reads to decide where the garage leads.
 */
#include "progression/career/menus/CareerLevelsMenuController.h"

#include "core/Extensions.h"
#include "core/Menus.h"
#include "core/actions/ActionHandler.h"
#include "core/widgets/AnimatedButton.h"
#include "core/widgets/FillImage.h"
#include "engine/assets/Assets.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "engine/interface/Ui.h"
#include "engine/interface/controls/ScrollView.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "matchmaking/MatchmakingHelper.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/CareerProgress.h"
#include "progression/career/menus/CareerCupImages.h"
#include "progression/career/menus/CareerCupMenuController.h"
#include "progression/career/menus/CareerNodes.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/goals/RaceGoalManager.h"
#include "ui/menu/MenuStateController.h"

#include <algorithm>

namespace {

/// Of the map, above its highest node.
constexpr float headroom = 200;

Color RoadColor(bool locked) {
    return locked ? Color{0.5f, 0.5f, 0.5f, 1} : Color::white;
}

template<class T>
Ref<T> PlaceNode(const Ref<T>& prefab, const Ref<SceneObject>& root, const NodeData& node) {
    const Ref<T> placed = CreateFrom(prefab, root);
    RectTransform::Of(*placed->object)->SetAnchoredPosition(node.position);
    return placed;
}

} // namespace

void CareerLevelsMenuController::Describe(Description<CareerLevelsMenuController>& d) {
    d.Field("scrollRect", &CareerLevelsMenuController::scrollRect, Mark::Required);
    d.Field("content", &CareerLevelsMenuController::content, Mark::Required);
    d.Field("land", &CareerLevelsMenuController::land, Mark::Required);
    d.Field("linesRoot", &CareerLevelsMenuController::linesRoot, Mark::Required);
    d.Field("cornerNodesRoot", &CareerLevelsMenuController::cornerNodesRoot, Mark::Required);
    d.Field("buttonRoot", &CareerLevelsMenuController::buttonRoot, Mark::Required);
    d.Field("cornerNodePrefab", &CareerLevelsMenuController::cornerNodePrefab, Mark::Required);
    d.Field("levelNodePrefab", &CareerLevelsMenuController::levelNodePrefab, Mark::Required);
    d.Field("rewardNodePrefab", &CareerLevelsMenuController::rewardNodePrefab, Mark::Required);
    d.Field("lockNodePrefab", &CareerLevelsMenuController::lockNodePrefab, Mark::Required);
    d.Field("lineSprite", &CareerLevelsMenuController::lineSprite, Mark::Required);
    d.Field("cupButton", &CareerLevelsMenuController::cupButton, Mark::Required);
    d.Field("cupDisplay", &CareerLevelsMenuController::cupDisplay, Mark::Required);
    d.Field("trackImage", &CareerLevelsMenuController::trackImage, Mark::Required);
    d.Field("levelName", &CareerLevelsMenuController::levelName, Mark::Required);
    d.Field("gameMode", &CareerLevelsMenuController::gameMode, Mark::Required);
    d.Field("primaryGoalInfo", &CareerLevelsMenuController::primaryGoalInfo, Mark::Required);
    d.Field("secondaryGoalInfoA", &CareerLevelsMenuController::secondaryGoalInfoA, Mark::Required);
    d.Field("secondaryGoalInfoB", &CareerLevelsMenuController::secondaryGoalInfoB, Mark::Required);
    d.Field("nextButton", &CareerLevelsMenuController::nextButton, Mark::Required);
    d.Field("actionHandler", &CareerLevelsMenuController::actionHandler, Mark::Required);
    d.Field("medals", &CareerLevelsMenuController::medals);
    d.Field("visibleMedalColor", &CareerLevelsMenuController::visibleMedalColor);
    d.Field("invisibleMedalColor", &CareerLevelsMenuController::invisibleMedalColor);
}

void CareerLevelsMenuController::LoadLevels() {
    for (const Ref<SceneObject>& root : {buttonRoot, linesRoot, cornerNodesRoot})
        Extensions::DestroyChildren(*root);
    // The buttons have just been destroyed with their root, so the list must let go of them before
    // the walk fills it again.
    levelButtons.clear();
    lastAvailableLevel = 0;
    // Sets careerCup, cupIndex and levelsBeforeThisCup, on which everything below depends.
    TakeSelectedCup();

    float top = 0;
    for (const NodeData& node : careerCup->nodeDatas)
        top = std::max(top, node.position.y);
    // Node positions count upwards from the bottom: with the highest node at 1800, the map is 2000
    // high.
    content->SetSize(Axis::Vertical, top + headroom);
    Start(ShowLand(fmt::format("Career/Pictures/{}Land.jpg", careerCup->bgLevelID)));
    if (const NodeData* root = careerCup->GetRootNode())
        SetNodes(*root, false);

    // Follows the walk, which moves lastAvailableLevel on from 0. The cup needs at least one
    // level, even if none is open, or this throws.
    GameManager::careerLevel = careerCup->careerLevelDefs.at(lastAvailableLevel);
    cupButton->Set(cupIndex);
    // The screen may have been left in the middle of a slide.
    actionHandler->ClearActions();
    RectTransform::Of(*cupDisplay)->SetAnchoredPosition({});
    cupDisplay->Get<CanvasGroup>()->alpha = 1;
    SetDisplayInfo(lastAvailableLevel);
}

/// The picture would stall a frame, so it is decoded while the previous screen fades. The cup's card stands in for it.
Routine CareerLevelsMenuController::ShowLand(std::string path) {
    // The same cup opened again keeps its picture and skips the decoding.
    if (land->GetSprite()->texture->path == path)
        co_return;
    if (careerCup->cupImage)
        land->SetSprite(careerCup->cupImage);
    const std::function<bool()> isDecoded = Texture::DecodeAhead(path);
    // Waits one frame at least, even for a picture that is ready at once.
    do
        co_await NextFrame();
    while (!isDecoded());
    land->SetSprite(Assets::Load<Sprite>(path));
}

void CareerLevelsMenuController::TakeSelectedCup() {
    const LevelManager& levels = *LevelManager::Instance();
    // A new player's own cup has no map.
    if (!LevelManager::selectedCup || LevelManager::selectedCup->secret)
        LevelManager::selectedCup = levels.CareerCups.at(0);
    careerCup = LevelManager::selectedCup;
    // Asked for after the selection is settled, because the index and careerCup have to mean the
    // same cup.
    cupIndex = levels.GetCurrentCupID();
    levelsBeforeThisCup = 0;
    // Levels are numbered through the whole career, so this adds up the cups in front. An empty
    // entry adds nothing, while a secret cup counts like the others.
    for (const Ref<CareerCupDef>& cup : std::span(levels.CareerCups).first(cupIndex))
        levelsBeforeThisCup += cup ? cup->LevelCount() : 0;
}

void CareerLevelsMenuController::OnLateFrame() {
    // Taking the target out makes this happen once for each build of the map. If it stayed, every
    // frame would pull the map back while the player scrolls.
    if (const Ref<RectTransform> button = std::exchange(focusTarget, {})) {
        SelectButton(lastAvailableLevel);
        // The chest decides only where the map scrolls to; the selected level remains the last
        // open one.
        const Ref<RectTransform> chest = std::exchange(waitingChest, {});
        SnapTo(chest ? *chest : *button);
    }
}

// Goes depth first and places a node each time it is reached. The nodes must therefore form a
// tree: one with two parents would appear twice, and a loop would never end.
void CareerLevelsMenuController::SetNodes(const NodeData& node, bool locked) {
    if (node.type == NodeType::LEVEL)
        SetLevelNode(node, locked);
    else if (node.type == NodeType::REWARD)
        SetRewardNode(node, locked);
    else if (node.type == NodeType::LOCK)
        SetLockNode(node, locked);
    else
        PlaceNode(cornerNodePrefab, cornerNodesRoot, node)->SetColor(RoadColor(locked));

    // A node can be open while all behind it is locked: a level without its medal can be played,
    // but its children can't. Once the road is blocked, it stays so down to the last descendant.
    const bool areChildrenLocked = locked || !CareerProgress::LetsPass(node, cupIndex);
    for (const int childIndex : node.childNodeIndices) {
        const NodeData& child = careerCup->nodeDatas.at(childIndex);
        SetNodes(child, areChildrenLocked);
        // The road takes the state of the child it leads to, not that of the node it leaves.
        SetNodeLine(node, child, areChildrenLocked);
    }
}

void CareerLevelsMenuController::SetLevelNode(const NodeData& node, bool locked) {
    const int index = node.levelNodeIndex;
    // With 22 levels in the cups before, the level with index 0 is labelled "23". Single digits
    // get a leading zero, as in "05".
    const std::string label = fmt::format("{:02}", levelsBeforeThisCup + index + 1);
    const Ref<CareerButtonHelper> button = PlaceNode(levelNodePrefab, buttonRoot, node);
    button->object->name = "Level" + label;
    button->levelIndexInCup = index;
    button->SetData(label, *careerCup->careerLevelDefs.at(index), locked,
                    RaceGoalManager::Instance()->GetGoalStates(cupIndex, index));
    levelButtons.push_back(button);
    // A locked level keeps its place on the map and in levelButtons, but it gets no click and
    // can't become the one in focus.
    if (locked)
        return;
    // Each open level overwrites the one before, so the last in the order of the walk remains.
    // Where the road forks, that is not necessarily the highest index.
    lastAvailableLevel = index;
    focusTarget = RectTransform::Of(*button->object);
    button->animatedButton->clicked.Add(this, [this, index] { ChooseLevel(index); });
}

void CareerLevelsMenuController::SetRewardNode(const NodeData& node, bool locked) {
    using enum CareerChestVisualState;
    const Ref<CareerRewardButtonHelper> chest = PlaceNode(rewardNodePrefab, buttonRoot, node);
    chest->object->name = node.rewardID;
    const CareerChestVisualState whenReached = CareerProgress::IsClaimed(node.rewardID) ? CLAIMED : CLAIMABLE;
    chest->SetState(locked ? LOCKED : whenReached, node.rewardID);
    // With several chests waiting, the last one that the walk meets is scrolled to.
    if (!locked && whenReached == CLAIMABLE)
        waitingChest = RectTransform::Of(*chest->object);
}

void CareerLevelsMenuController::SetLockNode(const NodeData& node, bool locked) {
    const Ref<CareerLockHelper> gate = PlaceNode(lockNodePrefab, buttonRoot, node);
    // A gate is shut either because the road to it is blocked or because it doesn't let the player
    // pass. The first argument tells these apart: it is true when the gate itself has been
    // reached.
    if (locked || !CareerProgress::LetsPass(node, cupIndex))
        gate->Lock(!locked, RaceGoalManager::Instance()->GetCupCollectedMedals(cupIndex), node.lockRequiredMedals);
    else
        gate->Unlock();
}

void CareerLevelsMenuController::SetNodeLine(const NodeData& from, const NodeData& to, bool locked) {
    constexpr float margin = 50;
    const Ref<SceneObject> line = SceneObject::CreateEmpty("imageRect", linesRoot, TypeOf<RectTransform>());
    const Ref<RectTransform> area = line->Get<RectTransform>();
    const Vec2 span = to.position - from.position;
    // The margin gives level or upright roads an area too. From (0, 100) to (300, 100) it is 350
    // by 50, with its middle at (150, 100). Size and place come before SetPoints, which converts
    // the points to the area's own space as it stands at that moment.
    area->SetSizeDelta({std::abs(span.x) + margin, std::abs(span.y) + margin});
    area->SetAnchoredPosition(from.position + span / 2);

    const auto inWorld = [this](Vec2 point) { return linesRoot->transform->ToWorld({point.x, point.y, 0}); };
    const Ref<CareerCupLineImage> band = line->Add<CareerCupLineImage>();
    // The areas of slanting roads are large and would otherwise catch clicks meant for something
    // else.
    band->takesPointer = false;
    band->SetPoints(lineSprite, inWorld(from.position), inWorld(to.position), RoadColor(locked));
}

void CareerLevelsMenuController::SelectButton(int levelIndex) {
    // Compares the stored index and not the place in the list, which follows the order of the
    // walk.
    for (const Ref<CareerButtonHelper>& button : levelButtons)
        button->SetSelection(button->levelIndexInCup == levelIndex);
}

void CareerLevelsMenuController::SnapTo(const RectTransform& button) {
    // The sizes read below must already include the height that LoadLevels gave the content.
    Ui::LayoutNow();
    const float seen = scrollRect->GetRect().Size().y;
    const float travel = content->Size().y - seen;
    scrollRect->StopMoving();
    // Puts the button in the middle of the view, as a share of the way that the map can scroll.
    // With a content of 2000 and a view of 1000, a button at 1200 gives (1200 - 500) / 1000 = 0.7,
    // and one at 300 is clamped to 0. A map that fits into the view has no way to scroll, and the
    // check also avoids dividing by zero.
    if (travel > 0)
        scrollRect->SetPosition({0, Clamp01((button.AnchoredPosition().y - seen / 2) / travel)});
}

void CareerLevelsMenuController::ChooseLevel(int levelIndex) {
    SelectButton(levelIndex);
    const Ref<CareerLevelDef>& level = careerCup->careerLevelDefs[levelIndex];
    // Compared before careerLevel is overwritten below. Picking the same level again refreshes the
    // details without a slide.
    if (level == GameManager::careerLevel)
        SetDisplayInfo(levelIndex);
    else
        SetCupDisplay(levelIndex);
    GameManager::careerLevel = level;
}

void CareerLevelsMenuController::SetCupDisplay(int levelIndex) {
    using enum Tessaly::EasingType;
    constexpr Vec3 away{200, 0, 0};
    constexpr float secondsOut = 0.1f, secondsIn = 0.25f;
    // Runs when the way out is over, so the details change while the display is faded out. It
    // copies levelIndex, as this method has long returned by then.
    const auto comeBack = [=, this] {
        SetDisplayInfo(levelIndex);
        actionHandler->MoveTo(cupDisplay, away, Vec3::zero, secondsIn, SINE_OUT);
        actionHandler->FadeTo(cupDisplay, 0, 1, secondsIn);
    };
    // Drops a slide still under way from an earlier pick, whose comeBack would otherwise put the
    // former level's details back.
    actionHandler->ClearActions();
    actionHandler->FadeTo(cupDisplay, 1, 0, secondsOut);
    actionHandler->MoveTo(cupDisplay, away, secondsOut, SINE_IN)->Func(comeBack);
}

void CareerLevelsMenuController::SetDisplayInfo(int levelIndex) {
    const CareerLevelDef& level = *careerCup->careerLevelDefs[levelIndex];
    gameMode->SetText(Texts::Of(level.friendlyGameModeText));
    levelName->SetText(Texts::Of(level.friendlyName));
    // The track of an online race is the server's choice.
    const Ref<TrackDef> track = LevelManager::Instance()->GetLevel(level.trackID);
    trackImage->SetSprite(track ? track->trackImage : LevelManager::Instance()->randomIcon);
    // A negative width flips the picture for a track that is driven mirrored.
    trackImage->transform->SetLocalScale({level.mirroredTrack ? -1.0f : 1.0f, 1, 1});

    const GoalStates won = RaceGoalManager::Instance()->GetGoalStates(cupIndex, levelIndex);
    // The order must match that of the level's goals, of the goal states and of medals, as one
    // index runs through all four.
    const std::array texts{primaryGoalInfo, secondaryGoalInfoA, secondaryGoalInfoB};
    for (std::size_t medal = 0; medal < won.size(); ++medal) {
        const Ref<CareerGoalDef> goal = level.Goals()[medal];
        texts[medal]->SetText(goal ? goal->GetText() : "");
        // The list of medals must be as long as the goal states, or at() throws. A level that
        // lacks a goal shows an empty text, but its medal is coloured all the same.
        medals.at(medal)->SetColor(won[medal] ? visibleMedalColor : invisibleMedalColor);
    }
    nextButton->SetActive(true);
}

void CareerLobbyController::Describe(Description<CareerLobbyController>& d) {
    d.Method("StartCareerRace", &CareerLobbyController::StartCareerRace);
}

// Needs GameManager::careerLevel, which the map sets when it loads and at each pick.
void CareerLobbyController::StartCareerRace() {
    const bool isOnline = GameManager::careerLevel->gameType == GameType::MULTIPLAYER;
    if (isOnline)
        MatchmakingHelper::Instance()->SetQueue(std::string(MatchmakingHelper::rankedQueue));
    // Set for both kinds of race, so that one offline clears what an earlier online race left.
    RaceGoalManager::Instance()->SetMultiplayerCareer(isOnline);
    // Both kinds pass through the garage first, so the menu after it is fixed before the garage
    // opens.
    MenuStateController::Instance()->SetGarageForward(isOnline ? Menus::matchmaking : Menus::startCareerRace);
    MenuStateController::OpenMenu(Menus::garage);
}
