#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

#include <memory>
#include <vector>

class Player;
class ResultNameHelper;

/// Puts the drivers on the podium or beside it, cheering or sulking, and the winner's kart in front of it. Each gets
/// a name plate, which is unseen at first.
class ResultsPodium : public Component {
public:
    static void Describe(Description<ResultsPodium>& d);

    /// `place` counts from 0. Throws if the driver can't be built or has nowhere to stand.
    Ref<ResultNameHelper> SpawnCharacter(std::size_t place, const std::shared_ptr<Player>& player);
    /// Of the drivers that stand by now.
    void AllowGestures() const;
    void SpawnCar(const Player& winner);
    void SetNameAlpha(float alpha);

    std::vector<Ref<SceneObject>> podiumPoints;
    /// Its children are the places of all the others.
    Ref<SceneObject> losersArea;
    Ref<SceneObject> kartRoot;
    Ref<Transform> resultCamera;
    Ref<ResultNameHelper> resultNameHelperPrefab;
    /// By place; the last serves all below it.
    std::vector<Vec3> nameOffsets;
    Vec3 carNameOffset{0, -1, 0};

private:
    Ref<ResultNameHelper> AddNamePlate(const Ref<SceneObject>& parent, Vec3 offset);

    std::vector<Ref<ResultNameHelper>> resultNameHelpers;
    std::vector<std::shared_ptr<Player>> players;
    std::vector<Ref<SceneObject>> characters;
};
