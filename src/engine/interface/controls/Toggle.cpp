/*
 * Shows and hides objects by a flag, and lets the toggles of a group exclude each other. Toggles
 * join the group's list when enabled and leave it when disabled, so hidden ones don't count.
 * Setting and clicking both go through Switch, which asks the group for leave, updates the look,
 * turns the others off and then raises `changed`.
 */
#include "engine/interface/controls/Toggle.h"

#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>

void Toggle::Describe(Description<Toggle>& d) {
    d.Base<Control>();
    d.Field("on", &Toggle::on);
    d.Field("group", &Toggle::group);
    d.Field("onLook", &Toggle::onLook);
    d.Field("offLook", &Toggle::offLook);
    d.Field("page", &Toggle::page);
    d.Field("changed", &Toggle::changed);
    d.Method("SetOn", &Toggle::SetOn);
}

void Toggle::SetGroup(Ref<ToggleGroup> newGroup) {
    if (group)
        group->Leave(*this);
    group = std::move(newGroup);
    if (group && IsActiveAndEnabled())
        group->Join(*this);
}

void Toggle::OnEnable() {
    Control::OnEnable();
    ShowLook();
    if (!group && object->Parent())
        group = object->Parent()->Get<ToggleGroup>();
    if (group)
        group->Join(*this);
}

void Toggle::OnDisable() {
    if (group)
        group->Leave(*this);
    Control::OnDisable();
}

void Toggle::OnPointerClick(const Pointer&) {
    if (!IsInteractable())
        return;
    // A group refuses to turn off the only toggle that is on, and then `turned` must not be
    // raised.
    const bool before = on;
    SetOn(!on);
    if (on != before)
        turned.Raise(*this);
}

void Toggle::Switch(bool wanted, bool notify) {
    const bool grouped = group && IsActiveAndEnabled();
    if (on == wanted || (grouped && group->IsOnlyOneOn(*this)))
        return;
    // The flag has to be set before the others are switched off: each of them asks IsOnlyOneOn,
    // and the last one on would refuse while this one still counted as off. Their `changed` comes
    // before this one's.
    on = wanted;
    ShowLook();
    if (grouped && on)
        group->SwitchOffAllBut(*this, notify);
    if (notify)
        changed.Raise(wanted);
}

void Toggle::ShowLook() {
    if (onLook)
        onLook->SetActive(on);
    if (offLook)
        offLook->SetActive(!on);
    if (page)
        page->SetActive(on);
}

Ref<Toggle> ToggleGroup::Chosen() const {
    const auto chosen = std::ranges::find_if(toggles, [](const Ref<Toggle>& toggle) { return toggle->IsOn(); });
    return chosen != toggles.end() ? *chosen : nullptr;
}

void ToggleGroup::OnStart() {
    if (!toggles.empty() && !Chosen())
        toggles.front()->SetOn(true);
}

void ToggleGroup::Join(Toggle& toggle) {
    toggles.emplace_back(&toggle);
    // A toggle that joins while on wins over one that was on before.
    if (toggle.IsOn())
        SwitchOffAllBut(toggle, true);
}

void ToggleGroup::Leave(Toggle& toggle) {
    std::erase(toggles, &toggle);
}

bool ToggleGroup::IsOnlyOneOn(const Toggle& toggle) const {
    return std::ranges::all_of(toggles, [&](const Ref<Toggle>& each) { return each->IsOn() == (each == &toggle); });
}

void ToggleGroup::SwitchOffAllBut(const Toggle& chosen, bool notify) {
    // Over a copy: listeners may hide toggles.
    for (const Ref<Toggle>& toggle : std::vector(toggles))
        if (toggle && toggle != &chosen)
            toggle->Switch(false, notify);
}
