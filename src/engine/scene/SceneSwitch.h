#pragma once

class SceneObject;

/// Opens and closes the scenes that `Scenes` was asked for. Only the engine calls it.
namespace SceneSwitch {

/// Opens an empty scene without a name, so that objects have a place before the first load.
void Begin();
void CarryOut();
void End();

SceneObject& ActiveTop();
SceneObject& SurvivorsTop();

} // namespace SceneSwitch
