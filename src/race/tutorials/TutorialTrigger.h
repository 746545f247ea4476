#pragma once

#include "engine/scene/Component.h"

#include <string>

/// A zone on the track of the very first race. It opens a panel, or with the id "STEERING" the hint on steering, when
/// the player's kart first drives through.
class TutorialTrigger : public Component {
public:
    static void Describe(Description<TutorialTrigger>& d);

    void OnStart() override;
    void OnTrigger(Phase phase, Ref<Collider> other) override;

    std::string tutorialID;
};

/// Deactivates its object outside the races of the first cup.
class TutorialElementHider : public Component {
public:
    static void Describe(Description<TutorialElementHider>& d);

    void OnStart() override;

    /// The only one of those races that keeps it, since they share their tracks; -1 for all.
    int raceIndex = -1;
};

/// Deactivates its object, which tells how to drive, in the races whose lessons do that.
class GivesWayToLessons : public Component {
public:
    static void Describe(Description<GivesWayToLessons>& d);

    void OnStart() override;

    /// The only race that it gives way to; -1 for all that have lessons.
    int race = -1;
    /// It also stays away after the first cup, from those who have driven all its races.
    bool forGood = false;
};
