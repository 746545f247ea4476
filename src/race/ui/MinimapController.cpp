/*
 * Moves a track map under a fixed middle and keeps a list of icons that follow objects in the
 * world. OnLateFrame waits for a target, builds the icons once karts exist, then turns the map and
 * updates each icon. MinimapImage projects world positions for the map, the icons and the start
 * line alike, so they agree. Ghosts and weapons join the same list through their own calls, and
 * emotes change an icon's look for a while.
 */
#include "race/ui/MinimapController.h"

#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "kart/track/SplineSampler.h"
#include "net/game/GameHelper.h"
#include "net/room/Player.h"
#include "presentation/emotes/VanityActionManager.h"
#include "race/core/GameManager.h"
#include "race/core/LapCheck.h"
#include "race/core/SceneReferences.h"
#include "race/core/TrackMirroringController.h"
#include "race/ui/MinimapImage.h"

#include <algorithm>

namespace {

constexpr Vec2 smallIcon{15, 15};
constexpr Vec2 largeIcon{25, 25};
constexpr Vec2 emoteIcon{52, 52};

} // namespace

void MinimapController::Describe(Description<MinimapController>& d) {
    d.Field("minimapRoot", &MinimapController::minimapRoot, Mark::Required);
    d.Field("angleOffset", &MinimapController::angleOffset);
    d.Field("playerSprite", &MinimapController::playerSprite);
    d.Field("enemySprite", &MinimapController::enemySprite);
    d.Field("tntSprite", &MinimapController::tntSprite);
    d.Field("finishLineSprite", &MinimapController::finishLineSprite);
}

void MinimapController::OnStart() {
    minimapImage = minimapRoot->InChildren<MinimapImage>();
    minimapImage->SetSpline(SceneReferences::Instance()->defaultSplineSampler);
    cameraTransform = Camera::Main()->transform;
    VanityActionManager::OnVanityActionReceived.Add(this, &MinimapController::OnVanityAction);
    VanityActionManager::OnVanityActionSent.Add(this, &MinimapController::OnVanityAction);
}

void MinimapController::OnLateFrame() {
    if (!target)
        return;
    // While there are no karts yet, BuildIcons returns without setting init, so it is tried again
    // on the next frame.
    if (!init)
        BuildIcons();

    const Vec2 kart = minimapImage->Project(target->Position());
    const Vec2 size = minimapRoot->Size();
    const Quat turn = Quat::FromEuler(0, 0, cameraTransform->Euler().y + angleOffset);
    // A pivot counts from 0 to 1 over the map while the projection counts from its centre, hence
    // the half. A kart at 50 on a map 200 wide gives 0.25 + 0.5 = 0.75. With the pivot on the
    // kart, the map both stays in place and turns around it.
    minimapRoot->SetPivot({kart.x / size.x + 0.5f, kart.y / size.y + 0.5f});
    minimapRoot->SetLocalRotation(turn);
    // The icons are children of the turning map, so they need the opposite turn to stay upright.
    UpdateIcons(Inverse(turn));
}

void MinimapController::AddGhostIndicator(const SceneObject& ghost) {
    AddIndicator(ghost, {enemySprite, smallIcon}).image->SetAlpha(0.5f);
}

void MinimapController::AddWeaponIcon(const SceneObject& weapon) {
    AddIndicator(weapon, {tntSprite, largeIcon});
}

void MinimapController::Wear(Image& icon, const Look& look) {
    icon.SetSprite(look.sprite);
    icon.GetRect().SetSizeDelta(look.size);
}

