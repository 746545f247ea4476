#pragma once

#include "engine/base/Function.h"
#include "evenings/Eyes.h"
#include "support/Hand.h"

#include <map>
#include <set>

class PopupController;

/// Comes every evening, races, and takes whatever the screens call for: "Claim", "Open!", and all that wears a badge.
/// Finds the way by what can be seen alone, and complains of what leads nowhere.
class EveningPlayer {
public:
    /// `frame` runs one of the game and of its server.
    EveningPlayer(std::shared_ptr<Hand> hand, Function<void()> frame);

    /// From the very first start until the first cup is won.
    void PlayFirstCup();
    /// Answers all that comes up, until the home screen lies open and stays so.
    void ComeHome();
    /// Follows each mark of the home screen, until none calls any more. Gives how often something was had by it.
    int TakeAll();
    /// From the home screen by these buttons, each named by its words or the end of its path, and back from the
    /// results. False, with nothing done, where the way doesn't lead to a race now.
    bool RaceBy(std::initializer_list<std::string_view> way);
    void RaceInLeague();
    /// The next level of the first cup that has medals left.
    bool RaceInCareer();
    /// Presses one button after the other, from home on, and takes what there is on the way back. False if one of them
    /// wasn't there.
    bool Visit(std::initializer_list<std::string_view> way);
    /// Spends coins on the parts that are ready for it.
    void Upgrade();
    /// All that is written on the screen behind one of the home screen's buttons.
    std::vector<std::string> ReadBehind(std::string_view button);

    /// Presses on while a screen opens or a reply arrives.
    bool isInAHurry = false;
    /// The screens and popups that were open.
    std::set<std::string> places;
    std::vector<std::string> complaints;

private:
    using Wish = bool (*)(const Sight& sight);

    void Wait(int frames);
    /// Lets the button come to rest first. False if it has gone by then.
    bool Press(const Sight& sight);
    bool PressFirst(Wish wish);
    /// Presses such a button once it is there; false if none comes.
    bool Await(const Function<bool(const Sight&)>& isWanted);
    bool PressAll(std::initializer_list<std::string_view> way);
    bool FinishRace();
    bool ScrollParts();
    /// One press towards the home screen, by way of all that can be taken.
    void GoOn();
    void Follow(const Sight& call);
    void LookAround();
    void Complain(const std::string& what);

    std::shared_ptr<Hand> hand;
    Function<void()> frame;
    std::map<std::string, int> belongings;
    /// How often there was more of something than before.
    int gains = 0;
    /// What has been pressed since the last gain, and all presses since home.
    std::set<std::string> tried;
    std::vector<std::string> trail;
    /// From home until there was something to claim; -1 before.
    int pressesToClaim = -1;
    int framesWithoutAWay = 0;
    Ref<PopupController> lastPopup;
};
