/*
 * Makes settings from their JSON definitions and moves the player's values in and out of storage.
 * FromDefinition fills the common fields, then reads what the type needs: a range, a list, a link
 * or nested buttons. Overlay later puts stored values over the defaults, and ToStored writes back
 * the one value that belongs to the type. Values from a definition and from storage pass through
 * the same setters, which clamp a slider and refuse an index outside the list.
 */
#include "ui/settings/Setting.h"

#include "backend/data/Shared.h"
#include "backend/data/SharedData.h"
#include "engine/describe/Description.h"
#include "engine/math/Math.h"

namespace {

// Gives nothing if the type is missing, isn't text or isn't a known name, and FromDefinition then
// makes no setting.
std::optional<Setting::SettingType> TypeIn(const Json& definition) {
    const Json& name = definition["settingType"];
    if (!name.IsText())
        return {};
    return EnumNames::Of<Setting::SettingType>().ValueOf(name.AsText()).transform([](int value) {
        return static_cast<Setting::SettingType>(value);
    });
}

} // namespace

Ref<Setting> Setting::FromDefinition(std::string id, std::string category, const Json& definition) {
    const std::optional<SettingType> type = TypeIn(definition);
    if (!type)
        return {};
    const Ref<Setting> setting = MakeLinked<Setting>();
    setting->settingID = std::move(id);
    setting->category = std::move(category);
    // Must be set before the switch, since SetSliderValue ignores values for any type but SLIDER.
    setting->settingType = *type;
    setting->friendlyName = definition.Get<std::string>("friendlyName", setting->settingID);
    setting->icon = definition.Get<std::string>("icon");
    setting->ReadConditions(definition);

    const Json& value = definition["value"];
    switch (*type) {
    case SettingType::SLIDER:
        setting->ReadSlider(definition);
        break;
    case SettingType::SELECTION:
        setting->ReadSelection(definition);
        break;
    case SettingType::TOGGLE:
        setting->toggle.defaultValue = definition.Get<bool>("defaultValue");
        // A boolean "value" in the definition wins over the default.
        setting->toggle.value = value.IsBool() ? value.AsBool() : setting->toggle.defaultValue;
        break;
    case SettingType::BUTTON:
    case SettingType::MAIL:
    case SettingType::FACEBOOK:
    case SettingType::INSTAGRAM:
    case SettingType::TWITTER:
    case SettingType::DISCORD:
        return setting->ReadLink(definition) ? setting : nullptr;
    case SettingType::MULTIBUTTON:
        setting->ReadSocialButtons(definition);
        break;
    case SettingType::POPUP:
    case SettingType::POPUP_NOT_IOS14:
        setting->PopupName = setting->rawValue = value.IsText() ? value.AsText() : "";
        break;
    case SettingType::ACTION:
        // An action may do without a link, but one that names a key must find it.
        if (definition.Has("sharedLinkKey") && !setting->ReadLink(definition))
            return {};
        // The default case replaces the link's key in rawValue with the action's "value"; Url
        // keeps the link.
        [[fallthrough]];
    default:
        setting->rawValue = definition.Get<std::string>("value");
    }
    return setting;
}

void Setting::ReadConditions(const Json& definition) {
    containerPos = definition.Get<int>("containerPos", -1);
    dependsOnSetting = definition.Get<std::string>("dependsOnSetting");
    ReadInto(dependsOnSettingValues, definition["dependsOnSettingValues"]);
    ReadInto(dependsOnFeatures, definition["dependsOnFeatures"]);
    ReadInto(selectionValuesDependsOnFeatures, definition["selectionValuesDependsOnFeatures"]);
}

