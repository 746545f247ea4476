/*
 * Draws the items of one list into a surface with OpenGL ES. Paint uploads the view and the list's
 * loose vertices, then paints opaque items, smooths edges, copies the depth and paints transparent
 * items, in that order. For each item UseMaterial picks a shader program and sets its values if
 * they differ from what `bound` remembers, while state and placement are set anew. `bound` mirrors
 * what the context holds, so it is emptied when Paint starts and after SmoothEdges.
 */
#include "engine/render/Painter.h"

#include "engine/device/Device.h"
#include "engine/device/GraphicsContext.h"
#include "engine/render/Atmosphere.h"
#include "engine/render/BuiltIn.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Mesh.h"
#include "engine/render/Surface.h"
#include "engine/time/Time.h"

#include <GLES3/gl3.h>
// The extensions need the types of the line above.
#include <GLES2/gl2ext.h>

namespace {

using Item = DrawList::Item;
using Kind = Shader::Property::Kind;

/// The block "View" of "Common.inc".
struct ViewBlock {
    // SetView uploads this struct byte for byte, so the order and sizes of its fields must match
    // the shader's block.
    Matrix viewProjection;
    Vec4 eye;
    Vec4 toSun;
    Color sunLight, skyLight, groundLight, hazeColor;
    Vec2 hazeRamp;
    float gameTime;
    // With hazeRamp and gameTime this makes four floats, so the struct ends on a full 16 bytes.
    float padding = 0;
};

GpuObject MakeSampler(Wrap wrap, bool forSurfaces) {
    const GraphicsContext& graphics = *Device::Graphics();
    GpuObject sampler(GpuObject::Kind::Sampler);
    for (const GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glSamplerParameteri(sampler.Name(), axis, wrap == Wrap::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    // A sampler object overrides the filter and wrap of the texture itself. Software reads one
    // mipmap level instead of blending two, which halves the texels it has to fetch.
    glSamplerParameteri(sampler.Name(), GL_TEXTURE_MIN_FILTER,
                        graphics.IsSoftware() ? GL_LINEAR_MIPMAP_NEAREST : GL_LINEAR_MIPMAP_LINEAR);
    // Without the extension this parameter is an invalid enum, hence the test for it.
    if (forSurfaces && !graphics.IsSoftware() && graphics.HasAnisotropicFilter())
        glSamplerParameterf(sampler.Name(), GL_TEXTURE_MAX_ANISOTROPY_EXT, 8);
    return sampler;
}

void Switch(GLenum feature, bool on) {
    on ? glEnable(feature) : glDisable(feature);
}

void SetBlend(Blend blend) {
    // None still draws, but with colours masked off, so such an item can leave only depth behind.
    const bool colors = blend != Blend::None;
    glColorMask(colors, colors, colors, colors);
    Switch(GL_BLEND, colors && blend != Blend::Opaque);
    // The factor GL_ONE means that source colours come already multiplied by their alpha. Additive
    // and Multiply leave the alpha of the target as it was. Multiply with a source of 0.25, alpha
    // 0.5, over 0.8 gives 0.8 * 0.25 + 0.8 * 0.5 = 0.6.
    if (blend == Blend::Alpha)
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    else if (blend == Blend::Additive)
        glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE);
    else if (blend == Blend::Multiply)
        glBlendFuncSeparate(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE);
}

void SetState(const Item& item) {
    const DrawState& state = item.material->state;
    SetBlend(state.blend);
    Switch(GL_CULL_FACE, state.cull != Cull::Off);
    if (state.cull != Cull::Off) {
        // A mirroring matrix reverses the winding of triangles, and so does a view with
        // invertCulling; both together cancel out. Cull::Back on a mirrored item in a plain view
        // therefore culls GL_FRONT.
        const bool inverted = item.toWorld.IsMirroring() != Render::invertCulling;
        glCullFace((state.cull == Cull::Back) != inverted ? GL_BACK : GL_FRONT);
    }
    // With the test off, OpenGL writes no depth either, whatever the mask below says.
    Switch(GL_DEPTH_TEST, state.depthTest && item.depthTest);
    glDepthMask(state.depthWrite);
    // Uses the offset set in the constructor, which is negative and so draws a decal slightly
    // nearer than the surface it lies on.
    Switch(GL_POLYGON_OFFSET_FILL, item.decal);
}

/// Clearing and copying obey these, too.
void ResetState() {
    SetBlend(Blend::Opaque);
    glDepthMask(true);
}

// Picks the shader variant: the material's own flags, plus those for what this item brings along.
// An index below 0 means that the shader has no such property.
Shader::Flags FlagsOf(const Item& item) {
    const Shader& shader = *item.material->GetShader();
    const Shader::EngineFlags& engine = shader.Engine();
    Shader::Flags flags = item.material->Flags();
    if (item.mainTexture && shader.MainTextureIndex() >= 0)
        flags |= shader.Properties()[shader.MainTextureIndex()].flag;
    if (item.lightMap && shader.LightMapIndex() >= 0)
        flags |= shader.Properties()[shader.LightMapIndex()].flag;
    if (item.mesh && item.mesh->normals)
        flags |= engine.normals;
    // Exactly two influences is the plain skinned variant; more add fourBones, fewer add oneBone.
    if (item.boneRows.count > 0)
        flags |= engine.skinned | (item.influences > 2 ? engine.fourBones : item.influences < 2 ? engine.oneBone : 0);
    if (item.density < 1)
        flags |= engine.sparse;
    return flags;
}

/// The inverse transposed, but for its length, which the shader takes out anyway.
std::array<Vec3, 3> ForNormals(const Matrix& matrix) {
    const Vec3 x = matrix.columns[0].XYZ(), y = matrix.columns[1].XYZ(), z = matrix.columns[2].XYZ();
    // The cross products are the inverse transposed times the determinant, so a mirroring matrix
    // would turn normals inside out without this sign. Stretching x by 2 gives lengths 1, 2, 2,
    // the same proportions as the true 1/2, 1, 1. Nothing is divided, so a flattened matrix is no
    // special case.
    const float side = matrix.IsMirroring() ? -1 : 1;
    return {Cross(y, z) * side, Cross(z, x) * side, Cross(x, y) * side};
}

// Uniforms go to the program in use, so UseMaterial has to run first. A location below 0 means the
// program lacks that uniform, and its value isn't even computed.
void SetPlacement(const ShaderProgram& program, const Item& item, std::span<const Vec4> boneRows) {
    if (program.toWorld >= 0)
        glUniformMatrix4fv(program.toWorld, 1, false, item.toWorld.Data());
    if (program.normalToWorld >= 0)
        glUniformMatrix3fv(program.normalToWorld, 1, false, &ForNormals(item.toWorld)[0].x);
    if (program.lightMapPlace >= 0)
        glUniform4fv(program.lightMapPlace, 1, &item.lightMapPlace.x);
    if (program.sunShare >= 0)
        glUniform1f(program.sunShare, item.sunShare);
    if (program.density >= 0)
        glUniform1f(program.density, item.density);
    // Each bone takes three rows of four numbers, hence the division by 3.
    if (program.bones >= 0 && !boneRows.empty())
        glUniformMatrix3x4fv(program.bones, static_cast<GLsizei>(boneRows.size() / 3), false, &boneRows[0].x);
}

void SetArea(void (*set)(GLint, GLint, GLsizei, GLsizei), Rect area) {
    // Rounds the edges rather than the size, so neighbours meet without a gap. An area from 10.4
    // to 20.8 becomes 10 to 21, and one that starts at 20.8 starts at 21. OpenGL rejects negative
    // sizes, hence the 0.
    const int x = RoundToInt(area.x), y = RoundToInt(area.y);
    set(x, y, std::max(RoundToInt(area.Max().x) - x, 0), std::max(RoundToInt(area.Max().y) - y, 0));
}

Rect WholeOf(const Surface& surface) {
    return Rect::Between({}, surface.Size());
}

} // namespace

// Needs a current context, since the members create GPU objects already. The samplers stand in the
// order Repeat, Clamp because BindTexture indexes them by the value of `Wrap`.
Painter::Painter()
    : surfaceSamplers{MakeSampler(Wrap::Repeat, true), MakeSampler(Wrap::Clamp, true)},
      flatSamplers{MakeSampler(Wrap::Repeat, false), MakeSampler(Wrap::Clamp, false)} {
    glFrontFace(GL_CW);
    glDepthFunc(GL_LEQUAL);
    glPolygonOffset(-1, -4);
    glDisable(GL_DITHER);
    // Rows of pixels are tightly packed; the default of 4 would misread a row whose bytes aren't a
    // multiple of 4.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
}

void Painter::Clear(const Surface& surface, Rect area, std::optional<Color> color) {
    surface.Bind();
    // glClear ignores the viewport and obeys the scissor, which is switched off again below
    // because Paint doesn't set it.
    Switch(GL_SCISSOR_TEST, area != WholeOf(surface));
    SetArea(glScissor, area);
    // The target holds premultiplied colours, so the clear colour is multiplied by its alpha too.
    if (color)
        glClearColor(color->r * color->a, color->g * color->a, color->b * color->a, color->a);
    glClear(GL_DEPTH_BUFFER_BIT | (color ? GL_COLOR_BUFFER_BIT : 0));
    glDisable(GL_SCISSOR_TEST);
}

void Painter::Paint(const DrawList& list, Surface& surface, Rect area) {
    BuiltIn::White(); // Making it later would unbind another texture.
    surface.Bind();
    SetArea(glViewport, area);
    SetView(list.view);
    // Items without a mesh draw their ranges from this buffer, so it has to be filled before the
    // first item.
    stream.Replace(list.Vertices(), list.Indices());
    // Other code may have used the context since the last list, so the first item sets everything.
    bound = {};

    PaintOpaque(list);
    // What is transparent has soft edges of its own, and text must stay sharp.
    if (surface.GetFormat().filtered && !list.Opaque().empty() && area == WholeOf(surface))
        SmoothEdges(surface);
    // The copy is taken between the two passes: it holds the opaque items' depth, for the
    // transparent ones to read. ResetState comes first because the last opaque item may have
    // masked writes off.
    if (list.camera && list.camera->depthTexture && surface.GetFormat().depth) {
        ResetState();
        glActiveTexture(GL_TEXTURE0 + ShaderProgram::cameraDepthUnit);
        glBindTexture(GL_TEXTURE_2D, surface.CopyDepth());
    }
    for (const Item* item : list.Transparent())
        PaintItem(list, *item);
    ResetState();
}

void Painter::SetView(const View& view) const {
    const Air& air = Atmosphere::Current();
    const Sun sun = Light::Current();
    // Distance times the ramp's x plus its y gives 0 at hazeStart and 1 at hazeEnd. From 50 to 250
    // the ramp is 0.005 and -0.25. The lower limit avoids dividing by zero, and a view without
    // perspective gets 0 at any distance.
    const float steepness = 1 / std::max(air.hazeEnd - air.hazeStart, 0.01f);
    const ViewBlock block{.viewProjection = view.viewProjection,
                          .eye = {view.eye.x, view.eye.y, view.eye.z},
                          .toSun = {-sun.direction.x, -sun.direction.y, -sun.direction.z},
                          .sunLight = sun.light,
                          .skyLight = air.skyLight,
                          .groundLight = air.groundLight,
                          .hazeColor = air.hazeColor,
                          .hazeRamp = view.perspective ? Vec2{steepness, -air.hazeStart * steepness} : Vec2{},
                          .gameTime = static_cast<float>(Time::Now())};
    glBindBufferBase(GL_UNIFORM_BUFFER, ShaderProgram::viewBinding, viewBuffer.Name());
    glBufferData(GL_UNIFORM_BUFFER, sizeof block, &block, GL_STREAM_DRAW);
}

void Painter::PaintOpaque(const DrawList& list) {
    // Software sorts triangles into tiles on this thread, and its other threads fill them only after a flush. What they
    // haven't filled yet takes megabytes, so this thread never runs ahead by more than two flushes.
    constexpr int trianglesPerFlush = 20'000;
    constexpr GLuint64 longestWait = 1'000'000'000;
    // `counts` may already hold triangles from earlier lists, so progress is measured from here
    // and not from zero.
    int flushed = counts.triangles;
    GLsync last = nullptr;
    for (const Item* item : list.Opaque()) {
        PaintItem(list, *item);
        if (counts.triangles - flushed < trianglesPerFlush || !Device::Graphics()->IsSoftware())
            continue;
        flushed = counts.triangles;
        // The fence goes in before the flush, so the flush sends it along; otherwise the wait
        // could last until its timeout. The first flush has nothing to wait for, the second waits
        // for the first one's fence, and so on.
        const GLsync before = std::exchange(last, glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0));
        glFlush();
        if (before)
            glClientWaitSync(before, 0, longestWait);
        glDeleteSync(before);
    }
    // Deleting a null sync is allowed, so a list that never flushed needs no test.
    glDeleteSync(last);
}

