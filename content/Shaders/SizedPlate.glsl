// A rounded plate with a rim for a DynamicImage, whose vertices carry its size as shares of the screen,
// and how far it is faded.

#pragma blend Alpha
#pragma cull Off

#include "Common.inc"

property vec4 _Color = (1, 1, 1, 1);
property vec4 _BottomColor = (1, 1, 1, 1);
property vec4 _RimColor = (0.055, 0.063, 0.2, 1);
// In 720ths of the screen's height.
property float _Radius = 14;
property float _Rim = 3;

VARYING vec2 uv;
VARYING vec2 halfSize;
VARYING float opacity;

#ifdef VERTEX
void main() {
    gl_Position = OnScreen(WorldPosition());
    // By the lengths of whole rows, which stay the same when the camera turns.
    mat3 rows = transpose(mat3(viewProjection));
    float aspect = length(rows[1]) / length(rows[0]);
    opacity = 1.0 - vertexColor.b;
    halfSize = vertexColor.rg * vec2(aspect, 1.0) * 360.0;
    uv = vertexUv;
}
#else
void main() {
    vec2 beyondStraight = abs(uv * 2.0 - 1.0) * halfSize - halfSize + _Radius;
    float depth = _Radius - length(max(beyondStraight, 0.0));
    float pixel = max(fwidth(depth), 0.001);
    vec4 face = mix(_BottomColor, _Color, uv.y);
    vec4 color = mix(_RimColor, face, clamp((depth - _Rim) / pixel, 0.0, 1.0));
    fragment = Premultiplied(color) * opacity * clamp(depth / pixel, 0.0, 1.0);
}
#endif
