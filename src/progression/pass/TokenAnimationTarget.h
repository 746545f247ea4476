#pragma once

#include "engine/scene/Component.h"

class Image;
class Text;

/// Shows how far the player's pass tokens have come towards the next tier. Flying tokens make it count up.
class TokenAnimationTarget : public Component {
public:
    static void Describe(Description<TokenAnimationTarget>& d);

    void OnEnable() override;

    virtual void UpdateTokens(int tokens);

protected:
    Ref<Image> fillImage;
    /// The second may be missing.
    Ref<Text> tokenAmountText, tierText;
};

/// How many more tokens somebody without the pass may earn before the allowance refills. It hides for who has the pass.
class FreeTokenCounter : public Component {
public:
    static void Describe(Description<FreeTokenCounter>& d);

    void OnEnable() override;
    void UpdateTokens(int tokens);

private:
    Ref<Text> textField;
    Ref<SceneObject> root;
};
