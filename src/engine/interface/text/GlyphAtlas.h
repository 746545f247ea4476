#pragma once

#include "engine/base/Ref.h"
#include "engine/math/Shapes.h"

#include <unordered_map>

class Texture;
class Typeface;
struct GlyphPicture;

/// The glyphs that have been drawn so far, packed into textures for all texts.
class GlyphAtlas {
public:
    struct Request {
        const Typeface* face = nullptr;
        std::uint32_t glyph = 0;
        // In pixels.
        int size = 0;
        int outline = 0;

        bool operator==(const Request&) const = default;
    };

    struct Cell {
        /// Empty for a glyph that shows nothing.
        Ref<Texture> page;
        /// In pixels from the pen.
        Rect area;
        Rect uv;
        /// The outlined form lies this far to the right in the page, in a cell of the same size.
        float outlineShift = 0;
    };

    static constexpr int largestSize = 224;
    static constexpr int widestOutline = 48;

    static GlyphAtlas& Shared();

    /// It holds until the next call.
    const Cell& Find(const Request& request);
    /// Texts keep the pages that they use until they are built again.
    void Clear();

private:
    struct Hash {
        std::size_t operator()(const Request& request) const;
    };

    struct Spot {
        int x = 0;
        int y = 0;
    };

    Cell Draw(const Request& request);
    Spot Reserve(int width, int height);
    void Write(const GlyphPicture& picture, Spot pen);

    std::unordered_map<Request, Cell, Hash> cells;
    Ref<Texture> page;
    int pageCount = 0;
    // Pages are filled in rows, from the lower left.
    Spot next;
    int rowHeight = 0;
};
