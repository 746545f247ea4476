#include "engine/documents/Texts.h"
#include "screens/ScreenLook.h"
#include "support/PlayerTest.h"
#include "ui/tutorial/MenuTutorialController.h"
#include "ui/tutorial/MenuTutorialLayer.h"
#include "ui/tutorial/TutorialUITarget.h"

namespace {

class TutorialScreens : public PlayerTest {
protected:
    TutorialScreens() : PlayerTest(ScreenLook::Options()) {}
};

TEST_F(TutorialScreens, AllThatTheGuideSaysFitsItsBubble) {
    LogIn();
    OpenScene("mainmenu");
    Frames(30);
    MenuTutorialLayer& layer = *Scenes::FindFirst<MenuTutorialLayer>();
    for (const MenuTutorial& tutorial : MenuTutorialController::Instance()->Tutorials) {
        for (const TutorialStep& step : tutorial.Steps) {
            if (step.LocalizationTag.empty())
                continue;
            ScreenLook::Shrink();
            Frames();
            const Ref<TutorialUITarget> target = TutorialUITarget::Find(step.StepID);
            layer.Show(step, target ? target->rect : nullptr, true);
            layer.ToggleCloseButton(!target);
            Frames(40);
            for (const char* language : {"en", "ru", "zh"}) {
                Texts::SetLanguage(language);
                ScreenLook::Check(*layer.object, step.LocalizationTag);
            }
        }
    }
}

} // namespace
