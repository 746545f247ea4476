#include "support/Finger.h"

#include "engine/input/InputFeed.h"
#include "engine/interface/RectTransform.h"
#include "engine/interface/Ui.h"
#include "support/EngineTest.h"

Vec2 Finger::On(const Ref<SceneObject>& object) {
    return Ui::ScreenCentre(*object->Get<RectTransform>());
}

Finger& Finger::Press(Vec2 pixel) {
    position = pixel;
    Input::BeginTouch(id, position);
    return Hold(1);
}

Finger& Finger::MoveBy(Vec2 pixels) {
    position += pixels;
    Input::MoveTouch(id, position);
    return Hold(1);
}

Finger& Finger::Hold(int frames) {
    TestEngine::Frames(frames);
    return *this;
}

Finger& Finger::Lift() {
    Input::EndTouch(id);
    return Hold(1);
}
