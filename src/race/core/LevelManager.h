#pragma once

#include "core/SingletonBehaviour.h"
#include "race/core/GameType.h"
#include "race/core/TrackDef.h"

class CareerCupDef;

/// Knows all tracks and cups, remembers which track the player has chosen, and loads every scene, behind the loading
/// transition and one at a time.
class LevelManager : public SingletonBehaviour<LevelManager> {
public:
    static constexpr std::string_view MainMenuScene = "mainmenu";
    static constexpr std::string_view StartupScene = "startup";
    static constexpr std::string_view ResultsScene = "results";

    static void Describe(Description<LevelManager>& d);

    void OnAwake() override;

    /// Sets up a race of this type and loads its track. False, with a line in the log, if it is refused.
    bool Load(std::string_view trackID, GameType gameType, bool mirrored = false);
    bool LoadSelected(GameType gameType) { return Load(SelectedLevelId(), gameType); }
    /// Does nothing in the main menu and while starting up.
    void LoadMenu(Function<void()> callback = {});
    void LoadResults() { LoadTransitionAdditive(std::string(ResultsScene)); }
    void Reload() { LoadTransition(currentSceneName); }
    /// `callback` runs once the screen is covered.
    void LoadTransition(std::string scene, Function<void()> callback = {});
    void LoadTransitionAdditive(std::string scene, Function<void()> callback = {});
    bool IsLoading() const { return isLoading; }
    /// As the last `Load` asked.
    bool IsMirrored() const { return isMirrored; }

    std::string SelectedLevelId() const;
    void SetSelectedLevelId(const std::string& trackID);
    Ref<TrackDef> SelectedLevel() const { return GetLevel(SelectedLevelId()); }
    void SetSelectedLevel(const TrackDef& track) { SetSelectedLevelId(track.trackID); }
    /// Also ends the choice of a random track.
    void SelectLevel(const TrackDef& track);
    void SelectLevel(std::string_view trackID);
    void SelectRandomLevel() { SetIsRandomLevel(true); }
    /// Draws a track if the player has chosen a random one.
    void RandomizeLevel();
    /// These two draw for a custom race and tell its room.
    void SetRandomLevel();
    void RandomizeMirroredMode();
    bool IsRandomLevel() const;
    void SetIsRandomLevel(bool random);
    bool IsRandomMirrored() const;
    void SetIsRandomMirrored(bool random);

    /// In any letter case; empty if there is none.
    Ref<TrackDef> GetLevel(std::string_view trackID) const;
    Ref<TrackDef> GetCurrentLevel() const;
    Ref<TrackDef> GetRandomLevel() const;

    /// How many medals there are to win.
    int GetTotalMedals() const;
    int GetCurrentCupID() const;
    /// Counted through all cups; -1 without a career level.
    int GetCurrentCareerLevelID() const;
    /// Makes the level with this id the current one, and selects its cup. False if there is none.
    bool SelectCareerLevel(int levelID);
    bool IsFtueLevel() const;
    bool IsBeginningLevels() const;

    const std::string& GetSceneName() const { return currentSceneName; }
    bool IsMainMenu() const { return currentSceneName == MainMenuScene; }
    bool IsStartup() const { return currentSceneName == StartupScene; }
    bool IsMainMenuOrStartup() const { return IsMainMenu() || IsStartup(); }
    /// The results lie on top of a track.
    bool IsResults() const { return IsSceneOpen(ResultsScene); }
    bool IsLevel() const { return !IsMainMenuOrStartup() && !IsResults(); }
    static bool IsSceneOpen(std::string_view name);

    static inline Event<Ref<TrackDef>> OnLevelSelected;
    static inline Event<> OnLevelLoaded;
    static inline Ref<CareerCupDef> selectedCup;

    Ref<Sprite> randomIcon;
    /// The first is selected until the player chooses.
    std::vector<Ref<TrackDef>> Levels;
    /// They can be raced by their ids, but are never offered or drawn.
    std::vector<Ref<TrackDef>> UnlistedLevels;
    std::vector<Ref<CareerCupDef>> CareerCups;

private:
    bool RefuseWhileLoading() const;
    void BeginLoad(std::string scene, Scenes::Mode mode, Function<void()> callback);
    Routine LoadScene(std::string scene, Scenes::Mode mode);
    void OnSceneLoaded(Scene scene);

    bool isMirrored = false;
    bool isLoading = false;
    std::string currentSceneName;
};
