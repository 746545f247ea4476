#pragma once

#include "engine/scene/Component.h"

#include <string>
#include <string_view>
#include <vector>

class CharacterDef;
class DriftParticleHelper;
class EngineSoundDef;
class KartDecalDef;
class KartSkinDef;
class KartStatsDef;
class KartTrailDef;
class KartUpgradeDef;
class Mesh;
class MeshRenderer;
class Particles;
class Sprite;
class Texture;
class TireVisualController;

/// Sits on the template of each kart model: names the kart, its stats and its paint jobs, ties the model to the race
/// kart's body, and puts on the cosmetics that a player chose.
class KartDef : public Component {
public:
    static void Describe(Description<KartDef>& d);

    void OnFieldsRead() override;

    /// Hands the model's pieces to the controllers of the race kart above it.
    void AttachToParent();
    /// For a kart that is only shown; in a race KartCharacterController seats the driver.
    Ref<SceneObject> SeatDriver(const Ref<CharacterDef>& character);

    bool IsUnLocked() const;
    /// `friendlyName` itself, unless that is the key of a text.
    std::string GetLocalizedName() const;
    std::string GetLocalizedDescription() const;

    // Indices are clamped, and an unknown id stands for the first entry.
    Ref<Texture> GetSkinTexture(int index) const;
    Ref<Texture> GetEffectMap(int index) const;
    Ref<Mesh> GetSkinModel(int index) const;
    const std::string& GetSkinID(int index) const;
    int GetSkinIndex(std::string_view id) const;
    int GetTrailIndex(std::string_view id) const;
    const std::string& GetTrailId(int index) const;
    Ref<SceneObject> GetTrail(int index) const;
    const std::string& GetEmptyTrailID() const { return GetTrailId(0); }
    int GetDecalIndex(std::string_view id) const;

    void UseSkin(std::string_view id);
    void UseTrail(std::string_view id);
    void UseDecal(std::string_view decalJson);

    /// Never the last of several paint jobs.
    const std::string& GetRandomSkinID() const;
    const std::string& GetRandomTrailID(bool allowIAPOnly) const;
    const std::string& GetRandomDecalID(bool allowIAPOnly) const;

    /// All karts share these.
    static const std::vector<Ref<KartTrailDef>>& KartTrails();
    static const std::vector<Ref<KartDecalDef>>& KartDecals();

    std::string kartID;
    std::string friendlyName;
    /// A text key.
    std::string description;
    Ref<Sprite> kartIcon;
    bool hideShoes = true;
    Ref<KartStatsDef> kartStats;
    Ref<KartUpgradeDef> kartUpgrades;
    Ref<EngineSoundDef> engineSound;
    /// The default paint job comes first.
    std::vector<Ref<KartSkinDef>> kartSkins;
    Ref<Sprite> shadowSprite;

    Ref<Transform> characterRoot;
    Ref<Transform> visualRoot;
    Ref<Transform> trailRoot;
    Ref<MeshRenderer> kartModel;
    Ref<Transform> modelRoot;
    Ref<Transform> decalRoot;

    Ref<Particles> GlideParticles;
    Ref<DriftParticleHelper> driftParticles;
    float driftParticleDistance = 0.25f;
    /// Each holds one flame for each exhaust.
    Ref<SceneObject> blueBoost, yellowBoost, violetBoost;
    Ref<SceneObject> damageTrailParticles;
    /// Front right, front left, rear right, rear left.
    std::vector<Ref<TireVisualController>> tireVisuals;
    Ref<Mesh> DefaultMesh;
    std::vector<Ref<SceneObject>> ExhaustParents;

    float shakeSpeed = 30;
    float shakeAmountY = 0.005f;
    float shakeAmountX = 0.001f;
    bool shakeDuringDriving = false;

private:
    const KartSkinDef& SkinAt(int index) const;
    void AttachTyres();
    void AttachEffects();
    void AlignExhausts(const KartSkinDef& skin);
};
