// A boost's jet, which burns along -z and flickers. Red in the vertex colour turns _Color white.

#include "Common.inc"

property vec4 _Color = (1, 0.5, 0.1, 1);
property vec4 _Heart = (1, 0.9, 0.4, 1);

VARYING vec3 tint;

#ifdef VERTEX
void main() {
    float along = -vertexPosition.z;
    float beat = mod(gameTime, 62.83) * 50.0;
    float around = atan(vertexPosition.y, vertexPosition.x + 1e-4);
    vec3 position = vertexPosition;
    position.z *= 1.0 + 0.16 * sin(beat) + 0.08 * sin(1.7 * beat + 2.0 * around);
    position.xy *= 1.0 + 0.3 * along * sin(1.3 * beat - 11.0 * along + 3.0 * around);
    position.xy += 0.05 * along * vec2(sin(0.7 * beat), cos(0.9 * beat));
    gl_Position = OnScreen((toWorld * vec4(position, 1.0)).xyz);

    float heat = vertexColor.r + 0.2 * (0.5 - along);
    tint = mix(mix(_Color.rgb, _Heart.rgb, clamp(2.3 * heat, 0.0, 1.0)), vec3(1.0), smoothstep(0.5, 1.0, heat));
}
#else
void main() {
    fragment = vec4(tint, 1.0);
}
#endif
