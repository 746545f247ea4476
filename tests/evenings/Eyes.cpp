#include "evenings/Eyes.h"

#include "engine/assets/Assets.h"
#include "engine/assets/Theme.h"
#include "engine/base/Strings.h"
#include "engine/device/Screen.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "engine/interface/Placement.h"
#include "engine/interface/Ui.h"
#include "engine/interface/controls/Control.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "support/Finger.h"

#include <algorithm>

namespace {

constexpr float leastOpacity = 0.3f;

bool IsWithinReach(const Control& control) {
    const Vec2 pixel = Finger::On(control.object);
    if (!control.IsInteractable() || !Rect::Between({}, Screen::Size()).Contains(pixel))
        return false;
    const Ref<Graphic> topmost = Ui::GraphicAt(pixel);
    return topmost && topmost->InParents<Control>() == &control;
}

/// Others tell of a sale, a price or an amount.
bool CallsThePlayer(std::string_view words) {
    return words == "!" || words == "New" || ParseNumber<int>(words);
}

bool IsBadge(const Graphic& graphic) {
    const auto badge = Assets::Load<SceneObject>("Ui/Badge");
    const auto* image = dynamic_cast<const Image*>(&graphic);
    // The template may have been loaded anew since a screen was made from it, with a sprite of its own.
    return image && image->GetSprite() && image->GetSprite()->path == badge->Get<Image>()->GetSprite()->path &&
           image->GetColor() == Theme::ColorOf("Coral") && CallsThePlayer(image->InChildren<Text>()->GetText());
}

} // namespace

bool Sight::Says(std::string_view text) const {
    return std::ranges::find(words, text) != words.end();
}

bool Sight::Has(std::string_view piece) const {
    return std::ranges::find(pieces, piece) != pieces.end();
}

std::string Sight::Path() const {
    return button ? button->Path() : "what has gone";
}

std::vector<Sight> Eyes::Look() {
    std::vector<Sight> sights;
    std::vector<Placement> placements;
    for (const Canvas* canvas : Canvas::Running()) {
        if (!canvas->IsRoot() || canvas->mode == Canvas::Mode::World)
            continue;
        GatherPlacements(*canvas, placements);
        for (const Placement& placement : placements) {
            const Graphic& graphic = *placement.graphic;
            const Ref<Control> control = graphic.InParents<Control>();
            if (!control)
                continue;
            auto sight = std::ranges::find(sights, control->object, &Sight::button);
            if (sight == sights.end())
                sight = sights.insert(sight, {control->object, Finger::On(control->object)});
            if (placement.tint.a < leastOpacity)
                continue;
            if (const auto* text = dynamic_cast<const Text*>(&graphic); text && !text->GetText().empty())
                sight->words.push_back(text->GetText());
            else
                sight->pieces.push_back(graphic.object->name);
            sight->isMarked |= IsBadge(graphic);
        }
    }
    std::erase_if(sights, [](const Sight& sight) { return !IsWithinReach(*sight.button->Get<Control>()); });
    return sights;
}
