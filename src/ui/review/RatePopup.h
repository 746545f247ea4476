#pragma once

#include "engine/scene/Component.h"

#include <string>
#include <vector>

class Image;
class LocalizedText;

/// Five stars lead to the store's review, and fewer to a mail to the support.
class RatePopup : public Component {
public:
    static void Describe(Description<RatePopup>& d);

    void OnEnable() override;

    /// Counted from 0.
    void StarClicked(int star);

private:
    bool HasAllStars() const { return starsActive == std::ssize(stars); }
    void CloseRating(bool ok) const;
    /// Empty if the operators have given no address.
    std::string GetFeedbackMailUrl() const;

    std::vector<Ref<Image>> stars;
    Ref<LocalizedText> popupText, buttonText;
    std::string feedbackMailPrefix = "mailto:";
    std::string feedbackMailSuffix = "?subject=Vantor%20Feedback";
    int starsActive = 0;
};
