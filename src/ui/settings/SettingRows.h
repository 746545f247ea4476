#pragma once

// Rows that look like those of the options, for screens whose choices are no settings.

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

#include <optional>

class CheckBadWords;
class Slider;
class Text;
class TextInput;

/// Steps through a list of texts. Its template is Ui/SelectionSetting.
class SelectionSettingController : public Component {
public:
    Event<int> OnValueChanged;

    static void Describe(Description<SelectionSettingController>& d);

    void Init(const std::string& header, std::vector<std::string> values, int index);
    void UpdateSelection(int index);
    void OnNextButton() { UpdateSelection(currentSelection + 1); }
    void OnPreviousButton() { UpdateSelection(currentSelection - 1); }
    /// A text that isn't listed counts as the one before the first.
    void Select(std::string_view text);
    int CurrentSelection() const { return currentSelection; }
    const std::string& GetSelection() const { return selectionValues.at(currentSelection); }
    /// The image takes the place of the text.
    void ToggleImage(bool shown);

    bool selectionLoops = true;

private:
    Ref<Text> headerText, selectionText;
    Ref<SceneObject> image;
    std::vector<std::string> selectionValues;
    int currentSelection = 0;
};

/// Picks a number. Its template is Ui/SliderSetting.
class SliderSettingController : public Component {
public:
    Event<float> OnValueChanged;

    static void Describe(Description<SliderSettingController>& d);

    void Init(const std::string& header, float min, float max, float defaultValue, bool wholeNumbers);
    void OnSliderChanged(float number);

private:
    Ref<Text> headerText, valueText;
    Ref<Slider> slider;
    bool roundToInt = false;
};

/// Takes a line of text. Its template is Ui/InputSetting.
class InputSettingController : public Component {
public:
    /// Tells nothing where the filter has left no text.
    Event<std::optional<std::string>> OnEditInput;

    static void Describe(Description<InputSettingController>& d);

    /// After the first call only the header changes, so that what the player has written stays.
    void Init(const std::string& header, std::string emptyText, std::string defaultInput);
    void OnEndEdit(const std::string& text);

private:
    Ref<Text> headerText;
    Ref<TextInput> inputText;
    Ref<CheckBadWords> checkBadWords;
    bool defaultsSet = false;
};
