#pragma once

#include "engine/models/ModelFile.h"

class Clip;
class Material;
class Mesh;

// The assets inside a model, by the name after the "#" of their path. They throw if there is none.

/// By the name of the mesh or of a node that shows it; one sub-mesh for each primitive.
Ref<Mesh> ImportMesh(const ModelFile& model, std::string_view name);
/// Base colour, texture and emission for the standard shader, and gloss if it is smooth.
Ref<Material> ImportMaterial(const ModelFile& model, std::string_view name);
Ref<Clip> ImportClip(const ModelFile& model, std::string_view name);
