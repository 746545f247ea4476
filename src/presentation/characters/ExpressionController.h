#pragma once

#include "engine/scene/Component.h"
#include "presentation/characters/Expressions.h"

#include <optional>

class ExpressionAccessory;

/// The face of a baked driver. An expression holds for its time; then the eyes blink and the default one is back.
class ExpressionController : public Component {
public:
    void OnStart() override;
    void OnFrame() override;

    void SetExpression(ExpressionType type, bool setAsDefault = false);
    /// Takes the place of one that is still waiting.
    void SetExpressionWithDelay(ExpressionType type, float delay, bool setOnlyIfBlinking);
    ExpressionType CurrentExpression() const { return currentExpressionType; }

    float defaultBlinkTimeMin = 3, defaultBlinkTimeMax = 4, blinkDuration = 0.1f;
    float expressionDisplayTimeVarianceMin = 0.9f, expressionDisplayTimeVarianceMax = 1.1f;

private:
    struct Delayed {
        ExpressionType type;
        float secondsLeft;
        bool onlyIfBlinking;
    };

    /// Whether there are both eyes and a mouth.
    bool Initialize();
    void CountDownDelayed();
    void Blink();

    Ref<ExpressionAccessory> eyes, mouth;
    ExpressionType currentExpressionType = ExpressionType::Default, defaultExpressionType = ExpressionType::Default;
    float blinkTimer = 0, nextBlinkTime = defaultBlinkTimeMax;
    /// No routine, which would allocate at every blink.
    std::optional<Delayed> delayed;
};
