// The interface in greys: for what the player doesn't own yet. What is told by its colour keeps a share of it.

#pragma blend Alpha
#pragma cull Off

#include "Surface.inc"

property float _Colourful = 0;

#ifdef VERTEX
void main() {
    PlaceSurface(WorldPosition(), vec3(1.0));
}
#else
void main() {
    vec4 color = Lit(Texel());
    vec3 grey = dot(color.rgb, vec3(0.3, 0.59, 0.11)) * vec3(0.62, 0.65, 0.82);
    fragment = vec4(mix(grey, color.rgb, _Colourful), color.a);
}
#endif
