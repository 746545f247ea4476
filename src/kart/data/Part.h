#pragma once

#include "engine/scene/Component.h"

/// Marks an object as a kart's part. What a part does is up to its PartDef.
class Part : public Component {};
