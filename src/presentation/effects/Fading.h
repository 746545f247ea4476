#pragma once

/// Whatever lets the player see through it when it comes too close to the camera.
class Fading {
public:
    /// Has it drawn once like that (`Render::Rehearse`), so that its shaders are there before it is in the way.
    virtual void RehearseFading() const = 0;

protected:
    ~Fading() = default;
};
