// Sparks, flares and flashes: a white-hot heart in a coloured rim. The texture's alpha is the shape and its grey the
// heat. They cover what lies behind, since light that is only added loses its colour on a sunny road.

#pragma blend Alpha
#pragma cull Off

#include "Common.inc"

property sampler2D _MainTex;
property vec4 _MainTex_ST = (1, 1, 0, 0);

VARYING vec4 tint;
VARYING vec2 uv;

#ifdef VERTEX
void main() {
    gl_Position = OnScreen(WorldPosition());
    tint = Premultiplied(vertexColor);
    uv = Placed(vertexUv, _MainTex_ST);
}
#else
void main() {
    vec4 texel = texture(_MainTex, uv, -0.5);
    fragment = tint * (texel.a - texel.r) + tint.a * texel.r;
}
#endif
