#include "evenings/EveningPlayer.h"

#include "backend/player/User.h"
#include "race/core/RaceController.h"
#include "support/Display.h"
#include "ui/menu/MenuStateController.h"
#include "ui/menu/MenuStateItem.h"
#include "ui/popups/PopupManager.h"
#include "ui/popups/TopLayer.h"

#include <algorithm>
#include <fmt/ranges.h>

namespace {

constexpr int framesPerSecond = 50, framesBetweenLooks = 25, framesOfHurry = 7;

bool SaysAny(const Sight& sight, std::initializer_list<std::string_view> texts) {
    return std::ranges::any_of(texts, [&](std::string_view text) { return sight.Says(text); });
}

bool IsAnyOf(const Sight& sight, std::initializer_list<std::string_view> names) {
    return std::ranges::count(names, sight.button->name) > 0;
}

// What the player looks for, the most attractive first.

bool OffersSomething(const Sight& sight) {
    return SaysAny(sight, {"Claim", "Claim!", "Open!", "Free"}) || IsAnyOf(sight, {"Accept"}) ||
           (sight.Has("Video") && sight.Says("Open now"));
}

bool IsMarked(const Sight& sight) {
    return sight.isMarked;
}

bool LeadsOn(const Sight& sight) {
    return SaysAny(sight, {"Continue", "Results", "OK", "Got it!", "Menu", "Let’s go!"}) ||
           IsAnyOf(sight, {"NextCard", "GoOn", "MarkSeen"});
}

/// What comes only on a game's first start.
bool LeadsIn(const Sight& sight) {
    return IsAnyOf(sight, {"Switch", "Decline", "Go", "Choose", "StartRace"});
}

bool Closes(const Sight& sight) {
    return IsAnyOf(sight, {"Close", "Back", "Cancel"}) || SaysAny(sight, {"No, thanks", "No", "Back"});
}

bool StartsAChest(const Sight& sight) {
    return SaysAny(sight, {"Unlock", "Queue"});
}

bool CanGrow(const Sight& sight) {
    return sight.Has("Arrow");
}

bool Grows(const Sight& sight) {
    return SaysAny(sight, {"Upgrade", "Level up"});
}

bool StartsALeagueRace(const Sight& sight) {
    return IsAnyOf(sight, {"LeagueRace"});
}

/// A count on it is short of its goal, as in "3/8".
bool IsUnfinished(const Sight& sight) {
    return std::ranges::any_of(sight.words, [](const std::string& text) {
        const std::size_t slash = text.find('/');
        return slash != std::string::npos && text.substr(0, slash) != text.substr(slash + 1);
    });
}

bool IsCupToRace(const Sight& sight) {
    return sight.button->name.ends_with("Cup") && !sight.Has("Shut") && IsUnfinished(sight);
}

/// The tab of the screen that is open. Its mark counts what waits on that screen.
bool IsOpenTab(const Sight& sight) {
    return sight.Path().ends_with("Tabs/Home");
}

bool IsHome() {
    return std::ranges::any_of(Eyes::Look(), StartsALeagueRace);
}

std::map<std::string, int> Belongings() {
    const User& me = *User::Me();
    std::map<std::string, int> things = {{"karts", int(me.GetCars().size())},
                                         {"looks", int(me.CharacterPieces.size())},
                                         {"emotes", int(me.Emotes.size())},
                                         {"road", int(me.ClaimedChests.size())}};
    // The others refill by themselves.
    for (const BackendBalance& balance : me.Balances)
        if (balance.HoursPerUnit == 0)
            things[balance.Name] = balance.Amount;
    for (const BackendPart& part : me.Parts)
        things[part.Name] = part.Count;
    for (const BackendCar& kart : me.Cars)
        things[kart.Name] = kart.BlueprintCount + int(kart.Skins.size());
    return things;
}

/// It celebrates something, and hears no key until it could be read.
bool IsNewCelebration() {
    const Ref<MenuStateController>& menu = MenuStateController::Instance();
    const Ref<MenuStateItem> screen = menu ? menu->GetMenuState(menu->CurrentMenuState()) : nullptr;
    return screen && screen->opensByItself && menu->MenuTime() < 1;
}

} // namespace

