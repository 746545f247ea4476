#include "race/tutorials/TutorialHelper.h"

#include "engine/assets/Assets.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/time/Time.h"
#include "ui/popups/PopupManager.h"

void RaceTutorialConfig::Describe(Description<RaceTutorialConfig>& d) {
    d.Field("headerLocalizationTag", &RaceTutorialConfig::headerLocalizationTag);
    d.Field("descriptionLocalizationTag", &RaceTutorialConfig::descriptionLocalizationTag);
}

void TutorialHelper::ShowTutorial(const std::string& tutorialID) {
    const Ref<RaceTutorialConfig> config = Assets::Load<RaceTutorialConfig>("Tutorials/" + tutorialID);
    if (!config)
        return;
    Time::scale = 0;
    PopupManager::Instance()->TextPopup(Texts::Of(config->descriptionLocalizationTag),
                                        Texts::Of(config->headerLocalizationTag), [](bool) { Time::scale = 1; });
}
