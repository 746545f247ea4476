// Vertex colour x texture x colour without light: particles, trails, lines, sprites, the interface.

#pragma blend Alpha
#pragma cull Off

#include "Common.inc"

property vec4 _Color = (1, 1, 1, 1);
property sampler2D _MainTex;
property vec4 _MainTex_ST = (1, 1, 0, 0);

VARYING vec4 tint;
#ifdef HAS_MainTex
VARYING vec2 uv;
#endif

#ifdef VERTEX
void main() {
    gl_Position = OnScreen(WorldPosition());
    tint = Premultiplied(vertexColor * _Color);
#ifdef HAS_MainTex
    uv = Placed(vertexUv, _MainTex_ST);
#endif
}
#else
void main() {
    fragment = tint;
#ifdef HAS_MainTex
    fragment *= texture(_MainTex, uv, -0.5);
#endif
}
#endif
