#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "race/ghosts/GhostData.h"

class DriftController;
class KartBoostController;
class KartInputController;

/// Samples the player's kart from the start to the end of a race, and posts the drive as a score with its ghost.
class GhostRecorder : public Component {
public:
    void OnCreate() override;
    void OnFixedStep() override;

    /// The very first career race is sampled coarsely, and goes to `OnFirstCareerGhostDone` and not to a leaderboard.
    void SetFirstCareerTry();
    Json GetGhostData() const;
    const std::vector<GhostDataSample>& GetGhostDataSamples() const { return ghostDataSamples; }

    /// With the ghost's text.
    static inline Event<std::string> OnFirstCareerGhostDone;
    static inline Event<> OnFinishRecording;
    static inline Event<> OnSaveRecording;

private:
    void StartRecording();
    void EndRecording();
    void SaveRecording();
    void OnExitButton();
    void FirstCareerRecroded();

    Ref<KartBoostController> boostController;
    Ref<DriftController> driftController;
    Ref<KartInputController> inputController;

    std::vector<GhostDataSample> ghostDataSamples;
    bool isRecording = false;
    bool isFirstCareerTry = false;
    int frame = -1;
    int frameInterval = 3;
};
