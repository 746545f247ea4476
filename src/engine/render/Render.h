#pragma once

#include "engine/base/Event.h"
#include "engine/render/Picture.h"

class Camera;
class DrawList;
class SceneObject;
class View;

/// Draws the frame: each camera in its order, then the overlay.
namespace Render {

/// Set while a camera draws whose projection mirrors the picture.
inline bool invertCulling = false;
/// Raised for each camera that draws and once for the overlay; never in an unseen run.
extern Event<DrawList&> collecting;

struct Counts {
    int calls = 0;
    int triangles = 0;
};

/// What the cameras saw in the last frame, drawn or unseen.
std::span<const View> Views();
Counts LastCounts();
/// The last frame; empty in an unseen run.
Picture LastPicture();
/// False, with a line in the log, if nothing was drawn or the file can't be written.
bool SavePicture(const std::string& path);

/// In the next frame all that can be drawn below `object`, hidden or not, is drawn once, shrunk to nothing. Its shaders
/// are compiled then, and not in the middle of the game, when it first appears. `density` is its renderers' by then.
void Rehearse(const SceneObject& object, float density = 1);
/// Does that now, but for no longer than about so many real seconds, and tells whether all is done. If not, the cameras
/// draw nothing on the screen in this frame, which something must cover, and the rest is left for the next call.
bool GoOnRehearsing(double seconds);

// For the program's frame and `Camera`.
void Begin();
void Frame();
void Draw(Camera& camera);
void End();

} // namespace Render
