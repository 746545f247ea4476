#include "ui/tutorial/MenuTutorial.h"

#include "engine/describe/Description.h"
#include "engine/render/Sprite.h"

#include <algorithm>
#include <ranges>

void TutorialStep::Describe(Description<TutorialStep>& d) {
    d.Field("MenuStatePath", &TutorialStep::MenuStatePath);
    d.Field("StepID", &TutorialStep::StepID);
    d.Field("LocalizationTag", &TutorialStep::LocalizationTag);
    d.Field("GuideType", &TutorialStep::GuideType);
    d.Field("GuideSide", &TutorialStep::GuideSide);
    d.Field("DisableOverlay", &TutorialStep::DisableOverlay);
    d.Field("LooseCompletion", &TutorialStep::LooseCompletion);
    d.Field("CantBeContinuedFrom", &TutorialStep::CantBeContinuedFrom);
    d.Field("SpecialGuide", &TutorialStep::SpecialGuide);
    d.Field("skipCheckingNextStep", &TutorialStep::skipCheckingNextStep);
    d.Field("ForceButton", &TutorialStep::ForceButton);
    d.Field("OverrideVignettePosition", &TutorialStep::OverrideVignettePosition);
    d.Field("OverrideVignetteScale", &TutorialStep::OverrideVignetteScale);
    d.Field("DisableFinger", &TutorialStep::DisableFinger);
    d.Field("SkipSetup", &TutorialStep::SkipSetup);
    d.Field("lockIndicator", &TutorialStep::lockIndicator);
}

std::string TutorialStep::OwnMenuState() const {
    const std::size_t slash = MenuStatePath.rfind('/');
    return slash == std::string::npos ? MenuStatePath : MenuStatePath.substr(slash + 1);
}

std::string TutorialStep::MenuStateAfter(const std::string& menuState) const {
    std::vector<std::string> path;
    for (const auto& each : std::views::split(MenuStatePath, '/'))
        path.emplace_back(each.begin(), each.end());
    if (path.empty())
        return {};
    const auto last = std::prev(path.end());
    const auto here = std::find(path.begin(), last, menuState);
    return here == last ? path.front() : *std::next(here);
}

void MenuTutorial::Describe(Description<MenuTutorial>& d) {
    d.Field("ID", &MenuTutorial::ID);
    d.Field("Steps", &MenuTutorial::Steps);
    d.Field("nextID", &MenuTutorial::nextID);
}
