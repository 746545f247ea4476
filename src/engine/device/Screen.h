#pragma once

#include "engine/base/Event.h"
#include "engine/math/Shapes.h"

/// The drawn picture, in pixels from its lower left. An unseen run has one, too, that nothing is drawn on.
namespace Screen {

extern Event<> resized;

int Width();
int Height();
Vec2 Size();
/// The window's own pixels, whatever the resolution.
Vec2 NativeSize();
/// What neither a notch nor round corners hide. Pictures without a window that are wider than 2:1 count as a phone's.
Rect SafeArea();
/// A point of the window, as its events give it, as a pixel of the picture.
Vec2 FromWindow(float x, float y);

/// The picture is stretched over the window, and keeps its scale to it when that changes size.
void SetResolution(int width, int height);
/// Samples a pixel; 1 leaves edges as they are. Software drawing smooths edges by a filter in place of samples.
int Multisampling();
void SetMultisampling(int samples);
/// Larger pictures are halved until they fit, when they are loaded.
int TextureSizeLimit();
void SetTextureSizeLimit(int pixels);
/// How often all but small pictures are halved besides, when they are loaded.
int TextureHalvings();
void SetTextureHalvings(int times);
/// The most frames a second in a window; 0 follows the display.
int FrameRate();
void SetFrameRate(int framesPerSecond);
void SetKeepAwake(bool awake);
/// The mouse's arrow, while it is over the window.
bool ShowsPointer();
void ShowPointer(bool shown);
/// The window fills the display, or goes back to the size and place that it had.
bool IsFull();
void SetFull(bool full);

// For `Device`.
void Reset(int width, int height, bool inWindow);
void FollowWindow(Vec2 points, Vec2 pixels);

} // namespace Screen
