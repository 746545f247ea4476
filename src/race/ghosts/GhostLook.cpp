/*
 * Makes a kart see-through by giving its opaque renderers copies of their materials with a glass
 * shader. `PutOn` gathers those copies in the look that it returns, and `SetOpacity` later
 * recolours just them. A look without materials is valid and changes nothing.
 */
#include "race/ghosts/GhostLook.h"

#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinnedRenderer.h"
#include "engine/scene/SceneObject.h"

GhostLook GhostLook::PutOn(const SceneObject& kart) {
    GhostLook look;
    const Ref<Shader> depthShader = Shader::Find("RizoDadovo/GhostDepth");
    const Ref<Shader> glassShader = Shader::Find("RizoDadovo/GhostShader");
    if (!depthShader || !glassShader)
        return look;

    const Ref<Material> depth = Material::Create(depthShader);
    const auto turnToGlass = [&](Renderer& renderer) {
        std::vector<Ref<Material>>& worn = renderer.shared;
        // The first material decides for the whole renderer: if it is missing or already blends,
        // the renderer keeps what it wears.
        if (worn.empty() || !worn.front() || worn.front()->state.blend != Blend::Opaque)
            return;
        for (Ref<Material>& material : worn) {
            // The copy replaces the entry in this renderer's list, so recolouring it leaves the
            // material that was there before untouched.
            material = Material::Create(material);
            material->SetShader(glassShader);
            look.materials.push_back(material);
        }
        // One material more draws the mesh once more. Its depth comes first, so no inside shows through the glass.
        worn.push_back(depth);
    };
    for (const Ref<MeshRenderer>& renderer : kart.AllInChildren<MeshRenderer>(Inactive::Include))
        turnToGlass(*renderer);
    for (const Ref<SkinnedRenderer>& renderer : kart.AllInChildren<SkinnedRenderer>(Inactive::Include))
        turnToGlass(*renderer);
    look.SetOpacity(tint.a);
    return look;
}

void GhostLook::SetOpacity(float opacity) const {
    for (const Ref<Material>& material : materials)
        material->Set("_Color", Color{tint.r, tint.g, tint.b, opacity});
}
