/*
 * Edits one line of UTF-8 text with a caret while the control has the keyboard focus. Each such
 * frame takes in typed characters, then the editing keys, then redraws and reports a change;
 * Escape puts back the text kept since the focus came, and Enter or Escape gives the focus up.
 * `caretOffset` counts bytes and has to lie at the start of a character or at the end of the text,
 * which is why it moves by Before and After.
 */
#include "engine/interface/controls/TextInput.h"

#include "engine/describe/Description.h"
#include "engine/documents/Unicode.h"
#include "engine/input/Input.h"
#include "engine/interface/Ui.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

namespace {

constexpr double blinkPeriod = 1;

// Bytes of the form 10xxxxxx continue a UTF-8 character. The end of the text counts as outside, so
// a step can stop there.
bool IsInsideCharacter(const std::string& text, std::size_t offset) {
    return offset < text.size() && (text[offset] & 0xC0) == 0x80;
}

// For "aé" and an end of 3 this gives 2, since é takes two bytes.
std::size_t CharactersBefore(const std::string& text, std::size_t end) {
    std::size_t count = 0;
    for (std::size_t offset = 0; offset < end; ++offset)
        count += !IsInsideCharacter(text, offset);
    return count;
}

} // namespace

void TextInput::Describe(Description<TextInput>& d) {
    d.Base<Control>();
    d.Field("text", &TextInput::text);
    d.Field("placeholder", &TextInput::placeholder);
    d.Field("editable", &TextInput::editable);
    d.Field("keepsKeys", &TextInput::keepsKeys);
    d.Field("characterLimit", &TextInput::characterLimit);
    d.Field("label", &TextInput::label);
    d.Field("placeholderLabel", &TextInput::placeholderLabel);
    d.Field("caret", &TextInput::caret);
    d.Field("changed", &TextInput::changed);
    d.Field("ended", &TextInput::ended);
    d.Method("SetText", &TextInput::SetText);
}

void TextInput::SetText(std::string words) {
    if (words == text)
        return;
    SetQuietly(std::move(words));
    changed.Raise(text);
}

void TextInput::SetQuietly(std::string words) {
    text = std::move(words);
    // The old offset might lie past the new text or inside one of its characters.
    caretOffset = text.size();
    Show();
}

void TextInput::SetPlaceholder(std::string words) {
    placeholder = std::move(words);
    if (placeholderLabel)
        placeholderLabel->SetText(placeholder);
}

void TextInput::OnEnable() {
    Control::OnEnable();
    if (!placeholder.empty())
        SetPlaceholder(placeholder);
    Show();
}

void TextInput::OnFrame() {
    if (!HasFocus())
        return;
    if (editable && IsInteractable())
        Edit();
    // This comes before the focus is given up, so that `ended` reports the restored text.
    if (Input::KeyPressed(Key::Escape))
        SetText(textBefore);
    if (Input::KeyPressed(Key::Enter) || Input::KeyPressed(Key::Escape))
        Ui::Focus({});
}

void TextInput::OnKeyboardFocus(bool gained) {
    if (gained)
        textBefore = text;
    caretOffset = text.size();
    blinkBegin = Time::RealNow();
    if (!object->IsDestroyed())
        Show();
    if (!gained)
        ended.Raise(text);
}

void TextInput::Edit() {
    const std::size_t sizeBefore = text.size();
    const std::size_t caretBefore = caretOffset;
    Insert(Input::Typed());
    const std::size_t sizeWithTyped = text.size();
    ApplyEditingKeys();
    // Typing only lengthens the text and the keys only shorten it, so each step is compared by
    // itself: a letter typed and erased in one frame, from 5 to 6 to 5 bytes, still counts as an
    // edit.
    const bool edited = sizeWithTyped != sizeBefore || text.size() != sizeWithTyped;
    if (caretOffset != caretBefore)
        blinkBegin = Time::RealNow();
    Show();
    if (edited)
        changed.Raise(text);
}

void TextInput::Insert(std::string_view typed) {
    for (const char32_t code : Texts::ToCodePoints(typed)) {
        const std::string character = Texts::ToUtf8(std::u32string_view(&code, 1));
        // Control characters are dropped. A character that would break the limit is skipped
        // without ending the loop, so a shorter one after it may still fit.
        if (code < U' ' || (characterLimit > 0 && Texts::Length(text + character) > characterLimit))
            continue;
        text.insert(caretOffset, character);
        caretOffset += character.size();
    }
}

void TextInput::ApplyEditingKeys() {
    if (Input::KeyRepeated(Key::Backspace)) {
        // In "aé" the caret goes from 3 to 1 and both bytes of é are erased; at offset 0 nothing
        // is.
        const std::size_t end = std::exchange(caretOffset, Before(caretOffset));
        text.erase(caretOffset, end - caretOffset);
    }
    if (Input::KeyRepeated(Key::Delete))
        text.erase(caretOffset, After(caretOffset) - caretOffset);
    if (Input::KeyRepeated(Key::Left))
        caretOffset = Before(caretOffset);
    if (Input::KeyRepeated(Key::Right))
        caretOffset = After(caretOffset);
    if (Input::KeyPressed(Key::Home))
        caretOffset = 0;
    if (Input::KeyPressed(Key::End))
        caretOffset = text.size();
}

std::size_t TextInput::Before(std::size_t offset) const {
    while (offset > 0 && IsInsideCharacter(text, --offset)) {
    }
    return offset;
}

std::size_t TextInput::After(std::size_t offset) const {
    while (offset < text.size() && IsInsideCharacter(text, ++offset)) {
    }
    return offset;
}

void TextInput::Show() {
    if (placeholderLabel)
        placeholderLabel->SetEnabled(text.empty());
    if (!label)
        return;
    // Tags that the player types have to appear as plain characters.
    label->SetMarkup(false);
    label->SetText(text);
    if (caret)
        ShowCaret();
}

void TextInput::ShowCaret() {
    const bool writing = HasFocus() && editable;
    // When nobody writes, the distance is 0, so a long text slides back to its beginning.
    const float distance = writing ? label->DistanceTo(CharactersBefore(text, caretOffset)) : 0;
    caret->object->SetActive(writing && std::fmod(Time::RealNow() - blinkBegin, blinkPeriod) < blinkPeriod / 2);
    caret->SetAnchoredPosition({distance, caret->AnchoredPosition().y});

    // A long text slides under the mask, so that the caret stays in sight.
    RectTransform& line = label->GetRect();
    // A caret 2 wide at 190 in a line of 150 moves the text 42 to the left.
    const float overhang = std::max(distance + caret->Size().x - line.Size().x, 0.0f);
    line.SetAnchoredPosition({-overhang, line.AnchoredPosition().y});
}
