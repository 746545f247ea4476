#include "support/Display.h"

#include "engine/input/InputFeed.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/Scenes.h"
#include "race/ui/UIController.h"
#include "support/EngineTest.h"

#include <algorithm>

namespace {

bool IsFadedOut(const Ref<SceneObject>& object) {
    if (!object)
        return false;
    const Ref<CanvasGroup> group = object->Get<CanvasGroup>();
    return (group && group->alpha < 0.01f) || IsFadedOut(object->Parent());
}

} // namespace

std::vector<std::string> Display::Words() {
    std::vector<std::string> words;
    for (const Ref<Text>& text : Scenes::FindAll<Text>())
        if (!text->GetText().empty() && !IsFadedOut(text->object))
            words.push_back(text->GetText());
    return words;
}

bool Display::Shows(std::string_view words) {
    return std::ranges::count(Words(), words) > 0;
}

void Display::Press(Key key) {
    for (const bool down : {true, false}) {
        Input::FeedKey(key, down);
        TestEngine::Frames();
    }
}

void Display::Answer(Key key) {
    constexpr int framesToRead = 25;
    TestEngine::Frames(framesToRead);
    Press(key);
}

Ref<SceneObject> Display::Piece(std::string_view name) {
    return UIController::Instance()->object->Find(name);
}
