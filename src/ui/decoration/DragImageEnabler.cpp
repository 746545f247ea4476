/*
 * Follows the menu's state changes and switches the drag image's pointer input to match.
 */
#include "ui/decoration/DragImageEnabler.h"

#include "core/widgets/DragHelperImage.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"
#include "ui/menu/MenuStateController.h"

#include <algorithm>

void DragImageEnabler::Describe(Description<DragImageEnabler>& d) {
    d.Field("enabledStates", &DragImageEnabler::enabledStates);
}

void DragImageEnabler::OnCreate() {
    MenuStateController::OnMenuStateChanged.Add(this, &DragImageEnabler::OnMenuStateChanged);
}

void DragImageEnabler::OnMenuStateChanged(const std::string& id) {
    // An empty list turns it off on every screen. Before the first change the image keeps its own
    // setting.
    Get<DragHelperImage>()->takesPointer = std::ranges::find(enabledStates, id) != enabledStates.end();
}
