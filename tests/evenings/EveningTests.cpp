#include "economy/offers/OfferController.h"
#include "engine/documents/Texts.h"
#include "engine/scene/Scenes.h"
#include "engine/time/Time.h"
#include "evenings/EveningDriver.h"
#include "evenings/EveningPlayer.h"
#include "localserver/clans/ClanInvites.h"
#include "localserver/clans/ClanQuests.h"
#include "localserver/clans/Membership.h"
#include "localserver/clans/Roster.h"
#include "localserver/friends/Friends.h"
#include "localserver/store/Transaction.h"
#include "progression/career/FtueCupController.h"
#include "race/core/GameManager.h"
#include "race/core/RaceController.h"
#include "race/results/ResultsController.h"
#include "startup/Startup.h"
#include "startup/guards/EulaUtility.h"
#include "support/LossyLine.h"
#include "support/PlayerTest.h"
#include "support/Rivals.h"
#include "support/SteppedConnection.h"
#include "ui/menu/MenuStateController.h"

#include <cmath>
#include <cstdlib>
#include <numeric>

namespace {

/// A player's evenings, one after the other, with the server's clock in step. Here three of them with a few races each;
/// for all thirty of a month, with ten races, after the first cup:
///
///     VANTOR_EVENINGS=30 build/game_tests --gtest_filter='Evenings*'
///
/// VANTOR_DRIVER names who drives, as an `EveningDriver` takes it.
class Evenings : public PlayerTest {
protected:
    static constexpr double secondsPerDay = 86'400, secondsFromNoon = 7 * 3600;

    explicit Evenings(std::string_view handName = Wanted("VANTOR_HAND", "finger")) : hand(Hand::Named(handName)) {
        hasSeenTutorials = false;
        player.isInAHurry = std::getenv("VANTOR_HURRY");
    }

    void SetUp() override {
#ifdef VANTOR_SANITIZE
        GTEST_SKIP() << "it would take minutes";
#endif
    }

    static const char* Wanted(const char* variable, const char* usual) {
        const char* wanted = std::getenv(variable);
        return wanted ? wanted : usual;
    }

    void Step() {
        if (driver)
            driver->Drive();
        server->Advance(*Program::Options().step);
        Program::RunFrame();
    }

    void Launch() {
        MenuStateController::nextStart.clear();
        MenuStateController::startMenuState = MenuStateController::defaultMenuState;
        StartGame(port);
        OfferController::Instance()->secondsToSettle = 1;
        SteppedConnection::Install(0);
        driver.emplace(driverName, hand);
        Scenes::Load(0);
        Step();
    }

    void PlayFirstCup() {
        entry = Game::Entry::FromTheStart;
        Launch();
        player.PlayFirstCup();
    }

    void SkipFirstCup() {
        LogIn();
        EulaUtility::SetLatestEulaAsAccepted();
        Startup::NoteFirstSession();
    }

    /// After a night with the game closed.
    void ComeBackOn(int day) {
        const DateTime evening = FirstDay().AddSeconds(day * secondsPerDay + secondsFromNoon);
        PassTime((evening - Time::UtcNow()).TotalSeconds());
        Launch();
    }

    void OnServer(const std::function<void(Transaction&)>& work) {
        server->Run([&](ServerWorld& world) { world.Transact(work); });
    }

    /// Two friends ask for the player's friendship, and invite into their team.
    void InviteByFriends() {
        server->Run([&](ServerWorld& world) {
            for (int& each : friends)
                each = AddRival(world, &each == friends ? "Ada" : "Ben", 900, 80);
        });
        OnServer([&, me = User::Me()->Id](Transaction& transaction) {
            const auto [ada, ben] = friends;
            Membership::Add(transaction, ben, FoundTeam(transaction, ada), 1);
            ClanInvites::Send(transaction, transaction.Player(ada), me, "");
            for (const int each : friends)
                Friends::Ask(transaction, each, me);
        });
    }

    /// They race for the team's quests, too.
    void LetFriendsRace() {
        OnServer([&](Transaction& transaction) {
            constexpr int racesOfEach = 10;
            const int clan = Roster::ClanOf(transaction.database, friends[0]);
            for (const JsonMember& quest : ClanQuests::StateOf(transaction, clan)["CurrentQuestIDs"].Members())
                for (const int each : friends)
                    ClanQuests::AddProgress(transaction, each,
                                            {{quest.value.AsText(), racesOfEach, {}, GameMode::LEAGUE}});
        });
    }

