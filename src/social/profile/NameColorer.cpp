#include "social/profile/NameColorer.h"

#include "backend/player/User.h"
#include "engine/describe/Description.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"
#include "progression/pass/ZestPassManager.h"

void NameColorer::Describe(Description<NameColorer>& d) {
    d.Field("isLocalUser", &NameColorer::isLocalUser);
}

void NameColorer::OnEnable() {
    if (isLocalUser)
        RefreshColor(*User::Me());
}

void NameColorer::RefreshColor(const User& user) {
    const Ref<Text> text = Get<Text>();
    if (!text)
        return Log::Error("Did not find Text component!");
    const auto [top, bottom] = ZestPassManager::IsZestPassActive(user)
                                   ? ZestPassManager::Instance()->GetPremiumNameColor()
                                   : ZestPassManager::NameGradient();
    text->SetCorners({bottom, top, top, bottom});
}
