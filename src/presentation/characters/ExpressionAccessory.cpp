/*
 * Shows a face by shifting the texture on the renderer's last material to one cell of a grid.
 */
#include "presentation/characters/ExpressionAccessory.h"

#include "engine/base/Log.h"
#include "engine/render/SkinnedRenderer.h"
#include "engine/scene/SceneObject.h"

void ExpressionAccessory::SetOffset(int x, int y) {
    const Ref<SkinnedRenderer> renderer = Get<SkinnedRenderer>();
    if (!renderer) {
        Log::Error("ExpressionAccessory: SetOffset failed because not initialized!");
        return;
    }
    const int lastMaterial = std::max(static_cast<int>(renderer->shared.size()) - 1, 0);
    renderer->Own(lastMaterial)->SetOffset("_MainTex", {x * xOffsetStep, y * yOffsetStep});
}

void ExpressionAccessory::ShowCell(int number) {
    constexpr int rows = 4;
    // Cells are counted down the columns: number 5 gives column 1 and row 1, which the default
    // steps turn into the offset 0.5, -0.25.
    SetOffset(number / rows, number % rows);
}