void Painter::PaintItem(const DrawList& list, const Item& item) {
    // Without a program the item is skipped before any state changes.
    const ShaderProgram* program = UseMaterial(item);
    if (!program)
        return;
    SetState(item);
    SetPlacement(*program, item, list.BoneRowsOf(item));
    (item.mesh ? item.mesh->OnGpu() : stream).Bind();
    for (const DrawList::Range& range : list.RangesOf(item)) {
        // With a buffer bound this pointer is an offset in bytes: a range that starts at index 300
        // starts at byte 1200.
        const auto* start = reinterpret_cast<const void*>(range.first * sizeof(std::uint32_t));
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(range.count), GL_UNSIGNED_INT, start);
        ++counts.calls;
        counts.triangles += static_cast<int>(range.count / 3);
    }
}

ShaderProgram* Painter::UseMaterial(const Item& item) {
    ShaderProgram* program = item.material->GetShader()->Program(FlagsOf(item));
    // Placement and state aren't part of the comparison, so items that differ only in those share
    // one setup. A material's values must not change while a list is painted, since an equal key
    // skips SetValues.
    const Bound wanted{program, item.material, item.mainTexture, item.lightMap, item.mainWrap};
    if (program && wanted != bound) {
        glUseProgram(program->Name());
        SetValues(*program, item);
    }
    bound = wanted;
    return program;
}

