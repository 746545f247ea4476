#include "engine/documents/Texts.h"
#include "engine/interface/Canvas.h"
#include "engine/scene/Scenes.h"
#include "race/ai/Autopilot.h"
#include "race/results/ResultsController.h"
#include "race/ui/UIController.h"
#include "screens/RaceSamples.h"
#include "support/GameTest.h"
#include "support/ScreenLook.h"
#include "ui/popups/PopupManager.h"

namespace {

/// What a race shows, with as much in it as it ever holds. The parameter is the language.
class RaceScreens : public GameTest, public testing::WithParamInterface<std::string> {
protected:
    RaceScreens() : GameTest(ScreenLook::Options()) {
        Texts::SetLanguage(GetParam());
        ScreenLook::Shrink();
    }

    static Ref<SceneObject> Foremost() {
        if (const Ref<ResultsController>& results = ResultsController::Instance())
            return results->resultCanvasGroup->object->Root();
        const PopupManager& popups = *PopupManager::Instance();
        return popups.IsPopupActive() ? popups.object : UIController::Instance()->object;
    }

    const Autopilot autopilot;
};

TEST_P(RaceScreens, AreWholeInEverySample) {
    const std::vector<std::string> wanted = ScreenLook::Languages();
    if (std::ranges::find(wanted, GetParam()) == wanted.end())
        GTEST_SKIP() << "VANTOR_LOOK names another language";
    for (const RaceSample& sample : RaceSamples()) {
        SCOPED_TRACE(sample.name);
        sample.show();
        ScreenLook::Check(*Foremost(), sample.name);
        ScreenLook::Shrink();
    }
}

INSTANTIATE_TEST_SUITE_P(Screens, RaceScreens, testing::Values("en", "ru", "zh"),
                         [](const auto& test) { return test.param; });

} // namespace
