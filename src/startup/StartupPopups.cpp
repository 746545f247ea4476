#include "startup/StartupPopups.h"

#include "backend/client/HttpRequest.h"
#include "backend/client/OnlineChecker.h"
#include "backend/player/User.h"
#include "engine/documents/Texts.h"
#include "engine/interface/layout/LayoutItem.h"
#include "engine/time/Time.h"

#include <fmt/format.h>

namespace {

std::string CodesLine(std::span<const StartupError> errors) {
    std::vector<int> codes;
    for (const StartupError error : errors)
        codes.push_back(std::to_underlying(error));
    return fmt::format("{} {}", Texts::Of("ERROR_POPUP_ERROR_CODE"), fmt::join(codes, ", "));
}

std::string RefusalLine(const HttpRequest& refused) {
    constexpr std::size_t longestReason = 80;
    const std::string_view reason = refused.ErrorMessage.empty() ? refused.Response() : refused.ErrorMessage;
    return fmt::format("{} {}", refused.ResponseCode, reason.substr(0, std::min(reason.find('\n'), longestReason)));
}

std::string TimeLine() {
    const DateTime now = Time::UtcNow();
    const DateTime::Calendar time = now.ToCalendar();
    return fmt::format("{} {:02}:{:02}:{:02} UTC", Texts::ShortDate(now), time.hour, time.minute, time.second);
}

} // namespace

Ref<PopupController> StartupPopups::ShowErrorPopup(const std::string& title, const std::string& text,
                                                   PopupManager::CloseCallback onRetry,
                                                   std::span<const StartupError> errors) {
    constexpr Vec2 buttonSize{300, 90};
    std::vector<std::string> lines{text};
    if (!errors.empty())
        lines.push_back(CodesLine(errors));
    if (const HttpRequest* refused = OnlineChecker::LatestBackendError())
        lines.push_back(RefusalLine(*refused));
    lines.push_back(fmt::format("{} {}", Texts::Of("FRIENDS_LIST_PLACEHOLDER_PLAYER_ID"), User::Me()->Id));
    lines.push_back(TimeLine());

    const Ref<PopupController> popup = PopupManager::Instance()->TextPopup("", title, std::move(onRetry));
    popup->SetPlainContentText(fmt::to_string(fmt::join(lines, "\n")))
        .SetOkButtonText(Texts::Of("TRY_AGAIN"))
        .EnableCloseButton(false);
    popup->okButton->Get<LayoutItem>()->SetPreferred(buttonSize);
    return popup;
}
