#pragma once

/// How a shader's result meets what is already there. `None` leaves the colours alone and writes depth only.
enum class Blend { Opaque, Alpha, Additive, Multiply, None };
/// Which faces are left out.
enum class Cull { Back, Front, Off };
enum class Wrap { Repeat, Clamp };

/// The settings of a draw that are no shader code. A shader proposes them and a material may overrule it.
struct DrawState {
    static constexpr int opaqueQueue = 2000;
    /// Up to here things are drawn from front to back, then comes the sky, then the rest from back to front.
    static constexpr int lastOpaqueQueue = 2500;
    static constexpr int transparentQueue = 3000;

    Blend blend = Blend::Opaque;
    Cull cull = Cull::Back;
    bool depthWrite = true;
    bool depthTest = true;
    int queue = opaqueQueue;

    /// Sets the blend with the queue and depth writing that usually go with it.
    constexpr void UseBlend(Blend wanted) {
        blend = wanted;
        depthWrite = blend == Blend::Opaque || blend == Blend::None;
        queue = blend == Blend::Opaque ? opaqueQueue : transparentQueue;
    }
};
