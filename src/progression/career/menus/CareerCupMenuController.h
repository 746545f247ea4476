#pragma once

#include "engine/scene/Component.h"

class FillImage;
class Graphic;
class Image;
class Material;
class SnappableScrollRect;
class Text;

/// A cup with the medals won in it: a card of the cup screen, or the head of its map.
class CupButtonController : public Component {
public:
    static void Describe(Description<CupButtonController>& d);

    /// The cup with this index in the career.
    void Set(int cupIndex);
    void Lock();

    Ref<Text> cupHeader, primaryMedalsProgress, secondaryMedalsProgress;
    Ref<Image> headerBG, trophyImage;
    /// Only a card has these.
    Ref<FillImage> BGImage;
    Ref<Graphic> BGExtender;
    Ref<Material> lockedMaterial;
    Ref<SceneObject> unlockedRoot, lockedRoot, newRoot;
    /// Tells how many chests wait in the cup.
    Ref<SceneObject> chestsRoot;
};

/// The screen on which the player picks a cup of the career. It opens where a chest waits, or else at the cup that was
/// picked last.
class CareerCupMenuController : public Component {
public:
    static void Describe(Description<CareerCupMenuController>& d);

    void OnEnable() override;
    void LoadLevels();

    Ref<SnappableScrollRect> scrollRect;
    Ref<SceneObject> buttonRoot;
    Ref<CupButtonController> cupButtonPrefab;
    Ref<Text> primaryGoalProgress, secondaryGoalProgress;

private:
    void AddButton(int cupIndex);

    /// Among the cups that are listed; 0 if the selected one isn't.
    int shownCupIndex = 0;
};