void MinimapController::BuildIcons() {
    const std::vector<Ref<LapCheck>>& karts = GameHelper::Instance()->Karts();
    if (karts.empty())
        return;
    init = true;
    if (TrackMirroringController::Instance()->mirrored)
        Mirror();
    AddStartLine();

    Ref<Image> own;
    for (const Ref<LapCheck>& kart : karts) {
        // A ghost of the career asks for its icon when it shows itself.
        const std::shared_ptr<Player> member = kart->GetPlayer();
        if (member->IsGhost && GameManager::gameType == GameType::CAREER)
            continue;
        // This reference points into the vector and holds only until the next indicator is added.
        // The image is a Ref of its own, so it can be kept beyond the loop.
        MinimapIndicator& indicator =
            AddIndicator(*kart->object, member->IsMe ? Look{playerSprite, largeIcon} : Look{enemySprite, smallIcon});
        indicator.playerID = member->ID;
        if (member->IsMe)
            own = indicator.image;
    }
    if (own)
        own->object->SetSiblingIndex(-1);
}

// Its pivot is at its left edge, so it has to move by its width to stay where it was.
void MinimapController::Mirror() {
    RectTransform& rect = *Get<RectTransform>();
    // At a width of 200 the map covers 0 to 200 from its pivot; flipped it covers -200 to 0, and
    // the shift by 200 brings it back.
    rect.SetLocalScale(Scale(rect.LocalScale(), {-1, 1, 1}));
    rect.SetAnchoredPosition(rect.AnchoredPosition() + Vec2{rect.Size().x, 0});
}

void MinimapController::AddStartLine() {
    const Ref<SceneObject> line = Scenes::Find("startFrame");
    // A scene without this object simply gets no line on the map.
    if (!line)
        return;
    const Ref<Image> icon = AddIcon({finishLineSprite, {30, 5}});
    icon->SetColor({0.3f, 0.3f, 0.3f, 1});
    icon->GetRect().SetAnchoredPosition(minimapImage->Project(line->transform->Position()));
    // Set once, as the line is fixed to the map and turns with it. It isn't in the indicator list,
    // so UpdateIcons doesn't turn it upright.
    icon->transform->SetLocalEuler({0, 0, -(line->transform->Euler().y + angleOffset)});
}

Ref<Image> MinimapController::AddIcon(const Look& look) {
    const Ref<Image> icon =
        SceneObject::CreateEmpty("Icon", minimapRoot->object, TypeOf<RectTransform>())->Add<Image>();
    icon->takesPointer = false;
    Wear(*icon, look);
    return icon;
}

MinimapController::MinimapIndicator& MinimapController::AddIndicator(const SceneObject& followed, const Look& look) {
    // The look is stored as well as worn, so that the icon can return to it after an emote.
    indicators.push_back({AddIcon(look), followed.transform, look});
    return indicators.back();
}

void MinimapController::UpdateIcons(Quat upright) {
    for (MinimapIndicator& indicator : indicators) {
        // The followed object is gone, so its icon is destroyed here. The entry itself is erased
        // after the loop, since erasing now would upset the iteration.
        if (!indicator.target) {
            indicator.image->object->Destroy();
            continue;
        }
        if (indicator.emoteEnd && Time::Now() >= *indicator.emoteEnd) {
            indicator.emoteEnd.reset();
            Wear(*indicator.image, indicator.look);
        }
        RectTransform& icon = indicator.image->GetRect();
        icon.SetAnchoredPosition(minimapImage->Project(indicator.target->Position()));
        icon.SetLocalRotation(upright);
    }
    std::erase_if(indicators, [](const MinimapIndicator& indicator) { return !indicator.target; });
}

void MinimapController::OnVanityAction(const Ref<VanityAction>& action, std::uint32_t playerID) {
    // Icons of ghosts and weapons added by their own calls have no playerID, and an empty optional
    // doesn't equal a set one, so they never match.
    const auto indicator = std::ranges::find(indicators, std::optional(playerID), &MinimapIndicator::playerID);
    if (indicator == indicators.end())
        return;
    Wear(*indicator->image, {action->ActionSprite, emoteIcon});
    // A further emote before the end replaces both picture and end time. The stored look is
    // untouched, so the icon still goes back to its normal one.
    indicator->emoteEnd = Time::Now() + action->ActionDuration;
}
