#include "engine/interface/text/Text.h"
#include "support/GameTest.h"
#include "ui/keys/InputHint.h"

#include <SDL2/SDL_keyboard.h>

namespace {

/// What the keyboard types in the places of A, R and W. Without one, SDL knows of no keyboard.
std::u32string typedByKeys;

} // namespace

/// In place of SDL's own, which tells of the machine's keyboard.
SDL_Keycode SDL_GetKeyFromScancode(SDL_Scancode place) {
    const std::size_t index = place == SDL_SCANCODE_A ? 0 : place == SDL_SCANCODE_R ? 1 : 2;
    return typedByKeys.empty() ? SDLK_UNKNOWN : static_cast<SDL_Keycode>(typedByKeys.at(index));
}

namespace {

using KeyCaps = GameTest;

TEST_F(KeyCaps, BearTheLettersOfThePlayersKeyboardAlsoOnceThatChanges) {
    const Ref<SceneObject> screen = CreateFromJson(R"({"use": "Ui/Screen", "children": [
        {"use": "Ui/Key", "text": "A"}, {"use": "Ui/KeyButton", "hint": "R"}, {"use": "Ui/Key", "text": "W"},
        {"use": "Ui/Key", "text": "Esc"}]})");
    const struct {
        const char* keyboard;
        std::u32string typed;
        std::string caps;
    } cases[] = {{"none", U"", "A R W Esc "},
                 {"French", U"qrz", "Q R Z Esc "},
                 {"Russian", U"фкц", "A R W Esc "},
                 {"Dvorak", U"ap,", "A P W Esc "}};
    for (const auto& [keyboard, typed, caps] : cases) {
        typedByKeys = typed;
        Frames();
        std::string shown;
        for (const Ref<InputHint>& cap : screen->AllInChildren<InputHint>())
            shown += cap->keyName->GetText() + " ";
        EXPECT_EQ(shown, caps) << keyboard;
    }
    typedByKeys.clear();
}

} // namespace