void Painter::SetValues(const ShaderProgram& program, const Item& item) const {
    const Shader& shader = *item.material->GetShader();
    int unit = 0;
    for (int i = 0; i < std::ssize(shader.Properties()); ++i) {
        const Material::Value& value = item.material->Values()[i];
        const int place = program.properties[i];
        const Kind kind = shader.Properties()[i].kind;
        if (kind == Kind::Texture && place >= 0)
            BindTextureOf(item, i, unit);
        // A unit is counted even if this variant leaves the texture out, so the numbering depends
        // on the shader's property list alone. Textures at properties 0, 2 and 3 get units 0, 1
        // and 2 in all variants.
        unit += kind == Kind::Texture;
        if (place < 0)
            continue;
        if (kind == Kind::Float)
            glUniform1f(place, value.numbers.x);
        else if (kind == Kind::Vector)
            glUniform4fv(place, 1, &value.numbers.x);
        else if (kind == Kind::Matrix)
            glUniformMatrix4fv(place, 1, false, value.matrix.Data());
    }
}

void Painter::BindTextureOf(const Item& item, int property, int unit) const {
    const Shader& shader = *item.material->GetShader();
    const Texture* texture = item.material->Values()[property].texture.Get();
    Wrap wrap = item.material->wrap;
    if (property == shader.LightMapIndex()) {
        // The item's light map wins over the material's, and either one is clamped.
        texture = item.lightMap ? item.lightMap : texture;
        wrap = Wrap::Clamp;
    } else if (property == shader.MainTextureIndex() && item.mainTexture) {
        texture = item.mainTexture;
        wrap = item.mainWrap;
    }
    glActiveTexture(GL_TEXTURE0 + unit);
    // White stands in for a missing texture; otherwise the unit would still show what an earlier
    // item bound.
    BindTexture(unit, (texture ? texture : BuiltIn::White().Get())->GpuName(), wrap, item.mesh != nullptr);
}

void Painter::BindTexture(int unit, unsigned name, Wrap wrap, bool onSurface) const {
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, name);
    glBindSampler(unit, (onSurface ? surfaceSamplers : flatSamplers)[static_cast<std::size_t>(wrap)].Name());
}

void Painter::SmoothEdges(Surface& surface) {
    const Item item{.material = BuiltIn::Smoothing().Get()};
    if (!item.material || !UseMaterial(item))
        return;
    SetState(item);
    // Has to follow UseMaterial, which may bind a texture of the material to unit 0 itself.
    BindTexture(0, surface.TurnOver(), Wrap::Clamp, false);
    stream.Bind(); // Some layout must be bound, though the shader reads none.
    glDrawArrays(GL_TRIANGLES, 0, 3);
    // Unit 0 now holds a texture that UseMaterial doesn't know of, so the next item must set
    // everything again.
    bound = {};
}
