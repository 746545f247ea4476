#pragma once

#include "engine/base/Event.h"
#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"
#include "race/results/RaceResult.h"

#include <optional>
#include <string>
#include <vector>

class CanvasGroup;
class RectTransform;
class ResultItemHelper;
class ResultNameHelper;
class ResultsCameraController;
class ResultsEmotes;
class ResultsPodium;
class Text;

/// The standings of the last race, and the screen that shows them: it sets the podium up at the track, lets the rows
/// slide in when the camera has arrived, and leads on to the menu or into the same race again.
class ResultsController : public Component {
public:
    static void Describe(Description<ResultsController>& d);
    static const Ref<ResultsController>& Instance() { return instance; }

    /// Builds `SortedResults` from the room's results.
    static void SetResults();
    /// 6 if the player isn't among them.
    static int GetLatestPlayerPlacement();

    void OnCreate() override;
    void OnStart() override;

    /// Slides the rows away to show the podium with its name plates, or back.
    void Collapse();
    void OnContinueButton();
    void OnRaceAgainButton();

    const Ref<Transform>& Environment() const { return environment; }
    /// The turn of the set towards the track's podium location.
    Vec3 PodiumRotation() const { return podiumRotation; }

    /// It stays until the next race is finished.
    static inline std::vector<RaceResult> SortedResults;
    static inline Event<> OnLoadResults;
    static inline Event<> NamePopUpShown;

    Ref<ResultsCameraController> resultsCamera;
    Ref<ResultsPodium> podium;
    Ref<ResultsEmotes> emotes;
    Ref<Transform> environment;
    /// Its forward is turned to that of the podium location.
    Ref<Transform> rotationReference;
    Ref<ResultItemHelper> resultItemPrefab;
    Ref<RectTransform> resultRoot;
    Ref<CanvasGroup> resultCanvasGroup;
    Ref<Transform> collapseImage;
    /// Whole slides a second.
    float collapseScrollSpeed = 2.5f;
    Ref<SceneObject> continueButton, raceAgainButton, loadingIndicator;
    Ref<Text> gameIDField;

private:
    void LoadResults();
    Routine FillPodium();
    void MoveToPodiumLocation();
    void ShowGameID();
    void CameraPathingFinished();
    void AskForName();
    void ShowOwnName(const std::string& name);
    void ShowScores();
    Routine Slide();
    void OnLogin(bool success);

    static inline Ref<ResultsController> instance;

    Vec3 podiumRotation;
    /// In the order of `SortedResults`. A driver whose figure couldn't be built has an empty plate.
    std::vector<Ref<ResultItemHelper>> resultItems;
    std::vector<Ref<ResultNameHelper>> namePlates;
    /// The bottom and top offsets of the rows while they are shown.
    Vec2 resultContentRectOffset;
    bool isCollapsed = false;
    RoutineHandle collapseRoutine;
    bool continueButtonPressed = false;
};
