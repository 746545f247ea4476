#pragma once

#include "core/widgets/RowPool.h"
#include "engine/base/Event.h"
#include "social/clans/PartRequest.h"

class AnimatedButton;
class Image;
class KartDef;
class Material;
class PartDef;
class ScrollView;
class Text;
class UpgradeButtonController;

/// One kart to ask parts for.
class PartRequestPopupKartItem : public Component {
public:
    static void Describe(Description<PartRequestPopupKartItem>& d);

    void Initialize(const Ref<KartDef>& shown, Function<void()> selectionCallback);
    void SetSelection(bool selection);
    void OnPress();

private:
    Ref<Text> nameText;
    Ref<Image> image;
    Ref<SceneObject> lockObject, selectedKartBackground;
    Ref<AnimatedButton> button;
    Ref<Material> lockMaterial;
    Ref<KartDef> kart;
    Function<void()> onSelect;
};

/// One part to ask for, with the player's stock of it. A press that can't be a request says why.
class PartRequestPopupPartItem : public Component {
public:
    static void Describe(Description<PartRequestPopupPartItem>& d);

    /// `fullCount` copies take the part to its last level.
    void Initialize(const Ref<PartDef>& shown, int fullCount, Function<void()> selectionCallback);

private:
    Ref<UpgradeButtonController> look;
};

/// The popup in which a clan's member chooses the part to ask the others for.
class PartRequestPopup : public Component {
public:
    static inline Event<PartRequest> OnPartRequested;

    static void Describe(Description<PartRequestPopup>& d);

    void OnEnable() override;
    void SetPartContent(const Ref<KartDef>& kartDef, const Ref<PartRequestPopupKartItem>& kartItem);
    void OnPartSelected(const Ref<PartDef>& partDef);

private:
    Routine ScrollToTop();

    RowPool karts, parts;
    Ref<ScrollView> partScroll;
    Ref<Text> descriptionText;
    Ref<PartRequestPopupKartItem> selectedKart;
};
