/*
 * Shows the billboard service's pictures on one face. The `received` event reaches each enabled
 * unit, which takes only the pictures that carry its own ad unit name. Disabling hides the face,
 * and the next matching picture brings it back.
 */
#include "services/billboards/BillboardAdUnit.h"

#include "engine/describe/Description.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "services/platform/BillboardService.h"
#include "services/platform/Services.h"

void BillboardAdUnit::Describe(Description<BillboardAdUnit>& d) {
    d.Field("adUnit", &BillboardAdUnit::adUnit);
    d.Field("face", &BillboardAdUnit::face, Mark::Required);
}

void BillboardAdUnit::OnEnable() {
    Services::billboards->received.Add(this, &BillboardAdUnit::OnReceived);
}

void BillboardAdUnit::OnDisable() {
    Services::billboards->received.Remove(this, &BillboardAdUnit::OnReceived);
    face->SetEnabled(false);
}

void BillboardAdUnit::OnReceived(const std::string& filledUnit, const Ref<Texture>& picture) {
    if (filledUnit != adUnit)
        return;
    face->Own()->Set("_MainTex", picture);
    face->SetEnabled(true);
}
