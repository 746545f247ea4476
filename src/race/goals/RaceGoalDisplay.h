#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class CareerGoalDef;
class Image;
class Text;

/// One goal of a career level, with its medal and with what the race has counted towards it.
class RaceGoalRow : public Component {
public:
    static void Describe(Description<RaceGoalRow>& d);

    /// Hides the row if there is no goal.
    void SetGoal(Ref<CareerGoalDef> shown);
    /// True once the count is full.
    bool ShowCount();
    void LightMedal();

    Ref<Image> medal;
    Ref<Text> label, count;
    Color unlitColor = Color::black;

private:
    void ShowTimeToBeat();

    Ref<CareerGoalDef> goal;
    int shownCount = -1;
    bool isLit = false;
};

/// The goals of a career level, in its race and after it. In any other race it shows nothing, nor in a new player's
/// cup, whose lessons need all attention.
class RaceGoalDisplay : public Component {
public:
    enum class Moment {
        /// It counts along.
        Race,
        /// When the race has ended it appears, and hands out the medals.
        Finish,
        Results
    };

    static void Describe(Description<RaceGoalDisplay>& d);

    void OnStart() override;
    void OnLateFrame() override;

    Moment moment = Moment::Race;
    /// Off until there is something to show.
    Ref<SceneObject> board;
    std::vector<Ref<RaceGoalRow>> rows;
    /// At the finish, one of these shows.
    Ref<SceneObject> passedRoot, failedRoot;

private:
    Routine ShowVerdict();
};
