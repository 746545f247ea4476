#pragma once

#include "engine/base/Ref.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

class Json;

/// One entry of the options: its definition, and the player's value if it has one. Asked for a value of another kind
/// than its own it gives a neutral one, and it takes none.
class Setting : public Linked {
public:
    enum class SettingType {
        SLIDER,
        SELECTION,
        TOGGLE,
        BUTTON,
        MAIL,
        POPUP,
        /// A popup that is only offered where the system doesn't ask for tracking permission itself.
        POPUP_NOT_IOS14,
        RESTORE_PURCHASES,
        /// No row, but the layout of its category.
        CONTAINER_TYPE,
        FACEBOOK,
        INSTAGRAM,
        TWITTER,
        DISCORD,
        MULTIBUTTON,
        DELETE,
        /// A picture of another setting's value.
        VISUALIZER,
        ACTION
    };
    enum class SliderType { INTEGER, FLOAT };
    enum class SliderFormatting { PERCENTAGE, INT, FLOAT };
    enum class RequiredFeature { GYROSCOPE };

    /// Empty for an unknown type, and for a link that the game data lacks.
    static Ref<Setting> FromDefinition(std::string id, std::string category, const Json& definition);

    /// Takes the player's value from a stored entry, if it holds one that fits.
    void Overlay(const Json& stored);
    Json ToStored() const;

    float SliderValue() const { return slider.value; }
    void SetSliderValue(float value);
    float SliderMinValue() const { return slider.min; }
    float SliderMaxValue() const { return slider.max; }
    float SliderDefaultValue() const { return slider.defaultValue; }
    SliderType SlidersType() const { return slider.type; }
    SliderFormatting SlidersFormatting() const { return slider.formatting; }
    int SliderDecimalCount() const { return slider.decimalCount; }

    int CurrentSelection() const { return selection.index; }
    /// An index that the list doesn't have is ignored.
    void SetCurrentSelection(int index);
    int SelectionDefaultValue() const { return selection.defaultIndex; }
    const std::vector<std::string>& SelectionValues() const { return selection.values; }
    std::string_view SelectedValue() const;
    bool IsSelected(std::string_view option) const { return SelectedValue() == option; }

    bool ToggleValue() const { return toggle.value; }
    void SetToggleValue(bool on) { toggle.value = on && settingType == SettingType::TOGGLE; }
    bool ToggleDefaultValue() const { return toggle.defaultValue; }

    /// The key of a link, or the name of an action, a layout or the setting that is pictured.
    const std::string& RawStringValue() const { return rawValue; }

    std::string settingID;
    /// The key of its row's title.
    std::string friendlyName;
    /// The path of the picture before the title, if any.
    std::string icon;
    std::string category;
    /// Which column of its category it stands in; -1 for none.
    int containerPos = -1;
    /// The buttons of a MULTIBUTTON, by the names of their types.
    std::vector<std::pair<std::string, Ref<Setting>>> socialMedias;
    SettingType settingType = SettingType::SLIDER;
    /// Its row is only shown while that setting has one of these values.
    std::string dependsOnSetting;
    std::vector<std::string> dependsOnSettingValues;
    std::vector<std::string> dependsOnFeatures;
    std::vector<std::vector<std::string>> selectionValuesDependsOnFeatures;
    std::string Url;
    std::string PopupName;

private:
    void ReadConditions(const Json& definition);
    void ReadSlider(const Json& definition);
    void ReadSelection(const Json& definition);
    void ReadSocialButtons(const Json& definition);
    /// False if the game data has no such link.
    bool ReadLink(const Json& definition);

    struct {
        float value = 0, defaultValue = 0, min = 0, max = 0;
        SliderType type = SliderType::FLOAT;
        SliderFormatting formatting = SliderFormatting::FLOAT;
        int decimalCount = 0;
    } slider;
    struct {
        int index = -1, defaultIndex = -1;
        std::vector<std::string> values;
    } selection;
    struct {
        bool value = false, defaultValue = false;
    } toggle;
    std::string rawValue;
};
