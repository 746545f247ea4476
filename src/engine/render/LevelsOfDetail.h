#pragma once

#include "engine/render/Renderer.h"

/// Lets each camera draw only one of several sets of renderers: the first whose `height` the thing reaches on the
/// screen, or none. In content: {"levels": [{"height": 0.08, "renderers": ["Near"]}, {"renderers": ["Far"]}]}.
class LevelsOfDetail : public Component {
public:
    struct Level {
        /// A share of the picture's height, for the longest side of the first level's bounds.
        float height = 0;
        std::vector<Ref<Renderer>> renderers;

        static void Describe(Description<Level>& d);
    };

    std::vector<Level> levels;

    static void Describe(Description<LevelsOfDetail>& d);
    static void ChooseAll(const View& view);

    void OnEnable() override;
    void OnDisable() override;

private:
    void Choose(const View& view);
    std::optional<Box> FullBounds() const;
    static void Hide(const Level& level, bool hidden);
};
