#pragma once

#include "engine/scene/Component.h"

class CountdownTimer;
class Text;

/// Counts the advertisements that the player has watched. For enough of them it gives a chest, once for each token, and
/// the next token takes some hours.
class SponsorChestButton : public Component {
public:
    enum class Status { InProgress, Claimable, Claimed };

    static void Describe(Description<SponsorChestButton>& d);
    static Status GetStatus();

    void OnEnable() override;
    void OnFrame() override;

    void Claim();
    void OnInfoButton();

private:
    struct StatusContainer {
        SponsorChestButton::Status Status = SponsorChestButton::Status::InProgress;
        Ref<SceneObject> Container;

        static void Describe(Description<StatusContainer>& d);
    };

    void Show(Status status);
    void CountDown();

    Ref<Text> progressText;
    Ref<CountdownTimer> countdownTimer;
    std::vector<StatusContainer> statusContainers;

    Status currentStatus = Status::InProgress;
    int adsShown = 0;
    /// Asked for the record since the token has become due.
    bool timerRefreshed = false;
};