void Setting::ReadSlider(const Json& definition) {
    slider.min = definition.Get<float>("minValue");
    slider.max = definition.Get<float>("maxValue");
    slider.type = definition.Get("sliderType", SliderType::FLOAT);
    slider.formatting = definition.Get("sliderFormatting", SliderFormatting::FLOAT);
    slider.decimalCount = definition.Get<int>("decimalCount");
    // The default is taken as it stands, without clamping. A "value" goes through SetSliderValue,
    // which needs the range and type read above.
    slider.value = slider.defaultValue = definition.Get<float>("defaultValue");
    if (const Json& value = definition["value"]; value.GetKind() == Json::Kind::Fraction)
        SetSliderValue(value.As<float>());
}

void Setting::ReadSelection(const Json& definition) {
    // The list must be filled first, because SetCurrentSelection checks the index against it.
    ReadInto(selection.values, definition["selectionValues"]);
    selection.index = selection.defaultIndex = definition.Get<int>("defaultValue");
    if (const Json& value = definition["value"]; value.GetKind() == Json::Kind::Whole)
        SetCurrentSelection(value.As<int>());
}

void Setting::ReadSocialButtons(const Json& definition) {
    // Runs over all members of the definition, not just the buttons. Those that make no setting,
    // such as a link the game data lacks, are skipped.
    for (const auto& [name, member] : definition.Members()) {
        const Ref<Setting> button = FromDefinition(name, settingID, member);
        if (!button)
            continue;
        button->settingType = SettingType::BUTTON;
        // The buttons take the conditions of the whole row, in place of any they have themselves.
        button->ReadConditions(definition);
        // Keeps the original type name beside the button, since AddSocialButtons chooses the
        // template by it.
        socialMedias.emplace_back(member["settingType"].AsText(), button);
    }
}

// The key stays in rawValue even if the link isn't found; Url is set only on success.
bool Setting::ReadLink(const Json& definition) {
    rawValue = definition.Get<std::string>("sharedLinkKey");
    const std::string* link = Shared::sharedData().Links.Find(rawValue);
    if (link)
        Url = *link;
    return link != nullptr;
}

void Setting::Overlay(const Json& stored) {
    if (const Json& value = stored["sliderValue"]; value.IsNumber())
        SetSliderValue(value.As<float>());
    if (const Json& value = stored["toggleValue"]; value.IsBool())
        SetToggleValue(value.AsBool());
    // Clamped as a double first, because casting one too large for an int is undefined. With three
    // values a stored 1e12 becomes 3, which SetCurrentSelection ignores, so the present index
    // stays. The lower end, -1, is ignored likewise.
    if (const Json& value = stored["selectionValue"]; value.IsNumber())
        SetCurrentSelection(static_cast<int>(std::clamp<double>(value.AsDouble(), -1, std::ssize(selection.values))));
}

Json Setting::ToStored() const {
    switch (settingType) {
    case SettingType::SLIDER:
        return Json::Object({{"sliderValue", slider.value}});
    case SettingType::SELECTION:
        return Json::Object({{"selectionValue", selection.index}});
    case SettingType::TOGGLE:
        return Json::Object({{"toggleValue", toggle.value}});
    // Other types have no player's value and store an empty object.
    default:
        return Json::Object();
    }
}

void Setting::SetSliderValue(float value) {
    // Whole-number sliders drop the fraction before clamping: in a range of 0 to 10, 3.9 becomes 3
    // and 12.7 becomes 10.
    if (settingType == SettingType::SLIDER)
        slider.value = Clamp(slider.type == SliderType::INTEGER ? std::trunc(value) : value, slider.min, slider.max);
}

void Setting::SetCurrentSelection(int index) {
    if (index >= 0 && index < std::ssize(selection.values))
        selection.index = index;
}

// The view points into the list, so it is valid only while the list is unchanged. An index of -1,
// as before any choice, gives an empty view.
std::string_view Setting::SelectedValue() const {
    const bool isListed = selection.index >= 0 && selection.index < std::ssize(selection.values);
    return isListed ? selection.values[static_cast<std::size_t>(selection.index)] : std::string_view();
}
