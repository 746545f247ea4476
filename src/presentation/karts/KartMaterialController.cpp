/*
 * Tints a kart by swapping the first material of its body and driver renderers for private copies.
 * Init pairs each renderer with its original and its copy, ChangeColor puts the copies in, and
 * ResetMaterials puts the originals back.
 */
#include "presentation/karts/KartMaterialController.h"

#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "kart/data/KartDef.h"
#include "presentation/characters/ExpressionAccessory.h"

void KartMaterialController::Init() {
    // The search happens on the first call only, so the model has to be in place by then.
    if (std::exchange(init, true))
        return;
    const Ref<KartDef> kart = InChildren<KartDef>();
    if (!kart)
        return;
    Remember(kart->kartModel);
    // The face changes its own materials, and is left as it is.
    for (const Ref<Renderer>& piece : kart->characterRoot->AllInChildren<Renderer>())
        if (!piece->Get<ExpressionAccessory>())
            Remember(piece);
}

void KartMaterialController::Remember(const Ref<Renderer>& renderer) {
    const Ref<Material>& original = renderer->shared.at(0);
    tintables.push_back({renderer, original, Material::Create(original)});
}

void KartMaterialController::ChangeColor(Color newColor) {
    Init();
    // The copies are made once and kept, so a further change of colour only sets a value on them.
    for (const Tintable& tintable : tintables) {
        tintable.copy->Set("_Color", newColor);
        if (tintable.renderer)
            tintable.renderer->shared.at(0) = tintable.copy;
    }
}

void KartMaterialController::ResetMaterials() {
    for (const Tintable& tintable : tintables)
        if (tintable.renderer)
            tintable.renderer->shared.at(0) = tintable.original;
}
