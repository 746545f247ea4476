/*
 * Decides from a stored read mark, or from a session flag for items shown on every startup,
 * whether the news is due, and fills the popup with it.
 */
#include "backend/data/SharedNewsPopupHelper.h"

#include "backend/data/Shared.h"
#include "engine/documents/Settings.h"
#include "ui/popups/PopupController.h"

namespace {

std::string ReadMarkOf(const SharedNews& news) {
    return "news_read_" + news.Id;
}

} // namespace

bool SharedNewsPopupHelper::ShouldShowNews() {
    const std::optional<SharedNews>& news = Shared::sharedData().News;
    if (!news)
        return false;
    // Tested first, so such items ignore both Enabled and the read mark.
    if (news->AlwaysOnStartup)
        return !shownThisSession;
    // Without a stored mark the default of -1 counts as unread.
    return news->Enabled && Settings::Int(ReadMarkOf(*news), -1) < 1;
}

void SharedNewsPopupHelper::ShowNews() {
    const SharedNews& news = Shared::sharedData().News.value();
    // Holds its own copy of the key, because it runs after this method has returned.
    const auto markAsRead = [mark = ReadMarkOf(news)](bool isConfirmed) {
        if (isConfirmed)
            Settings::Set(mark, 1);
    };
    Get<PopupController>()
        ->SetHeader(news.HeaderText)
        .SetContentText(news.DescriptionText)
        .SetCloseCallback(markAsRead);
    shownThisSession = true;
}
