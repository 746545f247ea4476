// Softens the stairs of edges in a finished picture by blurring along them. Software drawing uses it
// in place of multisampling, which costs several times as much there.

#pragma cull Off
#pragma depthWrite false
#pragma depthTest false

#include "Common.inc"

property sampler2D _MainTex;

VARYING vec2 uv;

#ifdef VERTEX
void main() {
    uv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
    gl_Position = vec4(uv * 2.0 - 1.0, 0.0, 1.0);
}
#else
vec4 At(vec2 place) {
    return textureLod(_MainTex, place, 0.0);
}

float Brightness(vec2 place) {
    return dot(At(place).rgb, vec3(0.35, 0.5, 0.15));
}

void main() {
    vec2 pixel = vec2(dFdx(uv.x), dFdy(uv.y));
    vec2 corner = 0.5 * pixel;
    float rising = Brightness(uv + corner) - Brightness(uv - corner);
    float falling = Brightness(uv + vec2(corner.x, -corner.y)) - Brightness(uv + vec2(-corner.x, corner.y));

    // Along the edge; the flatter its stairs, the further. Where there is no edge it shrinks to nothing.
    vec2 along = vec2(falling - rising, falling + rising);
    float contrast = max(abs(along.x), abs(along.y));
    float reach = mix(0.9, 0.45, min(abs(along.x), abs(along.y)) / (contrast + 0.001));
    along *= pixel * (reach * smoothstep(0.02, 0.09, contrast) / (contrast + 0.001));
    fragment = 0.5 * (At(uv + along) + At(uv - along));
}
#endif
