/*
 * Scales the image by the larger of the two ratios between parent and sprite.
 */
#include "core/widgets/CoversParent.h"

#include "engine/interface/Image.h"
#include "engine/interface/RectTransform.h"
#include "engine/render/Sprite.h"

#include <algorithm>

void CoversParent::OnLateFrame() {
    const Ref<Sprite>& sprite = Get<Image>()->GetSprite();
    if (!sprite)
        return;
    RectTransform& rect = *Get<RectTransform>();
    const Vec2 room = rect.ParentRect()->Size(), size = sprite->Size();
    // A 100 by 100 sprite in 400 by 300 takes factor 4.
    rect.SetSizeDelta(size * std::max(room.x / size.x, room.y / size.y) * zoom);
}
