#include "race/core/LevelManager.h"

#include "engine/base/Random.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/documents/Settings.h"
#include "engine/render/Sprite.h"
#include "net/game/GameHelper.h"
#include "net/room/RoomKeys.h"
#include "progression/career/CareerDefs.h"
#include "progression/career/FtueCupController.h"
#include "race/core/GameManager.h"
#include "startup/LoadingTransitionController.h"
#include "weapons/core/BaseSpawnable.h"

#include <algorithm>

namespace {

// In the settings.
constexpr std::string_view selectedLevelKey = "selected_level";
constexpr std::string_view randomLevelKey = "is_random_level";
constexpr std::string_view randomMirroredKey = "is_random_mirrored";

template<class T>
void Store(std::string_view key, T value) {
    Settings::Set(key, std::move(value));
    Settings::Save();
}

} // namespace

void LevelManager::Describe(Description<LevelManager>& d) {
    d.Field("randomIcon", &LevelManager::randomIcon);
    d.Field("Levels", &LevelManager::Levels);
    d.Field("UnlistedLevels", &LevelManager::UnlistedLevels);
    d.Field("CareerCups", &LevelManager::CareerCups);
}

void LevelManager::OnAwake() {
    Scenes::loaded.Add(this, &LevelManager::OnSceneLoaded);
    // A game that begins anew in the same process must not race a level of the last one's cups.
    selectedCup = {};
    GameManager::careerLevel = {};
    GameManager::gameType = GameType::SINGLE_PLAYER;
}

bool LevelManager::Load(std::string_view trackID, GameType gameType, bool mirrored) {
    isMirrored = mirrored;
    if (RefuseWhileLoading())
        return false;
    const Ref<TrackDef> track = GetLevel(trackID);
    if (!track) {
        Log::Error(fmt::format("Level not found: {}", trackID));
        return false;
    }
    GameManager::SetGameType(gameType);
    if (gameType != GameType::MULTIPLAYER) {
        GameManager::SetupGhosts();
        GameHelper::Instance()->InitOfflineRoom();
    }
    BaseSpawnable::Reset();
    LoadTransition(track->trackID);
    return true;
}

void LevelManager::LoadMenu(Function<void()> callback) {
    if (!IsMainMenuOrStartup())
        LoadTransition(std::string(MainMenuScene), std::move(callback));
}

void LevelManager::LoadTransition(std::string scene, Function<void()> callback) {
    BeginLoad(std::move(scene), Scenes::Mode::Single, std::move(callback));
}

void LevelManager::LoadTransitionAdditive(std::string scene, Function<void()> callback) {
    BeginLoad(std::move(scene), Scenes::Mode::Additive, std::move(callback));
}

bool LevelManager::RefuseWhileLoading() const {
    if (isLoading)
        Log::Error("Already loading level!");
    return isLoading;
}

void LevelManager::BeginLoad(std::string scene, Scenes::Mode mode, Function<void()> callback) {
    if (RefuseWhileLoading())
        return;
    isLoading = true;
    LoadingTransitionController::Instance()->LoadingTransitionOpen([=, self = Ref(this)] {
        self->Start(self->LoadScene(scene, mode));
        if (callback)
            callback();
    });
}

Routine LevelManager::LoadScene(std::string scene, Scenes::Mode mode) {
    Loading loading = Scenes::Load(scene, mode);
    co_await loading;
    if (!loading.HasFailed())
        co_return;
    // No scene will report itself loaded, and the player must not be left behind the cover.
    isLoading = false;
    if (scene == MainMenuScene)
        LoadingTransitionController::Instance()->LoadingTransitionClose();
    else
        LoadTransition(std::string(MainMenuScene));
}

void LevelManager::OnSceneLoaded(Scene) {
    isLoading = false;
    currentSceneName = Scenes::ActiveName();
    OnLevelLoaded.Raise();
}

std::string LevelManager::SelectedLevelId() const {
    return Settings::Text(selectedLevelKey, Levels.at(0)->trackID);
}

void LevelManager::SetSelectedLevelId(const std::string& trackID) {
    if (trackID == SelectedLevelId())
        return;
    Store(selectedLevelKey, trackID);
    OnLevelSelected.Raise(GetLevel(trackID));
}

