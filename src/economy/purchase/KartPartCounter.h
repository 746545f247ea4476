#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

#include <string>

class Image;
class Text;

/// How far the player is from the next upgrade of one part, and the kart that it belongs to. Its owner refreshes it.
class KartPartCounter : public Component {
public:
    static void Describe(Description<KartPartCounter>& d);

    void SetPart(const std::string& name);
    void Refresh(bool showUpgradeBar);

private:
    void ShowProgress(const std::string& count, float fill, bool canUpgrade) const;

    Ref<Image> progressBar;
    Ref<Text> partCountField;
    /// The rest may be missing.
    Ref<Image> kartImage;
    Ref<Text> kartNameField, partNameField;
    Ref<SceneObject> upgradeBar, upgradeIndicator;
    Color normalBarColor, upgradeBarColor;

    std::string partName;
};
