#include "engine/render/DrawnTest.h"

#include "engine/device/Device.h"
#include "engine/device/GraphicsContext.h"

#include <cstdlib>
#ifdef VANTOR_SANITIZE
#include <sanitizer/lsan_interface.h>
#endif

namespace {

/// While it exists, Mesa passes for a graphics card that has this version of OpenGL ES at most.
struct Disguise {
    explicit Disguise(const char* version) {
        setenv("force_gl_renderer", "Card", true);
        setenv("MESA_GLES_VERSION_OVERRIDE", version, true);
    }
    ~Disguise() {
        unsetenv("force_gl_renderer");
        unsetenv("MESA_GLES_VERSION_OVERRIDE");
    }

#ifdef VANTOR_SANITIZE
    /// Mesa never frees the name that it has replaced.
    __lsan::ScopedDisabler leaksOfTheDriver;
#endif
};

struct GraphicsCards : testing::WithParamInterface<const char*>, Disguise, DrawnTest {
    GraphicsCards() : Disguise(GetParam()) {}
};

TEST_P(GraphicsCards, SmoothEdgesBySamplesAndCopyTheirDepth) {
    if (Device::Graphics()->IsSoftware())
        GTEST_SKIP() << "this driver can't be disguised";
    camera->depthTexture = true;
    PlaceSquare({1.0f / side * 2, 0, 2});
    EXPECT_THAT(NextAt(), LooksLike(Color::red));
    EXPECT_THAT(At(0.25f), LooksLike(Color{0.5f, 0, 0}));
}

// With 2.0 it falls back on desktop OpenGL.
INSTANTIATE_TEST_SUITE_P(, GraphicsCards, testing::Values("3.0", "2.0"));

} // namespace