EveningPlayer::EveningPlayer(std::shared_ptr<Hand> hand, Function<void()> frame)
    : hand(std::move(hand)), frame(std::move(frame)) {
    this->hand->frame = this->frame;
    this->hand->complain = [this](const std::string& trouble) { Complain(trouble); };
}

void EveningPlayer::Wait(int frames) {
    for (int i = 0; i < frames; ++i)
        frame();
}

void EveningPlayer::Complain(const std::string& what) {
    constexpr std::size_t mostComplaints = 10;
    complaints.push_back(
        fmt::format("{}, after {}; {}", what, fmt::join(trail, ", "), fmt::join(Display::Words(), " | ")));
    // Nobody plays on for ever in a trap.
    if (complaints.size() > mostComplaints)
        throw std::runtime_error(fmt::format("{}", fmt::join(complaints, "\n")));
}

void EveningPlayer::LookAround() {
    std::map<std::string, int> now = Belongings();
    if (std::ranges::any_of(now, [&](const auto& thing) { return thing.second > belongings[thing.first]; })) {
        ++gains;
        tried.clear();
        if (pressesToClaim < 0)
            pressesToClaim = int(trail.size()) - 1;
    }
    belongings = std::move(now);
    if (const Ref<MenuStateController>& menu = MenuStateController::Instance())
        places.insert(menu->CurrentMenuState());
    if (const Ref<PopupManager>& popups = PopupManager::Instance(); popups && popups->IsPopupActive())
        places.insert(popups->CurrentOpenPopup()->object->name);
}

bool EveningPlayer::Press(const Sight& sight) {
    constexpr int framesOfRest = 5, patience = 3 * framesPerSecond;
    constexpr float mostMotion = 2;
    // A new popup is read first.
    const Ref<PopupController> popup = PopupManager::Instance()->CurrentOpenPopup();
    if (std::exchange(lastPopup, popup) != popup && popup)
        Wait(framesBetweenLooks);
    if (IsNewCelebration())
        Wait(framesPerSecond);
    Vec2 place = sight.pixel;
    for (int waited = 0; waited < patience; waited += framesOfRest) {
        Wait(framesOfRest);
        const std::vector<Sight> sights = Eyes::Look();
        const auto again = std::ranges::find(sights, sight.button, &Sight::button);
        if (again == sights.end())
            return false;
        if (Length(std::exchange(place, again->pixel) - again->pixel) > mostMotion)
            continue;
        trail.push_back(sight.Path());
        // The press may take it away.
        const bool closes = Closes(sight);
        const bool isPressed = hand->Press(sight.button);
        // Once on each way home, which who always presses on after a race would never see.
        const bool isFirst = std::ranges::count(trail, trail.back()) == 1;
        const bool pressesOn = isPressed && isInAHurry && isFirst && !closes;
        for (int frames = 0; pressesOn && frames < framesBetweenLooks; frames += framesOfHurry) {
            Wait(framesOfHurry);
            hand->PressAgain();
        }
        Wait(framesBetweenLooks);
        LookAround();
        return isPressed;
    }
    return false;
}

bool EveningPlayer::PressFirst(Wish wish) {
    const bool mayRepeat = wish == LeadsOn || wish == Closes || wish == Grows;
    for (const Sight& sight : Eyes::Look()) {
        const std::string path = sight.Path();
        if (!wish(sight) || tried.contains(path))
            continue;
        // What has moved away from under the finger is looked for again, and what gave something may give more.
        const int gainsBefore = gains;
        if (!Press(sight))
            return false;
        if (!mayRepeat && gains == gainsBefore)
            tried.insert(path);
        return true;
    }
    return false;
}

