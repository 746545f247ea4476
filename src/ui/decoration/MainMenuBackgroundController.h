#pragma once

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

#include <map>
#include <string>
#include <vector>

class Image;
class Material;
class ScrollingBG;
class Sprite;
class SpriteRenderer;
class Texture;

/// The moving pattern behind the menu's screens. It has the look of the running special event, and fades away for
/// screens that stand in front of a display.
class MainMenuBackgroundController : public Component {
public:
    struct BackgroundElements {
        static void Describe(Description<BackgroundElements>& d);

        /// Empty for the look between events.
        std::string eventName;
        Ref<Texture> backgroundImage;
        Ref<Sprite> backgroundSprite, backgroundVignette;
        Color glowSpriteColor;
    };

    static void Describe(Description<MainMenuBackgroundController>& d);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void ReportRepeatedLooks() const;
    void Apply(const BackgroundElements& look);
    void OnBeforeMenuStateChanged(const std::string& opening, const std::string& closing);
    void OnMenuStateChanged(const std::string& id);

    std::vector<BackgroundElements> BackgroundImages;
    Ref<ScrollingBG> scroll;
    Ref<Image> backgroundImage1, backgroundImage2;
    std::vector<Ref<Image>> vignettes;
    /// What displays show the pattern with.
    std::vector<Ref<Material>> backgroundMaterials;
    Ref<SpriteRenderer> characterGlowSprite;
    /// The pattern's speed from the time a screen opens. One that isn't listed keeps the speed.
    std::map<std::string, float> menuStateBackgroundSettings;
};
