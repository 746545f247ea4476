// Still water: two layers of one picture slide over each other, and glitter where their crests meet.
// A `WaterController` moves them.

#include "Surface.inc"

property vec4 _MainOffset = (0, 0, 0, 0);
property vec4 _PatternOffset = (0, 0, 0, 0);
property float _PatternIntensity = 0.4;

#ifdef VERTEX
void main() {
    PlaceSurface(WorldPosition(), vec3(1.0));
    uvs = vec4(vertexUv + _MainOffset.xy, vertexUv.yx * 1.7 + _PatternOffset.xy);
}
#else
void main() {
    vec4 water = Texel();
    water.rgb += texture(_MainTex, uvs.zw).r * _PatternIntensity * (0.3 + water.r);
    Finish(Lit(water));
}
#endif
