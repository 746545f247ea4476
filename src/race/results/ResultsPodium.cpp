/*
 * Builds the figures and the winner's kart from the players' stored data, and hangs a name plate
 * on each. SpawnCharacter turns a place into a spot, a reaction and a plate, and records the
 * figure for AllowGestures, which therefore belongs after the last spawn. Plates of drivers and
 * kart alike are made by AddNamePlate, start invisible and are kept in one list, so that
 * SetNameAlpha can fade them together.
 */
#include "race/results/ResultsPodium.h"

#include "backend/player/PlayerDataHelper.h"
#include "backend/player/User.h"
#include "core/JsonExtensions.h"
#include "engine/animation/Animator.h"
#include "engine/base/Random.h"
#include "engine/describe/Description.h"
#include "engine/render/Camera.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "net/room/Player.h"
#include "presentation/characters/CharacterBuilder.h"
#include "presentation/characters/CharacterDef.h"
#include "presentation/characters/ExpressionController.h"
#include "presentation/emotes/EmoteManager.h"
#include "race/results/ResultNameHelper.h"

#include <algorithm>
#include <span>

namespace {

// Each entry pairs a face with the clip for the body, so one draw keeps the two in step.
constexpr CharacterReaction victoryReactions[] = {{ExpressionType::Victory, "character_victory"},
                                                  {ExpressionType::VictoryVariation, "character_victory_variation"},
                                                  {ExpressionType::Victory3, "character_victory_3"},
                                                  {ExpressionType::Victory4, "character_victory_4"},
                                                  {ExpressionType::Victory5, "character_victory_5"},
                                                  {ExpressionType::Victory6, "character_victory_6"},
                                                  {ExpressionType::Victory7, "character_victory_7"}};
constexpr CharacterReaction loseReactions[] = {{ExpressionType::Lose, "character_lose"},
                                               {ExpressionType::Lose2, "character_lose_2"}};

// The upper bound is left out of the draw, so the size itself is never used as an index; the list
// must not be empty.
const CharacterReaction& DrawFrom(std::span<const CharacterReaction> reactions) {
    return reactions[Random::looks.Int(0, static_cast<int>(reactions.size()))];
}

} // namespace

void ResultsPodium::Describe(Description<ResultsPodium>& d) {
    d.Field("podiumPoints", &ResultsPodium::podiumPoints);
    d.Field("losersArea", &ResultsPodium::losersArea);
    d.Field("kartRoot", &ResultsPodium::kartRoot);
    d.Field("resultCamera", &ResultsPodium::resultCamera);
    d.Field("resultNameHelperPrefab", &ResultsPodium::resultNameHelperPrefab);
    d.Field("nameOffsets", &ResultsPodium::nameOffsets);
    d.Field("carNameOffset", &ResultsPodium::carNameOffset);
}

Ref<ResultNameHelper> ResultsPodium::SpawnCharacter(std::size_t place, const std::shared_ptr<Player>& player) {
    const bool isOnPodium = place < podiumPoints.size();
    // Places beyond the podium count on into the children of losersArea: with three podium points,
    // place 3 takes child 0 and place 5 child 2.
    const Ref<SceneObject> spot =
        isOnPodium ? podiumPoints[place] : losersArea->Child(static_cast<int>(place - podiumPoints.size()));
    // An empty spot would show the shadow of nobody.
    spot->SetActive(true);
    const Ref<CharacterDef> driver = PlayerDataHelper::LoadCharacter(player->User->UserData.Find("CHARACTER"));
    const Ref<SceneObject> figure = CharacterBuilder::Instance()->Build(driver, spot, false, {.isInGroup = true});

    // Each begins at another moment, or those with the same clip would move as one.
    const CharacterReaction& reaction = isOnPodium ? DrawFrom(victoryReactions) : DrawFrom(loseReactions);
    figure->InChildren<Animator>()->Play(reaction.AnimationStateName, 0, Random::looks.Float());
    if (const Ref<ExpressionController> face = figure->Get<ExpressionController>())
        face->SetExpression(reaction.ExpressionType, true);

    // With four offsets, place 1 uses its own and place 6 the last, index 3. An empty list makes
    // the subtraction wrap round, and `at` throws.
    const Ref<ResultNameHelper> plate = AddNamePlate(figure, nameOffsets.at(std::min(place, nameOffsets.size() - 1)));
    plate->Init(player->Username(), resultCamera, *player->User);
    // Both lists grow together and only after everything above has succeeded, so a driver whose
    // building throws leaves no half entry and the indices keep matching.
    players.push_back(player);
    characters.push_back(figure);
    return plate;
}

void ResultsPodium::AllowGestures() const {
    EmoteManager::Instance()->SetPlayers(players, characters, resultCamera->Get<Camera>());
}

// One record supplies the kart's ID, skin, decals and level. The kart's plate joins the others,
// but the kart isn't in the lists for gestures.
void ResultsPodium::SpawnCar(const Player& winner) {
    const Json* record = winner.User->UserData.Find("KART");
    const KartManager& karts = *KartManager::Instance();
    const Ref<SceneObject> model = karts.GetVisualKartInstance(karts.GetKart(PlayerDataHelper::LoadKartID(record)));
    model->SetParent(kartRoot, Keep::Local);
    // Resets whatever pose the model came with, so that it sits exactly on kartRoot.
    model->transform->SetLocalPose(Vec3::zero, Quat::identity, Vec3::one);

    KartDef& kart = *model->InChildren<KartDef>();
    kart.UseSkin(PlayerDataHelper::LoadKartSkin(record));
    kart.UseDecal(PlayerDataHelper::LoadKartDecals(record));
    AddNamePlate(model, carNameOffset)
        ->Init(kart.GetLocalizedName(), JsonExtensions::GetValue<int>(record, "LEVEL"), resultCamera);
}

void ResultsPodium::SetNameAlpha(float alpha) {
    for (const Ref<ResultNameHelper>& plate : resultNameHelpers)
        plate->SetAlpha(alpha);
}

Ref<ResultNameHelper> ResultsPodium::AddNamePlate(const Ref<SceneObject>& parent, Vec3 offset) {
    const Ref<ResultNameHelper> plate = CreateFrom(resultNameHelperPrefab, parent);
    plate->transform->SetLocalPosition(offset);
    // Hidden until the next SetNameAlpha, which also means that a plate added after a fade needs
    // another call.
    plate->SetAlpha(0);
    resultNameHelpers.push_back(plate);
    return plate;
}
