/*
 * Hands widget types to the `Types` registry one by one, in alphabetical order. A further type
 * needs its definition from an include and its own line in `AddWidgetTypes`. Not every type has a
 * header of its own name: `PlainShapes.h` supplies `BorderImage`, `StripeImage` and `VertexImage`.
 */
#include "core/widgets/AnimatedButton.h"
#include "core/widgets/AnimatedHoldButton.h"
#include "core/widgets/AnimationEndTrigger.h"
#include "core/widgets/CircleGestureController.h"
#include "core/widgets/CoversParent.h"
#include "core/widgets/DragHelperImage.h"
#include "core/widgets/DynamicImage.h"
#include "core/widgets/DynamicImageAnimatedButton.h"
#include "core/widgets/FillImage.h"
#include "core/widgets/FloatAnimation.h"
#include "core/widgets/LoopingBar.h"
#include "core/widgets/MyNineSliceImage.h"
#include "core/widgets/PlainShapes.h"
#include "core/widgets/RectShineEffectController.h"
#include "core/widgets/SnappableScrollRect.h"
#include "core/widgets/StyledText.h"
#include "core/widgets/UIAnimationHelper.h"
#include "core/widgets/WavyText.h"
#include "engine/describe/Types.h"

// `RowPool` and `VertexImage::Vertex` have a `Describe` as well but are not in this list; they
// serve as fields within other types.
void AddWidgetTypes(Types& types) {
    types.Add<AnimatedButton>();
    types.Add<AnimatedHoldButton>();
    types.Add<AnimationEndTrigger>();
    types.Add<BorderImage>();
    types.Add<CircleGestureController>();
    types.Add<CoversParent>();
    types.Add<DragHelperImage>();
    types.Add<DynamicImage>();
    types.Add<DynamicImageAnimatedButton>();
    types.Add<DynamicImageStyle>();
    types.Add<FillImage>();
    types.Add<FloatAnimation>();
    types.Add<LoopingBar>();
    types.Add<MyNineSliceImage>();
    types.Add<RectShineEffectController>();
    types.Add<SnappableScrollRect>();
    types.Add<StripeImage>();
    types.Add<StyledText>();
    types.Add<UIAnimationHelper>();
    types.Add<VertexImage>();
    types.Add<WavyText>();
}
