// A ghost's glass: the paint shows as light and dark of one tint, and the outline glows.

#pragma blend Alpha
#pragma queue 3101

#include "Common.inc"

property sampler2D _MainTex;
property vec4 _MainTex_ST = (1, 1, 0, 0);
property vec4 _Color = (0.5, 1, 1, 0.5);

VARYING vec2 uv;
VARYING vec3 paint;
VARYING float rim;

#ifdef VERTEX
invariant gl_Position;

void main() {
    vec3 position = WorldPosition();
    gl_Position = OnScreen(position);
    uv = Placed(vertexUv, _MainTex_ST);
    paint = vertexColor.rgb;
#ifdef NORMALS
    rim = 1.0 - abs(dot(WorldNormal(), normalize(position)));
#else
    rim = 0.0;
#endif
}
#else
void main() {
    float light = dot(texture(_MainTex, uv).rgb * paint, vec3(0.3, 0.5, 0.2));
    float glow = rim * rim;
    vec3 color = mix(_Color.rgb * (0.45 + 0.55 * light), vec3(1.0), 0.7 * glow);
    fragment = Premultiplied(vec4(color, min(_Color.a * (1.2 + 1.3 * glow), 1.0)));
}
#endif
