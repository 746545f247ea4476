#include "engine/describe/Types.h"

#include "core/widgets/AnimatedHoldButton.h"
#include "core/widgets/AnimationEndTrigger.h"
#include "core/widgets/CircleGestureController.h"
#include "core/widgets/DragHelperImage.h"
#include "core/widgets/DynamicImage.h"
#include "core/widgets/DynamicImageAnimatedButton.h"
#include "core/widgets/FillImage.h"
#include "core/widgets/FloatAnimation.h"
#include "core/widgets/LoopingBar.h"
#include "core/widgets/MyNineSliceImage.h"
#include "core/widgets/PlainShapes.h"
#include "core/widgets/RectShineEffectController.h"
#include "core/widgets/StyledText.h"
#include "core/widgets/UIAnimationHelper.h"
#include "core/widgets/WavyText.h"

void AddWidgetTypes(Types& types) {
    types.Add<StripeImage>();
    types.Add<BorderImage>();
    types.Add<VertexImage>();
    types.Add<DynamicImage>();
    types.Add<DynamicImageStyle>();
    types.Add<FillImage>();
    types.Add<MyNineSliceImage>();

    types.Add<WavyText>();
    types.Add<StyledText>();

    types.Add<FloatAnimation>();
    types.Add<UIAnimationHelper>();
    types.Add<LoopingBar>();
    types.Add<RectShineEffectController>();
    types.Add<CircleGestureController>();
    types.Add<DragHelperImage>();

    types.Add<AnimatedButton>();
    types.Add<AnimatedHoldButton>();
    types.Add<DynamicImageAnimatedButton>();
    types.Add<AnimationEndTrigger>();
}
