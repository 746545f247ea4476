// Cut-out onlookers who face the camera and hop with excitement. Their meshes are upright slivers: the second uv
// tells how many metres to the right a corner belongs, and how excited its figure is, from 0 to 1.

#include "Surface.inc"

#ifdef VERTEX
void main() {
    vec3 position = WorldPosition();
    vec3 right = normalize(vec3(position.z, 0.0, -position.x));
    float zeal = vertexLightUv.y;
    float hop = 0.45 * zeal * abs(sin(gameTime * (3.5 + 2.5 * zeal) + 40.0 * zeal));
    PlaceSurface(position + right * vertexLightUv.x + vec3(0.0, hop, 0.0), vec3(1.0));
}
#else
void main() {
    Finish(Lit(Texel()));
}
#endif
