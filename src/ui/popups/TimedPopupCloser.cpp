#include "ui/popups/TimedPopupCloser.h"

#include "engine/describe/Description.h"
#include "ui/popups/PopupManager.h"

void TimedPopupCloser::Describe(Description<TimedPopupCloser>& d) {
    d.Field("seconds", &TimedPopupCloser::seconds);
}

Routine TimedPopupCloser::CloseLater() {
    co_await RealSeconds(seconds);
    PopupManager::Instance()->ClosePopup();
}
