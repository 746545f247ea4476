#pragma once

#include "engine/scene/Component.h"

#include <optional>
#include <string>
#include <string_view>

class CanvasGroup;
class Text;

/// Makes the CanvasGroup on its object, such as a key cap, show only to those who play with keys or a pad, or only to
/// the others. To a pad a cap tells that one's button; one that names a key which pads don't need is hidden.
class InputHint : public Component {
public:
    static void Describe(Description<InputHint>& d);
    /// Of a text that says what to press: `key` + "_PAD" for those who play with a pad, `key` + "_KEYS" with keys, and
    /// `key` for the others.
    static std::string KeyFor(std::string_view key);

    void OnCreate() override;
    void OnLateFrame() override;

    bool isForKeys = true;
    Ref<Text> keyName, padName;

private:
    /// Its key presses what the KeyPointer has framed, and the frame tells so. Around the cap's own button it would
    /// cross the cap, whatever its key.
    bool IsOutranked() const;

    Ref<CanvasGroup> group;
    /// Of a cap that names a letter: the player's keyboard may have another in that place.
    std::optional<char> usualLetter;
};
