#include "ui/menu/PopupLinks.h"

#include "backend/client/Backend.h"
#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "ui/menu/MenuPlace.h"
#include "ui/popups/PopupManager.h"
#include "ui/tooltips/ToolTipManager.h"

void OpenPopup::Describe(Description<OpenPopup>& d) {
    d.Field("Popup", &OpenPopup::Popup);
    d.Field("openFullScreen", &OpenPopup::openFullScreen);
    d.Field("ftueGated", &OpenPopup::ftueGated);
    d.Method("Open", &OpenPopup::Open);
    d.Method("OpenWithLogin", &OpenPopup::OpenWithLogin);
}

void OpenPopup::Open() {
    constexpr int beginnerTrophies = 100;
    if (ftueGated && User::Me()->SkillRating < beginnerTrophies)
        ToolTipManager::Instance()->OpenToolTip(Texts::Of("TUTORIAL_VIEW_LOCKED"));
    else
        PopupManager::Instance()->OpenPopup(Popup, {}, {}, openFullScreen);
}

void OpenPopup::OpenWithLogin() {
    const auto onReply = [self = Ref(this), place = MenuPlace()](const HttpRequest& request) {
        if (self && request.IsSuccess() && !place.IsLeft())
            self->Open();
    };
    Backend::Instance()->Login(Backend::WithPopup(onReply, Texts::Of("ERRORPOPUP_CONNECTION_FAILED"), {},
                                                  Texts::Of("ERRORPOPUP_CONTENT_DISCONNECTED")));
}

void ClosePopup::Describe(Description<ClosePopup>& d) {
    d.Method("OnPress", &ClosePopup::OnPress);
}

void ClosePopup::OnPress() {
    PopupManager::Instance()->ClosePopup();
}
