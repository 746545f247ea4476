#pragma once

#include "core/SingletonBehaviour.h"
#include "services/platform/ReviewService.h"

/// Asks for a rating, once on each device, when the player has just risen into one of the middle leagues.
class ReviewController : public SingletonBehaviour<ReviewController> {
public:
    static void Describe(Description<ReviewController>& d);

    void OnEnable() override;
    void OnDisable() override;

    /// Never over another popup; the next promotion asks then.
    void TryShowReviewPopup(bool forceShowPopup);
    bool IsReadyToLaunchReviewFlow() const { return reviewInfo.has_value(); }
    void LaunchReviewFlow();

private:
    void OnMenuStateClosed(const std::string& menuStateName);
    Routine RequestReviewFlow();
    static Routine Launch(ReviewService::Ticket ticket);

    int leagueLevelRequirementMin = 2;
    int leagueLevelRequirementMax = 6;
    std::optional<ReviewService::Ticket> reviewInfo;
};
