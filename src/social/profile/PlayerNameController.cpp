#include "social/profile/PlayerNameController.h"

#include "engine/describe/Description.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "presentation/emotes/EmoteBubble.h"
#include "presentation/emotes/VanityActionManager.h"
#include "race/core/TrackMirroringController.h"
#include "social/profile/NameColorer.h"

void PlayerNameController::Describe(Description<PlayerNameController>& d) {
    d.Field("opacity", &PlayerNameController::opacity);
    d.Field("growth", &PlayerNameController::growth);
    d.Field("offset", &PlayerNameController::offset);
    d.Field("padding", &PlayerNameController::padding);
    d.Field("group", &PlayerNameController::group, Mark::Required);
    d.Field("background", &PlayerNameController::background, Mark::Required);
    d.Field("nameText", &PlayerNameController::nameText, Mark::Required);
    d.Field("bossColor", &PlayerNameController::bossColor);
    d.Field("emoteBubble", &PlayerNameController::emoteBubble, Mark::Required);
}

void PlayerNameController::Set(const Ref<Transform>& newTarget, std::string_view name, std::uint32_t playerID,
                               bool isBoss, std::optional<Layer> layer, const Ref<Camera>& viewer, const User* user) {
    target = newTarget;
    camera = viewer;
    ownerID = playerID;
    if (layer)
        object->SetLayer(*layer, true);
    if (isBoss)
        background->SetColor(bossColor);
    else if (user)
        nameText->Get<NameColorer>()->RefreshColor(*user);
    nameText->SetText(name);
    background->GetRect().SetSize(Axis::Horizontal, padding + nameText->Preferred().x);
}

void PlayerNameController::OnStart() {
    VanityActionManager::OnVanityActionReceived.Add(this, &PlayerNameController::OnVanityActionReceived);
    emoteBubble->hidden.Add(this, &PlayerNameController::HideEmoji);
    originalScale = transform->LocalScale();
    if (const Ref<TrackMirroringController>& mirror = TrackMirroringController::Instance(); mirror && mirror->mirrored)
        originalScale.x = -originalScale.x;
}

void PlayerNameController::OnLateFrame() {
    if (!target) {
        object->Destroy();
        return;
    }
    const Ref<Camera> viewer = camera ? camera : Camera::Main();
    if (!viewer)
        return;
    const Vec3 position = target->Position() + offset;
    const float distance = Distance(position, viewer->transform->Position());
    group->alpha = opacity.At(distance);
    if (group->alpha > 0)
        transform->SetLocalPose(position, viewer->transform->Rotation(), originalScale * growth.At(distance));
}

void PlayerNameController::OnDestroy() {
    VanityActionManager::OnVanityActionReceived.Remove(this, &PlayerNameController::OnVanityActionReceived);
}

void PlayerNameController::OnVanityActionReceived(const Ref<VanityAction>& action, std::uint32_t shownBy) {
    if (shownBy == ownerID && emoteBubble->ShowEmote(*action, action->ActionDuration))
        background->object->SetActive(false);
}

void PlayerNameController::HideEmoji() {
    background->object->SetActive(true);
}
