#pragma once

#include "engine/scene/Component.h"

class Camera;
class LapCheck;
class Renderer;

/// A stretch of the lap, and what can be seen from it.
struct OcclusionSegment {
    static void Describe(Description<OcclusionSegment>& d);

    bool Contains(float percent) const { return startPercent <= percent && percent <= endPercent; }

    float startPercent = 0, endPercent = 1;
    float middlePercent = 0;
    std::vector<Ref<Renderer>> visibleRenderers;
};

/// A track's segments, as its tool has worked them out.
class OcclusionSegmentListContainer : public Component {
public:
    static void Describe(Description<OcclusionSegmentListContainer>& d);

    /// Those that segments switch, and those that they leave alone.
    std::vector<Ref<Renderer>> allRenderers, excludedRenderers;
    std::vector<OcclusionSegment> occlusionSegments;
};

/// On the kart that the camera follows: draws only what is seen from its segment and, since the camera trails it, from
/// the one before.
class CustomOcclusionController : public Component {
public:
    void OnStart() override;
    void OnFrame() override;
    void OnDisable() override;

    void GetNewSegment();

    bool isEnabled = true;

private:
    Ref<LapCheck> lapCheck;
    Ref<OcclusionSegmentListContainer> container;
    const OcclusionSegment* currentSegment = nullptr;
};

/// Draws small things less far than the rest, by their layers.
class LayerCullManager : public Component {
public:
    struct CullDef {
        static void Describe(Description<CullDef>& d);

        std::string layerName;
        /// A share of the camera's far distance.
        float cullDistance = 0;
    };

    static void Describe(Description<LayerCullManager>& d);

    void OnStart() override { SetCullDistances(); }

    void SetCullDistances();

    /// Empty: the main camera.
    Ref<Camera> mainCamera;
    std::vector<CullDef> cullLayers;
};
