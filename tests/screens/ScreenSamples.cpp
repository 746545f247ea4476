#include "screens/ScreenSamples.h"

#include "engine/documents/Texts.h"
#include "ui/popups/PopupManager.h"

namespace {

std::string LongWords() {
    return Texts::Of("POPUP_CONTENT_RESULTS_TIMEOUT");
}

std::string SomeTitle() {
    return Texts::Of("POPUP_TITLE_SERVER_ERROR");
}

} // namespace

const std::map<std::string, ScreenSample>& ScreenSamples() {
    // In alphabetical order.
    static const std::map<std::string, ScreenSample> samples{
        {"ConfirmationPopup", {[] { PopupManager::Instance()->ConfirmationPopup(LongWords(), SomeTitle(), {}); }}},
        {"InputPopup", {[] { PopupManager::Instance()->InputPopup(LongWords(), SomeTitle(), [](auto) {}); }}},
        {"LoadingPopup", {[] { PopupManager::Instance()->WaitingPopup(LongWords(), SomeTitle()); }}},
        {"TextPopup", {[] { PopupManager::Instance()->TextPopup(LongWords(), SomeTitle()); }}},
    };
    return samples;
}
