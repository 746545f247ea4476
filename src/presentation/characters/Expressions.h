#pragma once

#include <string_view>

enum class ExpressionType {
    Default,
    Blink,
    TakingDamage,
    MakingDamage,
    Drifting,
    Bypass,
    Targeted,
    Customisation,
    Customisation2,
    Customisation3,
    Customisation4,
    Victory,
    VictoryVariation,
    Victory2,
    Victory3,
    Victory4,
    Victory5,
    Victory6,
    Victory7,
    Lose,
    Lose2
};

// In the order of the cells of their textures: down the left column of four, then down the right one.
enum class EyeExpressionType { Default, Alert, Bored, Thinking, Closed, ClosedHappy, ClosedShut, SideEye };
enum class MouthExpressionType { Default, OpenMouth, WideGrin, Shock, Yell, Neutral, Pout, Smile };

struct ExpressionState {
    EyeExpressionType eyes = EyeExpressionType::Default;
    MouthExpressionType mouth = MouthExpressionType::Default;
    /// Seconds until the next blink ends it.
    float DisplayTime = 3;
};

/// A face and a state of the rig's Animator that go together.
struct CharacterReaction {
    ::ExpressionType ExpressionType;
    std::string_view AnimationStateName;
};
