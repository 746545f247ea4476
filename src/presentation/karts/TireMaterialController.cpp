#include "presentation/karts/TireMaterialController.h"

#include "engine/describe/Description.h"
#include "engine/render/Material.h"
#include "presentation/lighting/LightData.h"

void TireMaterialController::Describe(Description<TireMaterialController>& d) {
    d.Field("slowTireMaterial", &TireMaterialController::slowTireMaterial);
    d.Field("fastTireMaterial", &TireMaterialController::fastTireMaterial);
}

// No tyre wears the fast material yet when the scene's renderers are given their light.
void TireMaterialController::OnStart() {
    if (const Ref<LightDataController>& lighting = LightDataController::Instance()) {
        lighting->Light(slowTireMaterial);
        lighting->Light(fastTireMaterial);
    }
}
