#pragma once

#include "services/platform/TrackingPermission.h"

/// A desktop asks for no permission and has no advertising id. Given a status, this behaves like a system that asks,
/// with a player who gives `answer`.
class LocalTrackingPermission final : public TrackingPermission {
public:
    LocalTrackingPermission() = default;
    LocalTrackingPermission(TrackingStatus status, TrackingStatus answer) : status(status), answer(answer) {}

    std::optional<TrackingStatus> Status() const override { return status; }
    void Request() override {
        if (status == TrackingStatus::NOT_DETERMINED)
            status = answer;
        answered.Raise(status.value_or(TrackingStatus::AUTHORIZED));
    }
    std::optional<Advertising> PlatformAdvertisingId() const override { return std::nullopt; }
    std::optional<std::string> Identifier() const override { return std::nullopt; }

private:
    std::optional<TrackingStatus> status;
    TrackingStatus answer = TrackingStatus::DENIED;
};
