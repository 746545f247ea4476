#pragma once

#include "engine/base/Function.h"
#include "engine/scene/Component.h"

#include <string>
#include <vector>

class Button;
class Image;
class Material;

/// A button that has an advertisement watched, and then does what its screen has set.
class AdButton : public Component {
public:
    static void Describe(Description<AdButton>& d);

    void ToggleAvailable(bool available);
    void SetAdWatchedAction(Function<void()> action) { OnAdWatched = std::move(action); }
    void OnClick();

private:
    /// While it is unavailable, its images have this material.
    Ref<Material> lockMaterial;
    std::vector<Ref<Image>> images;
    std::vector<Ref<SceneObject>> availableElements, unavailableElements;
    Ref<Button> button;

    std::vector<Ref<Material>> defaultMats;
    Function<void()> OnAdWatched;
    bool isSetup = false;
};

/// The same in the calendar: it hands back for which day and chest it was.
class AdDailyRewardsButton : public AdButton {
public:
    using Action = Function<void(int claimIndex, std::string chestName)>;

    static void Describe(Description<AdDailyRewardsButton>& d);

    void SetAdWatchedAction(const Action& action, int claimIndex, const std::string& chestName);
};
