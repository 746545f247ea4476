#pragma once

#include "engine/documents/Json.h"

/// A .glb file as the JSON of a template: a root with the scene's nodes below it, each with a renderer if it has a
/// mesh. A material named N is content/Materials/N.json if there is one. A node's extras "layer" and "lightMap" are
/// taken over.
Json ReadModelTemplate(const std::string& path);
