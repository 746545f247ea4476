// The sky behind everything, on a dome that the engine puts round the camera. _MainTex is an optional
// panorama over the gradient: u runs round the horizon, v from the horizon to the zenith.

#pragma cull Off
#pragma depthWrite false
#pragma queue 2500

#include "Common.inc"

property vec4 _Zenith = (0.16, 0.50, 0.95, 1);
property vec4 _Horizon = (0.81, 0.91, 0.99, 1);
property vec4 _Ground = (0.74, 0.85, 0.95, 1);
property sampler2D _MainTex;
property vec4 _MainTex_ST = (1, 1, 0, 0);
property vec4 _Scroll = (0, 0, 0, 0);

VARYING vec3 color;
#ifdef HAS_MainTex
VARYING vec2 uv;
#endif

#ifdef VERTEX
void main() {
    // At the far end of the depth range, whatever the camera's far plane.
    gl_Position = OnScreen(vertexPosition).xyww * vec4(1.0, 1.0, 0.999999, 1.0);

    float height = vertexPosition.y;
    float low = pow(max(1.0 - abs(height), 0.0), 5.0); // A power of less than 0 is undefined.
    color = mix(height < 0.0 ? _Ground.rgb : _Zenith.rgb, _Horizon.rgb, low);
    color += sunLight.rgb * 0.9 * pow(max(dot(vertexPosition, toSun.xyz), 0.0), 10.0);
#ifdef HAS_MainTex
    uv = Placed(vertexUv, _MainTex_ST) + vec2(fract(_Scroll.x * gameTime), 0.0);
#endif
}
#else
void main() {
    fragment = vec4(color, 1.0);
#ifdef HAS_MainTex
    vec4 clouds = textureLod(_MainTex, vec2(uv.x, clamp(uv.y, 0.002, 0.998)), 0.0);
    fragment.rgb = color * (1.0 - clouds.a) + clouds.rgb;
#endif
}
#endif
