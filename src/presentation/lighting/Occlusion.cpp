#include "presentation/lighting/Occlusion.h"

#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/scene/ProjectSettings.h"
#include "race/core/LapCheck.h"
#include "race/core/SceneReferences.h"

#include <algorithm>

namespace {

void SwitchRenderers(const std::vector<Ref<Renderer>>& renderers, bool on) {
    for (const Ref<Renderer>& renderer : renderers)
        if (renderer)
            renderer->SetEnabled(on);
}

} // namespace

void OcclusionSegment::Describe(Description<OcclusionSegment>& d) {
    d.Field("startPercent", &OcclusionSegment::startPercent);
    d.Field("endPercent", &OcclusionSegment::endPercent);
    d.Field("middlePercent", &OcclusionSegment::middlePercent);
    d.Field("visibleRenderers", &OcclusionSegment::visibleRenderers);
}

void OcclusionSegmentListContainer::Describe(Description<OcclusionSegmentListContainer>& d) {
    d.Field("allRenderers", &OcclusionSegmentListContainer::allRenderers);
    d.Field("excludedRenderers", &OcclusionSegmentListContainer::excludedRenderers);
    d.Field("occlusionSegments", &OcclusionSegmentListContainer::occlusionSegments);
}

void CustomOcclusionController::OnStart() {
    lapCheck = Get<LapCheck>();
    container = SceneReferences::Instance()->occlusionSegments;
    if (!container || container->occlusionSegments.empty()) {
        Log::Error("occlusion segments not set in scenereferences!");
        SetEnabled(false);
        Destroy();
        return;
    }
    GetNewSegment();
}

void CustomOcclusionController::OnFrame() {
    if (isEnabled && container && !currentSegment->Contains(lapCheck->result.GetPercent()))
        GetNewSegment();
}

// The kart is put away for the podium, whose camera must not inherit the view from a tunnel.
void CustomOcclusionController::OnDisable() {
    if (container)
        SwitchRenderers(container->allRenderers, true);
}

void CustomOcclusionController::GetNewSegment() {
    const std::vector<OcclusionSegment>& segments = container->occlusionSegments;
    const float percent = lapCheck->result.GetPercent();
    const auto found = std::ranges::find_if(segments, [&](const auto& segment) { return segment.Contains(percent); });
    if (found == segments.end()) {
        currentSegment = &segments.front();
        return;
    }
    const OcclusionSegment* previousSegment = std::exchange(currentSegment, &*found);
    SwitchRenderers(container->allRenderers, false);
    SwitchRenderers(currentSegment->visibleRenderers, true);
    if (previousSegment)
        SwitchRenderers(previousSegment->visibleRenderers, true);
}

void LayerCullManager::CullDef::Describe(Description<CullDef>& d) {
    d.Field("layerName", &CullDef::layerName);
    d.Field("cullDistance", &CullDef::cullDistance);
}

void LayerCullManager::Describe(Description<LayerCullManager>& d) {
    d.Field("mainCamera", &LayerCullManager::mainCamera);
    d.Field("cullLayers", &LayerCullManager::cullLayers);
}

void LayerCullManager::SetCullDistances() {
    Camera& camera = mainCamera ? *mainCamera : *Camera::Main();
    const std::vector<std::string>& layers = ProjectSettings::Current().layers;
    camera.layerDistance = {};
    for (const CullDef& cull : cullLayers)
        if (const auto found = std::ranges::find(layers, cull.layerName); found != layers.end())
            camera.layerDistance[found - layers.begin()] = cull.cullDistance * camera.far;
}
