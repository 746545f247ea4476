#pragma once

#include "engine/documents/Settings.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/Scenes.h"
#include "engine/time/Time.h"
#include "race/core/LevelManager.h"
#include "startup/Startup.h"
#include "startup/guards/EulaUtility.h"
#include "support/Finger.h"
#include "support/PlayerTest.h"
#include "ui/popups/PopupManager.h"

/// The game as its player starts it, from the splash on, and answers its popups.
class StartTest : public PlayerTest {
protected:
    using PlayerTest::PlayerTest;

    void Launch() {
        StartGame(port);
        Scenes::Load(0);
    }

    /// The stored settings of a player who has been here before. The game is left running, in no scene.
    void PlayOnce() {
        StartGame(port);
        ASSERT_TRUE(AwaitLogin());
        EulaUtility::SetLatestEulaAsAccepted();
        Startup::NoteFirstSession();
    }

    void GoHome() {
        PlayOnce();
        Launch();
        ASSERT_TRUE(AwaitHome());
        ASSERT_TRUE(RunUntilReally([] { return !Backend::Instance()->IsRequesting; }));
    }

    [[nodiscard]] static bool AwaitHome() {
        return RunUntilReally([] { return LevelManager::Instance()->IsMainMenu(); });
    }
    [[nodiscard]] static bool AwaitPopup(std::string_view name) {
        return RunUntilReally([&] { return PopupManager::Instance()->IsPopupActiveWithName(name); });
    }
    [[nodiscard]] static bool AwaitHeader(std::string_view key) {
        return RunUntilReally(
            [&] { return PopupManager::Instance()->IsPopupActiveWithHeaderAndContent(Texts::Of(key), ""); });
    }

    static const Ref<PopupController>& Popup() { return PopupManager::Instance()->CurrentOpenPopup(); }
    static std::string PopupText() { return Popup()->content->GetText(); }
    static bool Offers(std::string_view piece) { return Popup()->object->Find(piece)->ActiveInHierarchy(); }

    /// Lets the popup come to rest, and taps the piece of that name.
    static void Press(std::string_view piece) {
        Frames(15);
        Finger().Tap(Popup()->object->Find(piece));
    }

    static void Consent() {
        ASSERT_TRUE(AwaitPopup("Consent"));
        Press("Switch");
        Press("Ok");
    }

    static void PassSeconds(double seconds) { Time::SetUtcNow(Time::UtcNow().AddSeconds(seconds)); }

    void ChangeSetting(const std::string& name, const Json& value) {
        ChangeGameData([&](Json& data) { data.Find("Settings")->Set(name, value); });
    }
};