void EveningPlayer::GoOn() {
    constexpr int patience = 60 * framesPerSecond, longestRace = 600 * framesPerSecond;
    // Haste may have begun another one.
    for (int frames = 0; RaceController::IsDriving() && frames < longestRace; frames += framesBetweenLooks)
        Wait(framesBetweenLooks);
    // An advertisement ends by itself, and whoever closes it gets nothing.
    for (int frames = 0; TopLayer::IsOpen() && frames < patience; frames += framesBetweenLooks)
        Wait(framesBetweenLooks);
    const std::vector<Sight> sights = Eyes::Look();
    if (pressesToClaim < 0 && std::ranges::any_of(sights, OffersSomething))
        pressesToClaim = int(trail.size());
    const auto pressAny = [this](std::initializer_list<Wish> wishes) {
        return std::ranges::any_of(wishes, [this](Wish wish) { return PressFirst(wish); });
    };
    // Nobody turns round before a screen has quite opened.
    const bool hasPressed = pressAny({OffersSomething, IsMarked, LeadsOn}) ||
                            (Wait(framesBetweenLooks), pressAny({OffersSomething, IsMarked, LeadsOn, Closes}));
    if (hasPressed) {
        framesWithoutAWay = 0;
        return;
    }
    // A lesson leaves only the button that it is about.
    if (sights.size() == 1 && Press(sights.front()))
        return;
    Wait(framesBetweenLooks);
    LookAround();
    if ((framesWithoutAWay += framesBetweenLooks) < patience)
        return;
    framesWithoutAWay = 0;
    Complain("No button leads on");
    Display::Press(Key::Escape);
}

void EveningPlayer::ComeHome() {
    constexpr int looksToBeSure = 6;
    tried.clear();
    trail.clear();
    for (int looks = 0; looks < looksToBeSure;) {
        if (IsHome()) {
            ++looks;
            Wait(framesBetweenLooks);
            LookAround();
        } else {
            looks = 0;
            GoOn();
        }
    }
}

void EveningPlayer::Follow(const Sight& call) {
    constexpr int mostPresses = 200, mostPressesToClaim = 2;
    const std::string path = call.Path();
    const int gainsBefore = gains;
    tried.clear();
    trail.clear();
    pressesToClaim = -1;
    if (!Press(call))
        return;
    while (!IsHome() && trail.size() < mostPresses)
        GoOn();
    if (pressesToClaim > mostPressesToClaim)
        Complain(fmt::format("Only {} presses led from {} to something to claim", pressesToClaim, path));
    const std::string way = fmt::format("{}", fmt::join(trail, ", "));
    ComeHome();
    const std::vector<Sight> sights = Eyes::Look();
    const auto left = std::ranges::find(sights, call.button, &Sight::button);
    if (left != sights.end() && left->isMarked && gains == gainsBefore)
        Complain("A mark led to nothing and stays, by " + way);
}

int EveningPlayer::TakeAll() {
    constexpr int mostVisits = 12;
    std::map<std::string, int> visits;
    const auto calls = [&](const Sight& sight) {
        return !IsOpenTab(sight) && (OffersSomething(sight) || sight.isMarked || StartsAChest(sight)) &&
               visits[sight.Path()] < mostVisits;
    };
    ComeHome();
    const int gainsBefore = gains;
    while (true) {
        const std::vector<Sight> sights = Eyes::Look();
        const auto call = std::ranges::find_if(sights, calls);
        if (call == sights.end()) {
            if (std::ranges::any_of(sights, [](const Sight& sight) { return IsOpenTab(sight) && sight.isMarked; }))
                Complain("Home is still marked, and nothing waits there");
            return gains - gainsBefore;
        }
        int& count = visits[call->Path()];
        const std::size_t complaintsBefore = complaints.size();
        Follow(*call);
        // Once is enough for what leads nowhere.
        count = complaints.size() > complaintsBefore ? mostVisits : count + 1;
    }
}

bool EveningPlayer::Await(const Function<bool(const Sight&)>& isWanted) {
    constexpr int patience = 10 * framesPerSecond;
    for (int frames = 0; frames < patience; frames += framesBetweenLooks) {
        for (const Sight& sight : Eyes::Look())
            if (isWanted(sight))
                return Press(sight);
        // Some screens begin with a lesson or an offer.
        const bool isCovered = frames > patience / 2 && PopupManager::Instance()->IsPopupActive();
        if (!PressFirst([](const Sight& sight) { return sight.Says("Got it!"); }) && !(isCovered && PressFirst(Closes)))
            Wait(framesBetweenLooks);
    }
    return false;
}

