#pragma once

#include "core/widgets/RowPool.h"
#include "engine/scene/Component.h"

#include <span>

class Image;
class PartDef;
class Text;
struct SharedChestType;

/// A part that a chest holds, and how many copies of it at least and at most.
struct PartRange {
    Ref<PartDef> part;
    int min = 0, max = 0;
};

/// The small card of one such part.
class PartDisplayItem : public Component {
public:
    static void Describe(Description<PartDisplayItem>& d);

    void Initialize(const PartRange& range) const;

private:
    std::vector<Ref<Image>> cardImages;
    Ref<Image> partIcon;
    Ref<Text> partCount;
};

/// Lists the parts that a chest names among its drops, for whoever offers that chest.
class PartDisplayController : public Component {
public:
    static void Describe(Description<PartDisplayController>& d);
    static bool ShouldVisualizeChest(const SharedChestType& chest);

    void Initialize(const SharedChestType& chest);
    void Initialize(std::span<const PartRange> parts);
    void Clear() { items.Clear(); }

private:
    RowPool items;
};
