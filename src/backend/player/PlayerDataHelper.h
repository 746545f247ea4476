#pragma once

#include "core/SingletonBehaviour.h"
#include "engine/documents/Json.h"

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <vector>

class CharacterDef;
struct BackendPart;

/// Writes and reads the "KART" and "CHARACTER" objects of a player's `UserData`, and posts changed data and the last
/// race's statistics to the backend at each save point. The readers take null for an object that is absent.
class PlayerDataHelper : public SingletonBehaviour<PlayerDataHelper> {
public:
    using SaveCallback = std::function<void(bool isSaved)>;

    /// Fewer than four upgrades become four zeros; a negative level is left out.
    static Json GetKartJson(const std::string& carID, const std::string& skinID, std::span<const float> upgrades,
                            std::span<const BackendPart> activeParts, const std::string& trailID,
                            const std::string& decals, int kartLevel);
    static std::string LoadKartID(const Json* kart);
    static std::string LoadKartSkin(const Json* kart);
    static std::string LoadKartTrail(const Json* kart);
    static std::string LoadKartDecals(const Json* kart);

    /// The names of its items by their slots. A driver without a hair colour is written with a random one.
    static Json GetCharacterJson(Ref<CharacterDef> characterDef);
    /// A whole driver: where the object names no piece that is known here, one that everybody owns takes the slot.
    static Ref<CharacterDef> LoadCharacter(const Json* character);
    /// Gives the driver just the known pieces, accessories and skin that the object names, and fills no gaps.
    static void CopyCharacterData(CharacterDef& characterDef, const Json* character);

    static bool InvitesAllowed(const Json& userData);
    static void SetInvitesAllowed(bool invitesAllowed);

    /// Posts changed user data, or else the statistics that wait. One post is under way at a time, and the next follows
    /// it: a resend of older data would undo a newer save, and a race would be added up twice.
    static void SaveMyUserData(SaveCallback onSaved = {});

    void OnGarageClose();

    void OnAwake() override;
    void OnPause(bool paused) override;
    static void Describe(Description<PlayerDataHelper>& d);

private:
    void OnSavePoint();
    void SaveAll();
    void OnMenuStateChanged(const std::string& state);
    void OnBackButton(const std::string& state);
    void OnGarageForward();
    void OnLogin(bool success);
    void OnGameFinished();
    void PostUserData(SaveCallback onSaved);
    void PostPendingProgress(SaveCallback onSaved);
    void RunWaitingSaves();

    std::vector<SaveCallback> waitingSaves;
};
