#pragma once

#include "engine/base/Event.h"
#include "engine/interface/controls/Control.h"

class Text;

/// One line for the player to write in.
///
/// In content: {"text", "placeholder", "editable", "characterLimit", "label", "placeholderLabel", "caret", "changed",
/// "ended"}. The label is aligned left and fills a parent with a mask; the caret is its child, anchored at its left.
class TextInput : public Control {
public:
    Event<std::string> changed;
    /// The field has lost the keys: by Enter, a press elsewhere, or Escape, which also takes back what was written.
    Event<std::string> ended;
    bool editable = true;
    /// While the player writes here, the keys do nothing else. In content "keepsKeys".
    bool keepsKeys = false;
    /// How much the player can write, in UTF-16 units; 0 for any length.
    int characterLimit = 0;

    static void Describe(Description<TextInput>& d);

    const std::string& GetText() const { return text; }
    void SetText(std::string words);
    void SetQuietly(std::string words);
    void SetPlaceholder(std::string words);
    /// The player writes here, and has changed something.
    bool IsBeingEdited() const { return HasFocus() && text != textBefore; }

    void OnEnable() override;
    void OnFrame() override;
    void OnKeyboardFocus(bool gained) override;

private:
    void Edit();
    void Insert(std::string_view typed);
    void ApplyEditingKeys();
    std::size_t Before(std::size_t offset) const;
    std::size_t After(std::size_t offset) const;
    void Show();
    void ShowCaret();

    std::string text;
    /// When the player began to write.
    std::string textBefore;
    std::string placeholder;
    Ref<Text> label;
    Ref<Text> placeholderLabel;
    Ref<RectTransform> caret;

    std::size_t caretOffset = 0;
    double blinkBegin = 0;
};
