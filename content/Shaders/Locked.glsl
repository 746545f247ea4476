// The interface in greys: for what the player doesn't own yet.

#pragma blend Alpha
#pragma cull Off

#include "Surface.inc"

#ifdef VERTEX
void main() {
    PlaceSurface(WorldPosition(), vec3(1.0));
}
#else
void main() {
    vec4 color = Lit(Texel());
    fragment = vec4(dot(color.rgb, vec3(0.3, 0.59, 0.11)) * vec3(0.62, 0.65, 0.82), color.a);
}
#endif
