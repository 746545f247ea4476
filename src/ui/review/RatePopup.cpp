/*
 * Turns a star choice into one of three endings: the platform's review flow, the store page or a
 * feedback mail. StarClicked stores the number of lit stars and picks the texts, and CloseRating
 * later acts on that number once the popup is confirmed. Both ask SupportAddress, so a mail is
 * offered just where an address exists.
 */
#include "ui/review/RatePopup.h"

#include "backend/data/Shared.h"
#include "engine/assets/Theme.h"
#include "engine/describe/Description.h"
#include "engine/device/Device.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/LocalizedText.h"
#include "services/platform/Services.h"
#include "ui/popups/PopupController.h"
#include "ui/review/ReviewController.h"

namespace {

const std::string* SupportAddress() {
    return Shared::sharedData().Links.Find("SupportEmail");
}

// An empty web address stays empty instead of becoming a bare path, and CloseRating then opens
// nothing.
std::string StorePage() {
    const std::string store = Services::review->WebAddress();
    return store.empty() ? store : store + "/store/apps/details?id=" + Device::AppId();
}

} // namespace

void RatePopup::Describe(Description<RatePopup>& d) {
    d.Field("stars", &RatePopup::stars);
    d.Field("popupText", &RatePopup::popupText, Mark::Required);
    d.Field("buttonText", &RatePopup::buttonText, Mark::Required);
    d.Field("feedbackMailPrefix", &RatePopup::feedbackMailPrefix);
    d.Field("feedbackMailSuffix", &RatePopup::feedbackMailSuffix);
    d.Method("StarClicked", &RatePopup::StarClicked);
}

// Each opening has just cleared the close callback.
void RatePopup::OnEnable() {
    Get<PopupController>()->SetCloseCallback([this](bool ok) { CloseRating(ok); });
    // Starts with all stars lit: five stars give StarClicked(4), which sets starsActive to 5. It
    // also sets the texts for that state.
    StarClicked(static_cast<int>(stars.size()) - 1);
}

void RatePopup::StarClicked(int star) {
    // Turns the index into a count for HasAllStars. With five stars, a click on index 2 lights 0
    // to 2 and stores 3, which isn't all of them.
    starsActive = star + 1;
    for (int index = 0; index < std::ssize(stars); ++index)
        stars[index]->SetColor(Theme::ColorOf(index <= star ? "Yellow" : "GreyDark"));
    if (HasAllStars()) {
        popupText->SetKey("POPUP_CONTENT_RATE_RATEUS");
        buttonText->SetKey("BUTTON_RATE_LOVEIT");
    } else if (SupportAddress()) {
        popupText->SetKey("POPUP_CONTENT_RATE_FEEDBACK");
        buttonText->SetKey("BUTTON_RATE_CONTACT");
    } else {
        popupText->SetKey("POPUP_CONTENT_RATE_THANKS");
        buttonText->SetKey("BUTTON_OK");
    }
}

void RatePopup::CloseRating(bool ok) const {
    if (!ok)
        return;
    ReviewController& reviews = *ReviewController::Instance();
    // The review flow needs a ticket that has already arrived. Without one, a full rating falls
    // back to the store page.
    if (HasAllStars() && reviews.IsReadyToLaunchReviewFlow())
        reviews.LaunchReviewFlow();
    else if (const std::string url = HasAllStars() ? StorePage() : GetFeedbackMailUrl(); !url.empty())
        Device::OpenUrl(url);
}

std::string RatePopup::GetFeedbackMailUrl() const {
    if (const std::string* address = SupportAddress())
        return feedbackMailPrefix + *address + feedbackMailSuffix;
    // A server that names no support is not at fault, and the popup has promised no mail.
    Log::Warning("Feedback mail is invalid!");
    return {};
}
