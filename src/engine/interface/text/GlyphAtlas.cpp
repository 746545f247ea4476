/*
 * Draws each glyph once per face, size and outline, and hands out its place in a shared page. Find
 * looks in the cells first; on a miss Draw makes the pictures, Reserve takes room in the current
 * page and Write copies them there. A full page is left to whoever still refers to it.
 */
#include "engine/interface/text/GlyphAtlas.h"

#include "engine/interface/text/Typeface.h"
#include "engine/render/Texture.h"

#include <algorithm>

namespace {

constexpr int pageSize = 1024;
/// Beyond this the atlas begins anew, which drops the sizes that nobody shows any more.
constexpr int mostPages = 12;
/// Clear pixels round a glyph, for its soft edge when it is filtered.
constexpr int margin = 2;

Rect RectOf(int x, int y, int width, int height, float scale = 1) {
    const auto scaled = [scale](int pixels) { return static_cast<float>(pixels) * scale; };
    return {scaled(x), scaled(y), scaled(width), scaled(height)};
}

} // namespace

GlyphAtlas& GlyphAtlas::Shared() {
    static GlyphAtlas atlas;
    return atlas;
}

const GlyphAtlas::Cell& GlyphAtlas::Find(const Request& request) {
    if (const auto known = cells.find(request); known != cells.end())
        return known->second;
    // This comes before Draw, since clearing afterwards would throw away the cell that is about to
    // be returned.
    if (pageCount > mostPages)
        Clear();
    return cells.emplace(request, Draw(request)).first->second;
}

void GlyphAtlas::Clear() {
    *this = {};
}

std::size_t GlyphAtlas::Hash::operator()(const Request& request) const {
    // As outlines go up to 48, each pair of size and outline gets its own number: 24 and 3 make 24
    // * 49 + 3 = 1179.
    const std::size_t look = request.size * (widestOutline + 1) + request.outline;
    return std::hash<const void*>()(request.face) ^ (look << 20 | request.glyph);
}

GlyphAtlas::Cell GlyphAtlas::Draw(const Request& request) {
    const GlyphPicture plain = request.face->Draw(request.glyph, request.size, 0);
    const bool outlined = request.outline > 0;
    const GlyphPicture outer =
        outlined ? request.face->Draw(request.glyph, request.size, static_cast<float>(request.outline)) : plain;
    const int width = outer.width + 2 * margin;
    const int height = outer.height + 2 * margin;
    const int reservedWidth = outlined ? 2 * width : width;
    // The cell without a page is kept in the map too, so an empty glyph isn't drawn again at the
    // next request.
    if (plain.coverage.empty() || outer.width < plain.width || std::max(reservedWidth, height) > pageSize)
        return {};

    const Spot spot = Reserve(reservedWidth, height);
    // Both forms share this pen. With spot.x 100 and outer.left -3 it is 105, so the outer picture
    // starts at 102, just inside the margin.
    const Spot pen{spot.x + margin - outer.left, spot.y + margin - outer.bottom};
    Write(plain, pen);
    if (outlined)
        Write(outer, {pen.x + width, pen.y});
    return {.page = page,
            .area = RectOf(outer.left - margin, outer.bottom - margin, width, height),
            .uv = RectOf(spot.x, spot.y, width, height, 1.0f / pageSize),
            .outlineShift = outlined ? static_cast<float>(width) / pageSize : 0};
}

GlyphAtlas::Spot GlyphAtlas::Reserve(int width, int height) {
    // In a row 40 high, 30 more pixels at {1000, 80} would pass 1024, so the next row starts at
    // {0, 120}.
    if (next.x + width > pageSize)
        next = {0, next.y + std::exchange(rowHeight, 0)};
    if (!page || next.y + height > pageSize) {
        page = Texture::Create(pageSize, pageSize, Texture::Format::Alpha);
        ++pageCount;
        next = {};
        rowHeight = 0;
    }
    rowHeight = std::max(rowHeight, height);
    return std::exchange(next, {next.x + width, next.y});
}

void GlyphAtlas::Write(const GlyphPicture& picture, Spot pen) {
    page->Write(pen.x + picture.left, pen.y + picture.bottom, picture.width, picture.height, picture.coverage);
}
