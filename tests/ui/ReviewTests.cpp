#include "engine/documents/Settings.h"
#include "progression/leagues/LeagueManager.h"
#include "services/platform/Services.h"
#include "support/Finger.h"
#include "support/PlayerTest.h"
#include "ui/menu/MenuStateController.h"
#include "ui/popups/PopupManager.h"
#include "ui/review/ReviewController.h"

namespace {

class FakeStore final : public ReviewService {
public:
    RoutineOf<std::expected<Ticket, std::string>> RequestTicket() override {
        while (isSlow)
            co_await NextFrame();
        co_return Ticket{"one"};
    }
    RoutineOf<std::expected<void, std::string>> Launch(Ticket ticket) override {
        Log::Info("prompted with " + ticket.id);
        co_return std::expected<void, std::string>();
    }
    std::string WebAddress() const override { return "https://store.example"; }

    bool isSlow = false;
};

class Reviews : public PlayerTest {
protected:
    void SetUp() override {
        ChangeGameData([](Json& data) { data.Set("Links", Json::Object({{"SupportEmail", "help@example.org"}})); });
        LogIn();
        Settings::Remove("REVIEW_POPUP_DISPLAYED");
        Services::review = store;
    }

    static bool IsAskedAfterRisingTo(int league) {
        User::Me()->SkillRating = LeagueManager::Instance()->GetLeagues().at(league).startRank;
        MenuStateController::OnMenuStateClosed.Raise("LEAGUE_UP");
        const bool isAsked = PopupManager::Instance()->IsPopupActiveWithName("RatePopup");
        PopupManager::Instance()->ClosePopup(true);
        return isAsked;
    }

    /// Gives what was logged meanwhile.
    std::string Answer(std::initializer_list<const char*> buttons) {
        log.clear();
        ReviewController::Instance()->TryShowReviewPopup(true);
        for (const char* button : buttons) {
            Frames(25);
            Finger().Tap(Scenes::Find(button));
        }
        Frames(25);
        return log;
    }

    std::shared_ptr<FakeStore> store = std::make_shared<FakeStore>();
};

TEST_F(Reviews, AreAskedForOnceInTheMiddleLeaguesAndNeverOverAnotherPopup) {
    EXPECT_FALSE(IsAskedAfterRisingTo(1));
    EXPECT_FALSE(IsAskedAfterRisingTo(7));
    PopupManager::Instance()->TextPopup("News", "Hello");
    EXPECT_FALSE(IsAskedAfterRisingTo(2));
    EXPECT_TRUE(IsAskedAfterRisingTo(6));
    EXPECT_FALSE(IsAskedAfterRisingTo(6));
}

TEST_F(Reviews, FiveStarsLeadToTheStoreAndFewerToTheSupport) {
    using testing::HasSubstr;
    store->isSlow = true;
    EXPECT_THAT(Answer({"Ok"}), HasSubstr("https://store.example/store/apps/details?id="));
    store->isSlow = false;
    EXPECT_THAT(Answer({"Four", "Ok"}), HasSubstr("mailto:help@example.org?subject=Vantor%20Feedback"));
    EXPECT_THAT(Answer({"Close"}), Not(AnyOf(HasSubstr("prompted"), HasSubstr("store.example"))));
    EXPECT_THAT(Answer({"Ok"}), HasSubstr("prompted with one"));
    EXPECT_FALSE(ReviewController::Instance()->IsReadyToLaunchReviewFlow());
}

} // namespace
