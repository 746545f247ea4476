/*
 * Decides once, as each object starts, whether it belongs in the current race, and deactivates it
 * if not. The race is known by its index in the first cup, where a negative index counts as no
 * such race. A zone that stays active waits for the player's own kart, passes its id on to the
 * interface and then switches itself off.
 */
#include "race/tutorials/TutorialTrigger.h"

#include "engine/describe/Description.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneObject.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/FtueCupController.h"
#include "race/core/GameManager.h"
#include "race/core/LevelManager.h"
#include "race/tutorials/Lessons.h"
#include "race/tutorials/SteeringTutorialHelper.h"
#include "race/ui/UIController.h"

void TutorialTrigger::Describe(Description<TutorialTrigger>& d) {
    d.Field("tutorialID", &TutorialTrigger::tutorialID);
}

void TutorialTrigger::OnStart() {
    if (!IsCareerLevel(GameManager::gameType) || !LevelManager::Instance()->IsFtueLevel())
        object->SetActive(false);
}

void TutorialTrigger::OnTrigger(Phase phase, Ref<Collider> other) {
    constexpr float readingTime = 1.5f;
    if (phase != Phase::Enter || !object->ActiveSelf() || !IsOfOwnKart(*other))
        return;
    if (tutorialID == "STEERING")
        SteeringTutorialHelper::Instance()->ToggleText(true, readingTime, SteeringTutorialHelper::steeringKey);
    else if (UIController::Instance())
        UIController::Instance()->OpenTutorial(tutorialID, 0);
    // Together with the ActiveSelf test this makes the zone fire once. It is used up even when
    // there is no UIController to open the panel.
    object->SetActive(false);
}

void TutorialElementHider::Describe(Description<TutorialElementHider>& d) {
    d.Field("raceIndex", &TutorialElementHider::raceIndex);
}

void TutorialElementHider::OnStart() {
    const int running = FtueCupController::Instance()->GetFtueCupRaceIndex();
    // Outside the cup the object goes even with raceIndex -1, which means all cup races, not all
    // races.
    if (running < 0 || (raceIndex >= 0 && raceIndex != running))
        object->SetActive(false);
}

void GivesWayToLessons::Describe(Description<GivesWayToLessons>& d) {
    d.Field("race", &GivesWayToLessons::race);
    d.Field("forGood", &GivesWayToLessons::forGood);
}

void GivesWayToLessons::OnStart() {
    const FtueCupController& firstCup = *FtueCupController::Instance();
    const int running = firstCup.GetFtueCupRaceIndex();
    // With race 2 only index 2 counts; with -1 it is 0 up to and including LessonRace::lightning.
    const bool isTeaching = race >= 0 ? running == race : running >= 0 && running <= LessonRace::lightning;
    const bool isTaught = firstCup.GetFtueCup() && !firstCup.GetNextLevel();
    if (isTeaching || (forGood && isTaught))
        object->SetActive(false);
}
