#pragma once

#include "engine/base/Event.h"
#include "engine/interface/controls/Control.h"

class ToggleGroup;

/// A switch, or a tab. In content: {"on", "group", "onLook", "offLook", "page", "changed"}; the looks and the page are
/// objects that it shows and hides. Without a "group" it joins its parent's, if that has one.
class Toggle : public Control {
public:
    Event<bool> changed;
    /// The player has turned this one.
    static inline Event<const Toggle&> turned;

    static void Describe(Description<Toggle>& d);

    bool IsOn() const { return on; }
    void SetOn(bool wanted) { Switch(wanted, true); }
    void SetQuietly(bool wanted) { Switch(wanted, false); }
    const Ref<ToggleGroup>& Group() const { return group; }
    void SetGroup(Ref<ToggleGroup> newGroup);

    void OnEnable() override;
    void OnDisable() override;
    void OnPointerClick(const Pointer& pointer) override;

private:
    friend class ToggleGroup;

    void Switch(bool wanted, bool notify);
    void ShowLook();

    bool on = false;
    Ref<ToggleGroup> group;
    Ref<SceneObject> onLook;
    Ref<SceneObject> offLook;
    Ref<SceneObject> page;
};

/// Keeps exactly one of its active toggles on.
class ToggleGroup : public Component {
public:
    Ref<Toggle> Chosen() const;

    void OnStart() override;

private:
    friend class Toggle;

    void Join(Toggle& toggle);
    void Leave(Toggle& toggle);
    bool IsOnlyOneOn(const Toggle& toggle) const;
    void SwitchOffAllBut(const Toggle& chosen, bool notify);

    std::vector<Ref<Toggle>> toggles;
};
