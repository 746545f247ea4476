#pragma once

#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Render.h"
#include "support/EngineTest.h"
#include "support/Near.h"

/// A square of side 2 round the origin of the xy plane, seen by someone who looks forward.
inline Ref<Mesh> MakeSquare() {
    Ref<Mesh> mesh = MakeLinked<Mesh>();
    mesh->positions = {{-1, -1, 0}, {-1, 1, 0}, {1, 1, 0}, {1, -1, 0}};
    mesh->uvs[0] = mesh->uvs[1] = std::vector<Vec2>{{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    mesh->triangles = {{0, 1, 2, 0, 2, 3}};
    mesh->RecalculateBounds();
    return mesh;
}

inline Ref<MeshRenderer> PlaceSquare(Vec3 position, Color color = Color::red) {
    const Ref<MeshRenderer> renderer = TestEngine::Make<MeshRenderer>("Square");
    renderer->mesh = MakeSquare();
    renderer->shared = {Material::Create(Shader::Find("Unlit"))};
    renderer->shared[0]->Set("_Color", color);
    renderer->transform->SetPosition(position);
    return renderer;
}

MATCHER_P(LooksLike, wanted, "looks like #" + Color(wanted).Hex()) {
    const Color difference = Color(arg) - wanted;
    *result_listener << "it is #" << Color(arg).Hex();
    return std::max({std::abs(difference.r), std::abs(difference.g), std::abs(difference.b)}) < 0.03f;
}

inline auto IsAt(Vec3 place) {
    return IsNear(place, 0.01f);
}

/// A small picture with a camera at the origin that looks forward on black, 45 degrees to each side.
class DrawnTest : public EngineTest {
protected:
    static constexpr int side = 64;

    DrawnTest() : EngineTest(Drawn(side, side)) {
        camera->fieldOfView = 90;
        camera->clear = Camera::Clear::Color;
    }

    /// The last frame's colour at a viewport point.
    static Color32 At(float x = 0.5f, float y = 0.5f) {
        return Render::LastPicture().At(static_cast<int>(x * side), static_cast<int>(y * side));
    }
    static Color32 NextAt(float x = 0.5f, float y = 0.5f) {
        Frames();
        return At(x, y);
    }

    void WritePicture(const std::string& path, const Picture& picture) {
        WriteContent(path, "");
        ASSERT_TRUE(picture.SavePng(ScratchFolder() + "/content/" + path));
    }

    Ref<Camera> camera = Make<Camera>("Camera");
};