bool EveningPlayer::PressAll(std::initializer_list<std::string_view> way) {
    return std::ranges::all_of(way, [this](std::string_view button) {
        return Await([=](const Sight& sight) { return sight.Says(button) || sight.Path().ends_with(button); });
    });
}

bool EveningPlayer::FinishRace() {
    constexpr int longestWait = 60 * framesPerSecond, longestRace = 600 * framesPerSecond;
    for (int frames = 0; !RaceController::Instance() && frames < longestWait; frames += framesBetweenLooks)
        Wait(framesBetweenLooks);
    const bool hasBegun = bool(RaceController::Instance());
    for (int frames = 0; RaceController::Instance() && frames < longestRace; frames += framesBetweenLooks) {
        Wait(framesBetweenLooks);
        PressFirst(LeadsOn) || PressFirst(LeadsIn);
    }
    if (RaceController::Instance())
        Complain("The race doesn’t end");
    ComeHome();
    return hasBegun;
}

void EveningPlayer::PlayFirstCup() {
    constexpr int mostRaces = 12;
    while (!RaceController::Instance())
        if (!PressFirst(LeadsIn))
            GoOn();
    FinishRace();
    // A race of the cup can be lost, and comes again.
    const auto leadsToLeague = [](const Sight& sight) { return StartsALeagueRace(sight) && sight.Says("League race"); };
    for (int race = 1; race < mostRaces && std::ranges::none_of(Eyes::Look(), leadsToLeague); ++race)
        RaceInLeague();
}

bool EveningPlayer::RaceBy(std::initializer_list<std::string_view> way) {
    ComeHome();
    if (PressAll(way))
        return FinishRace();
    ComeHome();
    return false;
}

void EveningPlayer::RaceInLeague() {
    if (!RaceBy({"Home/LeagueRace"}))
        Complain("No race came");
}

bool EveningPlayer::RaceInCareer() {
    ComeHome();
    if (PressAll({"Modes/Career"}) && Await(IsCupToRace) && PressAll({"Start!", "/Onward"}))
        return FinishRace();
    ComeHome();
    return false;
}

bool EveningPlayer::Visit(std::initializer_list<std::string_view> way) {
    ComeHome();
    const bool isThere = PressAll(way);
    ComeHome();
    return isThere;
}

/// False where no part is to be seen.
bool EveningPlayer::ScrollParts() {
    const std::vector<Sight> sights = Eyes::Look();
    const auto part =
        std::ranges::find_if(sights, [](const Sight& sight) { return sight.Path().contains("PartList"); });
    if (part == sights.end())
        return false;
    hand->ScrollOn(part->button);
    Wait(framesBetweenLooks);
    return true;
}

void EveningPlayer::Upgrade() {
    constexpr int mostUpgrades = 60;
    ComeHome();
    if (!PressAll({"Tabs/Garage", "Tabs/PartsTab"}))
        return Complain("The garage has no parts");
    const auto findNext = [this] {
        constexpr int mostScrolls = 6;
        for (int scrolls = 0; !PressFirst(CanGrow); ++scrolls)
            if (scrolls == mostScrolls || !ScrollParts())
                return false;
        return true;
    };
    for (int upgrade = 0; upgrade < mostUpgrades && findNext(); ++upgrade) {
        if (PressFirst(Grows) && !PopupManager::Instance()->IsPopupActive())
            tried.clear();
        // Behind the popup that tells what is missing lies the part's own.
        while (PopupManager::Instance()->IsPopupActive())
            if (!PressFirst(Closes) && !PressFirst(LeadsOn))
                Wait(framesBetweenLooks);
    }
    ComeHome();
}

std::vector<std::string> EveningPlayer::ReadBehind(std::string_view button) {
    ComeHome();
    const std::vector<Sight> sights = Eyes::Look();
    const auto way = std::ranges::find(sights, button, [](const Sight& sight) { return sight.button->name; });
    if (way == sights.end() || !Press(*way))
        return {};
    std::vector<std::string> words = Display::Words();
    ComeHome();
    return words;
}
