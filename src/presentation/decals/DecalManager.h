#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/base/OrderedMap.h"
#include "engine/math/Quat.h"
#include "presentation/decals/Decal.h"

class KartDecalDef;
class KartDef;
class Material;
class MeshRenderer;

/// Keeps the decals of the player's karts from launch to launch, makes up those of computer drivers, and turns either
/// into meshes on a kart.
class DecalManager : public SingletonBehaviour<DecalManager> {
public:
    static void Describe(Description<DecalManager>& d);

    void OnEnable() override;
    void OnDisable() override;
    void OnQuit() override;

    void LoadDecalFromProtectedStore();
    void CreateJsonAndSaveToProtectedStore();

    /// With a record in every slot. Like the next one, it holds until another kart gets its first list.
    std::vector<Decal>& GetDecalDefsWithKartID(const std::string& kartID);
    const Decal* GetDecalWithKartId(std::string_view kartID) const;
    bool IsDecalSelected(std::string_view kartID) const;
    /// A kart's first decal goes to its default place; later ones stay where the last one was.
    void ChangeDecal(const std::string& kartID, const std::string& decalID);
    void SetDecalTransform(const std::string& kartID, Vec3 position, Quat rotation, Vec3 scale, bool mirrored);
    void SetDecalMirrored(const std::string& kartID, bool mirrored);

    /// {"decals":[...]}, or the empty text for a kart without a list.
    std::string GetDecalJSONForKart(std::string_view kartID) const;
    std::string GetRandomDecalSettingForBot(const KartDef& kart) const;
    /// The text may come from another device: a broken one gives no decals.
    static std::vector<Decal> ConvertDecalJsonArrayToList(std::string_view text);

    /// Replaces what `decalRoot` shows, unless the list is empty. On any layer but "garage" it becomes one mesh.
    void BuildDecalsToDecalRoot(const std::vector<Decal>& decals, SceneObject& decalRoot,
                                const std::vector<Ref<KartDecalDef>>& definitions, std::string_view layer,
                                const Ref<MeshRenderer>& kartModel) const;

    /// For each kart, the places from which its computer drivers choose.
    std::vector<KartDecalSave> BotSaves;
    /// Each has a kart's id as its `DecalId`.
    std::vector<Decal> DefaultDecals;
    Ref<SceneObject> decalTemplate;
    float decalOffsetFromSurface = 0.003f;
    /// A little more, so that the two don't flicker where they overlap.
    float mirroredDecalOffsetFromSurface = 0.004f;

private:
    void SaveDecals(std::string closedState);
    Decal& SelectedDecal(const std::string& kartID);
    void SpawnDecal(SceneObject& decalRoot, const Decal& decal, bool onOtherSide, const Ref<Material>& material,
                    const Ref<MeshRenderer>& kartModel) const;

    OrderedMap<std::string, std::vector<Decal>> DecalSaves;
};