void LevelManager::SelectLevel(const TrackDef& track) {
    SetSelectedLevel(track);
    SetIsRandomLevel(false);
}

void LevelManager::SelectLevel(std::string_view trackID) {
    if (const Ref<TrackDef> track = GetLevel(trackID))
        SelectLevel(*track);
}

void LevelManager::RandomizeLevel() {
    if (IsRandomLevel())
        SetSelectedLevel(*GetRandomLevel());
}

void LevelManager::SetRandomLevel() {
    SetIsRandomLevel(true);
    RandomizeLevel();
    GameHelper::Instance()->UpdateRoomData(RoomKeys::selectedLevel, SelectedLevelId());
}

void LevelManager::RandomizeMirroredMode() {
    GameHelper::Instance()->UpdateRoomData(RoomKeys::mirroredMode, Random::rules.Int(0, 2));
}

bool LevelManager::IsRandomLevel() const {
    return Settings::Int(randomLevelKey) > 0;
}

void LevelManager::SetIsRandomLevel(bool random) {
    Store(randomLevelKey, int{random});
}

bool LevelManager::IsRandomMirrored() const {
    return Settings::Int(randomMirroredKey) > 0;
}

void LevelManager::SetIsRandomMirrored(bool random) {
    Store(randomMirroredKey, int{random});
}

Ref<TrackDef> LevelManager::GetLevel(std::string_view trackID) const {
    for (const auto* tracks : {&Levels, &UnlistedLevels})
        for (const Ref<TrackDef>& track : *tracks)
            if (EqualsIgnoringCase(track->trackID, trackID))
                return track;
    return {};
}

Ref<TrackDef> LevelManager::GetCurrentLevel() const {
    const Ref<TrackDef> track = GetLevel(currentSceneName);
    return track && track->trackID == currentSceneName ? track : nullptr;
}

Ref<TrackDef> LevelManager::GetRandomLevel() const {
    return Levels.at(Random::rules.Int(0, static_cast<int>(Levels.size())));
}

int LevelManager::GetTotalMedals() const {
    int medals = 0;
    for (int cup = 0; cup < std::ssize(CareerCups) && cup != FtueCupController::Instance()->cupIndex; ++cup)
        for (const Ref<CareerLevelDef>& level : CareerCups[cup]->careerLevelDefs)
            for (const Ref<CareerGoalDef>& goal : {level->raceGoal, level->extraGoal1, level->extraGoal2})
                medals += goal ? 1 : 0;
    return medals;
}

int LevelManager::GetCurrentCupID() const {
    const auto found = std::ranges::find(CareerCups, selectedCup);
    return found == CareerCups.end() ? 0 : static_cast<int>(found - CareerCups.begin());
}

int LevelManager::GetCurrentCareerLevelID() const {
    if (!GameManager::careerLevel)
        return -1;
    int id = 0;
    for (const Ref<CareerCupDef>& cup : CareerCups) {
        for (const Ref<CareerLevelDef>& level : cup->careerLevelDefs) {
            if (level == GameManager::careerLevel)
                return id;
            ++id;
        }
    }
    Log::Error("Somehow selected career level not in any career cup?!");
    return -1;
}

bool LevelManager::SelectCareerLevel(int levelID) {
    for (const Ref<CareerCupDef>& cup : CareerCups) {
        if (levelID >= 0 && levelID < cup->LevelCount()) {
            selectedCup = cup;
            GameManager::careerLevel = cup->careerLevelDefs[levelID];
            return true;
        }
        levelID -= cup->LevelCount();
    }
    return false;
}

bool LevelManager::IsFtueLevel() const {
    const Ref<CareerCupDef> cup = FtueCupController::Instance()->GetFtueCup();
    return cup && !cup->careerLevelDefs.empty() && cup->careerLevelDefs.front() == GameManager::careerLevel;
}

bool LevelManager::IsBeginningLevels() const {
    constexpr int beginningLevels = 3;
    const int id = GetCurrentCareerLevelID();
    return id >= 0 && id < beginningLevels;
}

bool LevelManager::IsSceneOpen(std::string_view name) {
    return std::ranges::any_of(Scenes::Open(), [&](const Scene& scene) { return scene.name == name; });
}