    void PlayEvening(int day, int leagueRaces) {
        claims = player.TakeAll();
        for (int race = 0; race < leagueRaces; ++race) {
            player.RaceInLeague();
            PrintResult(day);
        }
        // What else there is to race comes in turn.
        const std::string_view kinds[] = {"career", "time trial", "party"};
        const int kind = day % 3;
        raced[kinds[kind]] += kind == 0   ? player.RaceInCareer()
                              : kind == 1 ? player.RaceBy({"Modes/More/TimeTrial", "Start!"})
                                          : player.RaceBy({"Modes/Party/Button", "Start/Race"});
        player.Visit({"People/Teams"});
        claims += player.TakeAll();
        player.Upgrade();
    }

    /// In races that have three for the server, which would take no bot's word for having finished so soon.
    void DriveSingleLapsOnline() {
        server->Run([](ServerWorld& world) {
            for (const OnetimeClaim& claim : std::vector(world.balance.Claims))
                world.balance.Claims.push_back({.Track = claim.Track, .Seconds = claim.Seconds / 3});
        });
        RaceController::OnCountdownStart.Add(this, [] {
            if (GameManager::IsOnline())
                RaceController::Instance()->LapCount = 1;
        });
    }

    static void PrintResult(int day) {
        const std::vector<RaceResult>& results = ResultsController::SortedResults;
        if (results.size() > 1 && results[1].HasFinished())
            fmt::print("league race: evening {} place {} lead {:.2f}\n", day + 1,
                       ResultsController::GetLatestPlayerPlacement(), results[1].TotalTime - results[0].TotalTime);
    }

    /// Nothing may be had on one side only.
    void CompareSums() {
        const Account stored = StoredPlayer();
        const User& shown = *User::Me();
        for (const char* currency : {"coins", "diamonds", "powerpoints", "zestPassToken"})
            EXPECT_EQ(shown.GetBalance(currency), stored.GetBalance(currency)) << currency;
        for (const BackendPart& part : stored.Parts)
            EXPECT_EQ(shown.GetPart(part.Name)->Count, part.Count) << part.Name;
    }

