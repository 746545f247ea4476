#pragma once

#include "engine/scene/Layers.h"

#include <map>
#include <string>
#include <vector>

template<class T>
class Description;

/// What holds for all scenes, from content/Project.json.
struct ProjectSettings {
    double fixedStep = 0.02;
    /// Scenes are numbered by this list; the first is where the program starts.
    std::vector<std::string> scenes;
    /// The window's picture; empty for none.
    std::string icon;
    std::vector<std::string> layers{"default"};
    std::vector<std::string> tags{""};
    /// For a layer, the layers whose colliders its own meet. A pair needs to be named once; others never meet.
    std::map<std::string, std::vector<std::string>> meetings;

    static void Describe(Description<ProjectSettings>& d);
    static const ProjectSettings& Current();
    /// False, with a line in the log, if the file can't be read.
    static bool Load();

    LayerMask LayersThatMeet(Layer layer) const;
};
