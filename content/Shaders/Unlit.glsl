// Colour x texture x vertex colour x light map, in haze: for what is baked or shines by itself.

#include "Surface.inc"

#ifdef VERTEX
void main() {
    PlaceSurface(WorldPosition(), vec3(1.0));
}
#else
void main() {
    Finish(Lit(Texel()));
}
#endif
