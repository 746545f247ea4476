/*
 * Drives three kinds of rows: a stepper through texts, a number slider and a text field. The first
 * two send their starting value and later changes through one method, which updates the display
 * and then raises OnValueChanged. Listeners added before Init thus hear the starting value too.
 * The text field reports when editing ends, after an optional word filter.
 */
#include "ui/settings/SettingRows.h"

#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/Slider.h"
#include "engine/interface/controls/TextInput.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "social/textfilter/CheckBadWords.h"

#include <algorithm>

void SelectionSettingController::Describe(Description<SelectionSettingController>& d) {
    d.Field("headerText", &SelectionSettingController::headerText, Mark::Required);
    d.Field("selectionText", &SelectionSettingController::selectionText, Mark::Required);
    d.Field("image", &SelectionSettingController::image);
    d.Field("selectionLoops", &SelectionSettingController::selectionLoops);
    d.Field("OnValueChanged", &SelectionSettingController::OnValueChanged);
    d.Method("OnNextButton", &SelectionSettingController::OnNextButton);
    d.Method("OnPreviousButton", &SelectionSettingController::OnPreviousButton);
}

void SelectionSettingController::Init(const std::string& header, std::vector<std::string> values, int index) {
    headerText->SetText(header);
    selectionValues = std::move(values);
    UpdateSelection(index);
}

void SelectionSettingController::UpdateSelection(int index) {
    // Leaves display and listeners alone. Going on would make last -1, and clamp needs an upper
    // bound that isn't below the lower.
    if (selectionValues.empty())
        return;
    const int last = static_cast<int>(selectionValues.size()) - 1;
    // With three texts, 3 wraps to 0 and -1 to 2. Without looping the clamp below stops them at 2
    // and 0.
    if (selectionLoops)
        index = index > last ? 0 : index < 0 ? last : index;
    // Set before the text, because GetSelection reads it.
    currentSelection = std::clamp(index, 0, last);
    selectionText->SetText(GetSelection());
    OnValueChanged.Raise(currentSelection);
}

void SelectionSettingController::Select(std::string_view text) {
    const auto found = std::ranges::find(selectionValues, text);
    // The -1 for an unlisted text selects the last entry if the row loops, and the first if not.
    UpdateSelection(found == selectionValues.end() ? -1 : static_cast<int>(found - selectionValues.begin()));
}

void SelectionSettingController::ToggleImage(bool shown) {
    // The image is optional; without one the text stays visible.
    if (!image)
        return;
    image->SetActive(shown);
    selectionText->object->SetActive(!shown);
}

void SliderSettingController::Describe(Description<SliderSettingController>& d) {
    d.Field("headerText", &SliderSettingController::headerText, Mark::Required);
    d.Field("valueText", &SliderSettingController::valueText, Mark::Required);
    d.Field("slider", &SliderSettingController::slider, Mark::Required);
    d.Field("OnValueChanged", &SliderSettingController::OnValueChanged);
    d.Method("OnSliderChanged", &SliderSettingController::OnSliderChanged);
}

void SliderSettingController::Init(const std::string& header, float min, float max, float defaultValue,
                                   bool wholeNumbers) {
    headerText->SetText(header);
    roundToInt = wholeNumbers;
    // The range and the rounding must be in place before OnSliderChanged takes the first value.
    slider->SetRange(min, max);
    OnSliderChanged(defaultValue);
}

void SliderSettingController::OnSliderChanged(float number) {
    // Text and listeners get the value read back from the slider, so they agree with what it
    // holds. With whole numbers in a range of 0 to 10, 2.6 is set as 3, shown as "3" and raised as
    // 3.
    slider->SetQuietly(roundToInt ? Round(number) : number);
    valueText->SetText(roundToInt ? std::to_string(RoundToInt(slider->Value())) : Texts::Number(slider->Value(), 1));
    OnValueChanged.Raise(slider->Value());
}

void InputSettingController::Describe(Description<InputSettingController>& d) {
    d.Field("headerText", &InputSettingController::headerText, Mark::Required);
    d.Field("inputText", &InputSettingController::inputText, Mark::Required);
    d.Field("checkBadWords", &InputSettingController::checkBadWords);
    d.Method("OnEndEdit", &InputSettingController::OnEndEdit);
}

void InputSettingController::Init(const std::string& header, std::string emptyText, std::string defaultInput) {
    headerText->SetText(header);
    // The exchange tests the flag and sets it in one step, so the first call alone gets past this
    // line.
    if (std::exchange(defaultsSet, true))
        return;
    inputText->SetPlaceholder(std::move(emptyText));
    inputText->SetQuietly(std::move(defaultInput));
}

void InputSettingController::OnEndEdit(const std::string& text) {
    const std::string censored = checkBadWords ? checkBadWords->CensorBadWord(text) : text;
    // Only a row with a filter turns blank text into nullopt; without one even an empty line is
    // raised as it is.
    if (checkBadWords && Trim(censored).empty()) {
        inputText->SetQuietly({});
        OnEditInput.Raise(std::nullopt);
    } else {
        // Listeners get the censored text, while the field keeps what was typed.
        OnEditInput.Raise(censored);
    }
}
