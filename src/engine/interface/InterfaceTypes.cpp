/*
 * Registers the interface's types with the engine's `Types`, in four groups: the basics of
 * drawing, text, layout and controls. The includes supply the definitions of the classes named in
 * the calls. `SpriteGraphic`, which `Image` names as its base, has no entry of its own here.
 * `ScrollView` is the one type whose pass and order are set explicitly; the others are added with
 * nothing more than their class.
 */
#include "engine/interface/InterfaceTypes.h"

#include "engine/describe/Types.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Effects.h"
#include "engine/interface/Image.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/controls/ScrollView.h"
#include "engine/interface/controls/Slider.h"
#include "engine/interface/controls/TextInput.h"
#include "engine/interface/controls/Toggle.h"
#include "engine/interface/layout/LayoutGroups.h"
#include "engine/interface/layout/LayoutItem.h"
#include "engine/interface/layout/SafeArea.h"
#include "engine/interface/text/Font.h"
#include "engine/interface/text/LocalizedText.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"

void AddInterfaceTypes(Types& types) {
    types.Add<RectTransform>();
    types.Add<Canvas>();
    types.Add<CanvasGroup>();
    types.Add<Graphic>();
    types.Add<Image>();
    types.Add<Mask>();
    types.Add<Outline>();
    types.Add<Shadow>();

    types.Add<Font>();
    types.Add<InlinePictures>();
    types.Add<Text>();
    types.Add<LocalizedText>();

    types.Add<Row>();
    types.Add<Column>();
    types.Add<Grid>();
    types.Add<LayoutItem>();
    types.Add<SizeFitter>();
    types.Add<SafeArea>();

    types.Add<Button>();
    types.Add<Toggle>();
    types.Add<ToggleGroup>();
    types.Add<Slider>();
    types.Add<TextInput>();
    // What follows the content, such as a list that recycles its rows, sees where it is in this frame.
    types.Add<ScrollView>().Order(Pass::Late, -100);
}
