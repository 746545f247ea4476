/*
 * Swaps one sheet in and out below a shared root object, where a non-null sheet is what counts as
 * open.
 */
#include "ui/popups/TopLayer.h"

#include "engine/assets/Assets.h"
#include "engine/describe/Description.h"
#include "engine/interface/Ui.h"

void TopLayer::Describe(Description<TopLayer>& d) {
    d.Field("root", &TopLayer::root, Mark::Required);
}

Ref<SceneObject> TopLayer::Open(const std::string& name) {
    const Ref<SceneObject> original = Assets::Load<SceneObject>("Sheets/" + name);
    if (!original)
        return {};
    // Comes after the load has succeeded, so an unknown name leaves the present sheet open.
    Close();
    // Else what is typed would go on into a field below.
    Ui::Focus({});
    root->SetActive(true);
    sheet = SceneObject::Create(original, root);
    return sheet;
}

void TopLayer::Close() {
    if (sheet)
        sheet->Destroy();
    sheet = nullptr;
    root->SetActive(false);
}

bool TopLayer::IsOpen() {
    return Instance() && Instance()->sheet;
}

// The sheet's own objects stay uncovered.
bool TopLayer::Covers(const SceneObject& object) {
    return IsOpen() && !object.IsWithin(*Instance()->sheet);
}
