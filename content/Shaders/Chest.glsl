// The chests' enamel and metal, under a light of their own, with a bright band that passes over them now and then.

#include "Common.inc"

property vec4 _Offset = (0, 0, 0, 0); // x: how far the band has come, from 0 to 1; z: how bright it is

centroid VARYING vec3 tint;
centroid VARYING vec3 normal;
VARYING vec3 toEye;

#ifdef VERTEX
void main() {
    vec3 position = WorldPosition();
    gl_Position = OnScreen(position);
    tint = vertexColor.rgb;
    normal = WorldNormal();
    toEye = -position;
}
#else
const vec3 toLamp = vec3(-0.42, 0.68, -0.6);
const vec3 shadeLight = vec3(0.58, 0.54, 0.72);
const vec3 lampLight = vec3(1.12, 1.08, 1.0);
const vec3 rimLight = vec3(0.55, 0.62, 1.0);

void main() {
    vec3 n = normalize(normal);
    vec3 view = normalize(toEye);
    vec3 color = tint * mix(shadeLight, lampLight, smoothstep(-0.35, 0.85, dot(n, toLamp)));

    float grazing = 1.0 - clamp(dot(n, view), 0.0, 1.0);
    color += 0.3 * grazing * grazing * grazing * rimLight;
    color += 0.4 * smoothstep(0.93, 0.995, dot(n, normalize(toLamp + view)));

    float fromBand = abs(view.x + 0.45 * (view.y - 0.2) + mix(-0.24, 0.24, _Offset.x));
    color += 1.4 * _Offset.z * (1.0 - smoothstep(0.018, 0.03, fromBand));
    fragment = vec4(color, 1.0);
}
#endif
