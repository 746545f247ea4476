#pragma once

#include "engine/base/Function.h"
#include "engine/scene/Component.h"

class Image;
class KartDef;
class RectAnimator;
class Sprite;
class Text;

/// Makes the `GarageCard` beside it a kart's, in the paint that it wears. A locked kart keeps its colours, and says
/// what it takes to win it.
class KartItemHelper : public Component {
public:
    static void Describe(Description<KartItemHelper>& d);

    void SetData(const KartDef& kart, Function<void()> onClick) const;
    /// From the stored choice.
    void ShowPaint() const;
    void SetSelected(bool isSelected) const;
    /// From the player's record.
    void ShowGoal() const;

private:
    Ref<SceneObject> goalRoot;
    Ref<Image> goalIcon;
    Ref<Text> goalText;
    Ref<Sprite> trophySprite, blueprintSprite;
    /// Runs while only one blueprint is missing.
    Ref<RectAnimator> lockIconAnimation;
};
