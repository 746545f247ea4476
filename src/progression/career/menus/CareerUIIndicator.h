#pragma once

#include "engine/scene/Component.h"

class Text;

/// The badge on a way into the career: it counts the chests that wait there, or else the cups not yet begun.
class CareerUIIndicator : public Component {
public:
    static void Describe(Description<CareerUIIndicator>& d);
    static int GetClaimableCareerChestCount();
    /// In the cup with this index.
    static int GetClaimableCareerChestCount(int cupIndex);

    void OnEnable() override { Show(GetClaimableCareerChestCount()); }
    void OnFrame() override;
    void UpdateNewCupsState();

    Ref<SceneObject> displayRoot;
    Ref<Text> newCupsText;
    bool showCareerChestAmountInsteadOfNewCupsAmount = true;
    bool showExclamationMarkInsteadOfNumber = false;

private:
    void Show(int count);

    float updateTimer = 0;
    bool hasCountedCups = false;
};
