#pragma once

#include "engine/render/DrawList.h"
#include "engine/scene/Component.h"

/// The base of all components that cameras draw. The components on its object hear `OnVisible` and `OnInvisible`.
class Renderer : public Component {
public:
    /// Changing one of them changes it for all who use it.
    std::vector<Ref<Material>> shared;
    /// An index into the `Atmosphere`'s light maps, or -1.
    int lightMap = -1;
    /// Scale x, scale y, offset x, offset y.
    Vec4 lightMapPlace{1, 1, 0, 0};
    /// How much of the sun reaches it, from 0 to 1.
    float sunShare = 1;
    /// The share of its pixels that are drawn. Below 1 a fine grid of holes lets one see through it.
    float density = 1;
    SortingLayer sortingLayer = 0;
    int order = 0;

    static void Describe(Description<Renderer>& d);
    /// Makes the calls `OnVisible` and `OnInvisible` that are due.
    static void TellVisibility();

    /// A private copy, made on first use, that takes the shared material's place and keeps its name.
    Ref<Material> Own(int index = 0);
    /// In the world.
    virtual Box Bounds() const = 0;
    /// Whether it stands where a camera looked in the last frame.
    bool IsVisible() const;
    /// Adds what it draws, if the list's camera sees it.
    void Offer(DrawList& list);
    /// Adds something like what it draws, whether it is seen or not, if it belongs in the list. `place` shrinks it to
    /// nothing.
    void Rehearse(DrawList& list, const Matrix& place);

    void OnEnable() override;
    void OnDisable() override;

protected:
    /// Spares the cameras the look at its bounds.
    virtual bool IsEmpty() const { return false; }
    virtual bool IsInOverlay() const { return false; }
    virtual const Ref<Material>& DefaultMaterial() const;
    virtual void Collect(DrawList& list) = 0;
    virtual void CollectAt(DrawList& list, const Matrix& place);
    /// Stands in for the first material's "_MainTex".
    virtual Ref<Texture> OwnTexture() const { return {}; }

    /// With this renderer's first material, texture and sorting.
    Triangles TrianglesOf(std::span<const ColorVertex> vertices, std::span<const std::uint32_t> indices) const;

private:
    friend class LevelsOfDetail;

    std::vector<Ref<Material>> owned;
    bool hiddenByDetail = false;
    bool toldVisible = false;
};
