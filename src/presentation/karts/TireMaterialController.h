#pragma once

#include "core/SingletonBehaviour.h"

class Material;

/// The two materials that all tyres of a race share: one sharp, one blurred by speed.
class TireMaterialController : public SingletonBehaviour<TireMaterialController> {
public:
    static void Describe(Description<TireMaterialController>& d);

    void OnStart() override;

    bool DontDestroy() const override { return false; }
    const Ref<Material>& GetTireMaterial(bool fast) const { return fast ? fastTireMaterial : slowTireMaterial; }

    Ref<Material> slowTireMaterial, fastTireMaterial;
};