    std::optional<EveningDriver> driver;
    std::shared_ptr<Hand> hand;
    std::string_view driverName = Wanted("VANTOR_DRIVER", "computer");
    EveningPlayer player{hand, [this] { Step(); }};
    int friends[2] = {};
    int claims = 0;
    std::map<std::string_view, int> raced;
};

class EveryHand : public Evenings, public testing::WithParamInterface<const char*> {
protected:
    EveryHand() : Evenings(GetParam()) { driverName = "thumb 0.2"; }
};

TEST_P(EveryHand, LeadsThroughTheFirstStartTheFirstCupAndAnEvening) {
    PlayFirstCup();
    EXPECT_TRUE(FtueCupController::Instance()->IsFtueCupFinished());
    EXPECT_EQ(User::Me()->GetSelectedParts("KART_KART").size(), 1u);
    ComeBackOn(1);
    PlayEvening(1, 1);
    EXPECT_GT(claims, 0);
    CompareSums();
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    EXPECT_THAT(std::exchange(player.complaints, {}), testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Hands, EveryHand, testing::Values("finger", "mouse", "keys", "pad"),
                         [](const auto& test) { return test.param; });

TEST_F(Evenings, OfASeasonsEndLoseNothingToWhoPressesOnWhileScreensOpen) {
    constexpr int seasonDays = 28;
    hand = Hand::Named("keys");
    EveningPlayer hasty(hand, [this] { Step(); });
    hasty.isInAHurry = true;
    SkipFirstCup();
    ComeBackOn(1);
    for (int race = 0; race < 2; ++race)
        hasty.RaceInLeague();
    ComeBackOn(seasonDays);
    EXPECT_GT(hasty.TakeAll(), 0);
    EXPECT_EQ(StoredPlayer().PendingSeasonChest, "") << "the season’s chest was passed by";
    CompareSums();
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    EXPECT_THAT(hasty.complaints, testing::IsEmpty());
}

TEST_F(Evenings, WithAServerThatComesAndGoesLoseNothing) {
    constexpr double secondsAround = 30, secondsAway = 6;
    SkipFirstCup();
    ComeBackOn(1);
    LossyLine line;
    bool comesAndGoes = true;
    int trips = 0;
    EveningPlayer patient(hand, [&] {
        const bool isAway = comesAndGoes && std::fmod(Time::RealNow(), secondsAround) < secondsAway;
        trips += isAway && line.requestsToLose == 0;
        line.requestsToLose = isAway ? 1000 : 0;
        Step();
    });
    for (int race = 0; race < 2; ++race) {
        patient.RaceInLeague();
        patient.RaceInCareer();
        patient.TakeAll();
        patient.Upgrade();
    }
    EXPECT_GT(trips, 5);

    // From now on it stays, and nothing must be left of its absence.
    comesAndGoes = false;
    for (int frame = 0; frame < 1000; ++frame)
        Step();
    TakeErrors();
    patient.complaints.clear();
    patient.TakeAll();
    patient.RaceInLeague();
    EXPECT_THAT(patient.complaints, testing::IsEmpty());
    EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    CompareSums();
    const Account stored = StoredPlayer();
    EXPECT_EQ(User::Me()->SkillRating, stored.SkillRating);
    EXPECT_EQ(stored.Career.size(), 2);
}

TEST_F(Evenings, BringSomethingEachTimeAndLeadFromSeasonToSeason) {
    const char* wanted = std::getenv("VANTOR_EVENINGS");
    constexpr int seasonDays = 28, dayOfFriends = 1, dayOfPass = 30, daysBetweenDeals = 7;
    std::vector<int> days = {0, 1, seasonDays};
    if (wanted) {
        days.resize(std::stoi(wanted));
        std::iota(days.begin(), days.end(), 0);
    }
    const bool isLongerThanAMonth = std::ssize(days) > 30;
    const int races = isLongerThanAMonth ? 5 : wanted ? 10 : 2;
    if (isLongerThanAMonth)
        DriveSingleLapsOnline();

    wanted ? PlayFirstCup() : SkipFirstCup();
    const std::string passes[] = {"PASS_CITY_LIGHTS", "PASS_CANYON_GOLD", "PASS_POLAR_STARS"};
    for (const int day : days) {
        SCOPED_TRACE(fmt::format("evening {}", day + 1));
        if (day == dayOfFriends)
            InviteByFriends();
        if (day >= dayOfFriends)
            LetFriendsRace();
        ComeBackOn(day);
        player.places.clear();
        PlayEvening(day, races);
        // Nothing to wear is for sale to who has it all.
        if (day % daysBetweenDeals == daysBetweenDeals - 1)
            player.Visit({"Tabs/Shop", "Categories/DealsTab", "Props/DealTile", "Answers/Buy"});
        if (day == dayOfPass)
            EXPECT_TRUE(player.Visit({"Goals/Pass", "Season/Activate", "Pass/Buy", "Answers/Pay"}));
        EXPECT_GT(claims, 0);
        EXPECT_THAT(player.ReadBehind("Pass"), testing::Contains(Texts::Of(passes[day / seasonDays % 3])));
        if (!player.isInAHurry)
            EXPECT_EQ(player.places.contains("SEASON_END"), day > 0 && day % seasonDays == 0);
        EXPECT_EQ(User::Me()->HasClan(), day >= dayOfFriends);
        CompareSums();
        EXPECT_THAT(TakeErrors(), testing::IsEmpty());
        EXPECT_THAT(std::exchange(player.complaints, {}), testing::IsEmpty());
        if (wanted)
            fmt::print("evening {}: {} claims, {} trophies, {} coins, {} gems, {}\n", day + 1, claims,
                       User::Me()->SkillRating, User::Me()->GetBalance("coins"), User::Me()->GetBalance("diamonds"),
                       testing::PrintToString(raced));
    }
    // Haste begins some races before they can be counted.
    if (player.isInAHurry)
        return;
    EXPECT_GT(raced["career"], 0);
    EXPECT_GT(raced["time trial"], 0);
    if (std::ssize(days) >= seasonDays)
        EXPECT_GT(raced["party"], 0);
}

} // namespace
