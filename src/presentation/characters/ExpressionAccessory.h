#pragma once

#include "engine/scene/Component.h"
#include "presentation/characters/Expressions.h"

/// On the eyes or the mouth of a baked driver: shows one of the eight cells of their texture.
class ExpressionAccessory : public Component {
public:
    virtual void SetExpression(const ExpressionState& state) = 0;
    /// Column and row, from the upper left.
    void SetOffset(int x, int y);

    float xOffsetStep = 0.5f, yOffsetStep = -0.25f;

protected:
    void ShowCell(int number);
};

class EyeExpressionAccessory : public ExpressionAccessory {
public:
    void SetExpression(const ExpressionState& state) override { ShowCell(static_cast<int>(state.eyes)); }
};

class MouthExpressionAccessory : public ExpressionAccessory {
public:
    void SetExpression(const ExpressionState& state) override { ShowCell(static_cast<int>(state.mouth)); }
};
