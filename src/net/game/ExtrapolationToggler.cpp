#include "net/game/ExtrapolationToggler.h"

#include "engine/render/Debug.h"
#include "net/game/ExtrapolateController.h"
#include "net/game/MultiplayerCar.h"
#include "race/core/GameManager.h"

namespace {

constexpr int mostPanelSamples = 5;
constexpr int highestPanelMultiplier = 6;
constexpr int panelDistanceStep = 5;

bool PanelButton(int row, std::string_view text, Color color = Color::white) {
    constexpr float left = 20, bottom = 380, width = 180, height = 32;
    return Debug::Button({left, bottom + static_cast<float>(row) * height, width, height}, text, color);
}

void PanelSwitch(int row, std::string_view text, bool& isOn) {
    if (PanelButton(row, text, isOn ? Color::green : Color::red))
        isOn = !isOn;
}

} // namespace

void ExtrapolationToggler::OnDrawDebug() {
    if (!GameManager::IsOnline() || !GameManager::Instance())
        return;
    ExtrapolateController& predictor = *ExtrapolateController::Instance();
    PanelSwitch(5, "extrapolate", MultiplayerCar::GlobalUseExtrapolate);
    PanelSwitch(4, "visualize", MultiplayerCar::VisualizeExtrapolation);
    if (PanelButton(3, fmt::format("samples: {}", predictor.SampleCount)))
        predictor.SampleCount = predictor.SampleCount % mostPanelSamples + 1;
    const auto multiplier = static_cast<int>(predictor.FixedStepMultiplier);
    if (PanelButton(2, fmt::format("multiplier: {}", multiplier)))
        predictor.FixedStepMultiplier = static_cast<float>(multiplier % highestPanelMultiplier + 1);
    if (PanelButton(1, fmt::format("max dist {}m  +", predictor.MaxDistance)))
        IncrementDistance(1);
    if (PanelButton(0, "-"))
        IncrementDistance(-1);
}

void ExtrapolationToggler::IncrementDistance(int amount) {
    int& distance = ExtrapolateController::Instance()->MaxDistance;
    distance = std::max(0, distance + amount * panelDistanceStep);
}
