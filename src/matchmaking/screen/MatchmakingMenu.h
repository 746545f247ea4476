#pragma once

#include "engine/scene/Component.h"
#include "net/transport/Message.h"

class Text;
struct MatchmakingResult;

/// The screen of the search for a race. It searches while it is open, and again when that takes too long, a few times.
/// Until the first cup is finished it only pretends, and starts that cup's next race.
class MatchmakingMenu : public Component {
public:
    static void Describe(Description<MatchmakingMenu>& d);

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
    void OnPause(bool paused) override;

    void StartMatchmaking(bool resetTimer);
    void FakeRace();

private:
    void ShowMatchFound();
    void OnMatchFound(const MatchmakingResult&) { ShowMatchFound(); }
    void OnDisconnected(DisconnectReason reason);
    void OnRoomUnreachable() { OnDisconnected(DisconnectReason::CONNECTION_FAILED); }
    void OnBackButton(std::string) { EndSearch(); }
    bool HasTimedOut() const;
    void SearchAgain();
    void EndSearch();
    Routine PretendToSearch();

    Ref<Text> text, header;
    Ref<SceneObject> matchmakingRoot;

    /// Since the first try.
    float MatchMakingTime = 0;
    /// For how long the race's room hasn't let the player in, or has been full without a grid.
    float RoomSetupTime = 0;
    int retryTimes = 0;
    bool matchFound = false;
};
