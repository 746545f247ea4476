#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Vectors.h"
#include "engine/scene/Layers.h"

#include <string>
#include <string_view>
#include <vector>

class KartDecalDef;
class MeshRenderer;
class SceneObject;

/// A picture that a player has put on a kart, as the projector that throws it there.
struct Decal {
    std::string DecalId;
    Vec3 Position;
    Vec3 Rotation;
    /// Half of the picture's width and height, and of the projector's depth.
    Vec3 Scale;
    /// It shows on the kart's other side, too.
    bool Mirrored = false;
};

/// Reads the decals that are stored for a kart or that come in a kart record, and shows them.
class DecalManager {
public:
    /// {"decals":[...]}, or the empty text for a kart without a stored list.
    static std::string GetDecalJSONForKart(std::string_view kartID);
    /// The text may come from another device: a broken one gives no decals, and a decal without a size is left out.
    static std::vector<Decal> ConvertDecalJsonArrayToList(std::string_view text);
    static void BuildDecalsToDecalRoot(const std::vector<Decal>& decals, const Ref<SceneObject>& decalRoot,
                                       const std::vector<Ref<KartDecalDef>>& definitions, Layer layer,
                                       const Ref<MeshRenderer>& kartModel);
};
