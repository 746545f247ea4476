#include "social/profile/NameColorer.h"

#include "backend/player/User.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"

void NameColorer::RefreshColor(const User& user) {
    const Color top = user.ZestPassActive ? Color{1, 0.94f, 0.5f, 1} : Color::white;
    const Color bottom = user.ZestPassActive ? Color{1, 0.66f, 0.07f, 1} : Color::white;
    Get<Text>()->SetCorners({bottom, top, top, bottom});
}
