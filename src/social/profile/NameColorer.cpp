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
    const bool hasPass = ZestPassManager::IsZestPassActive(user);
    const Color top = hasPass ? Color{1, 0.94f, 0.5f, 1} : Color::white;
    const Color bottom = hasPass ? Color{1, 0.66f, 0.07f, 1} : Color::white;
    text->SetCorners({bottom, top, top, bottom});
}
