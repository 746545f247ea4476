#include "presentation/karts/TireMaterialController.h"

#include "engine/describe/Description.h"
#include "engine/render/Material.h"

void TireMaterialController::Describe(Description<TireMaterialController>& d) {
    d.Field("slowTireMaterial", &TireMaterialController::slowTireMaterial);
    d.Field("fastTireMaterial", &TireMaterialController::fastTireMaterial);
}
