// A baked driver. Its atlas holds the colour, and in place of alpha the gloss.

#define OWN_SURFACE
#include "Standard.glsl"

#ifndef VERTEX
vec4 OwnSurface() {
    return Texel();
}
#endif
