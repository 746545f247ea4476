#include "social/profile/DriverName.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "engine/base/Strings.h"
#include "engine/documents/Texts.h"
#include "engine/interface/controls/TextInput.h"
#include "race/core/LevelManager.h"
#include "social/textfilter/CheckBadWords.h"
#include "social/textfilter/WordMatcher.h"
#include "ui/popups/PopupManager.h"

namespace {

void Save(const std::string& typed, const std::function<void(const std::string&)>& show) {
    const std::string name = CheckBadWords().CensorBadWord(WordMatcher::Load()->Mask(typed));
    if (Trim(name).empty())
        return;
    show(name);
    Backend::Instance()->UpdateUsername(name, [show](const HttpRequest& request) {
        if (request.IsSuccess() || request.IsResendPending)
            return;
        // The next visit home asks again, and no race is held up for it.
        DriverName::isWanted = true;
        if (!LevelManager::Instance()->IsLevel())
            PopupManager::Instance()->ErrorPopup(Texts::Of("ERRORPOPUP_NAME_REFUSED"),
                                                 Texts::Of("POPUP_TITLE_SERVER_ERROR"));
        show(User::Me()->Username);
    });
}

} // namespace

void DriverName::Ask(const std::string& offered, std::function<void(const std::string&)> show,
                     std::function<void()> onClose) {
    const auto answer = [offered, show = std::move(show),
                         onClose = std::move(onClose)](const std::optional<std::string>& typed) {
        if (typed && *typed != offered)
            Save(*typed, show);
        onClose();
    };
    PopupManager::Instance()
        ->InputPopup(Texts::Of("TOOLTIP_CHANGEINPROFILE"), Texts::Of("POPUP_TITLE_DRIVERNAME"), answer)
        ->EnableCloseButton(false)
        .input->SetText(offered);
}
