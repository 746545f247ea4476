// Softens the stairs of edges in a finished picture: it measures how long the step is that a pixel lies
// on, and mixes in the colour from across the edge by the share that a straight line would cut off.
// Software drawing uses it in place of multisampling. There a filtered read costs as much as five
// plain ones and branches save nothing, so it has neither.

#pragma cull Off
#pragma depthWrite false
#pragma depthTest false

#include "Common.inc"

property sampler2D _MainTex;

#ifdef VERTEX
void main() {
    gl_Position = vec4(vec2(gl_VertexID & 1, gl_VertexID >> 1) * 4.0 - 1.0, 0.0, 1.0);
}
#else
ivec2 last;

vec4 At(ivec2 pixel) {
    return texelFetch(_MainTex, clamp(pixel, ivec2(0), last), 0);
}

float Brightness(vec4 color) {
    return color.r * 0.4 + color.g * 0.6;
}

// From 0 where the edge goes on to 1 where the pixel's row has taken the other side's colour, or -1
// where the other row has taken the pixel's.
float Bend(ivec2 pixel, ivec2 across, float sum, float contrast) {
    return (Brightness(At(pixel)) + Brightness(At(pixel + across)) - sum) / contrast;
}

// How far the step reaches along `along`, and whether it ends by cutting into the pixel's row.
vec2 StepEnd(ivec2 pixel, ivec2 along, ivec2 across, float sum, float contrast) {
    float near = Bend(pixel + along, across, sum, contrast);
    float middle = Bend(pixel + 2 * along, across, sum, contrast);
    float far = Bend(pixel + 5 * along, across, sum, contrast);
    vec2 end = abs(far) > 0.5 ? vec2(3.0, far) : vec2(8.0, 0.0);
    end = abs(middle) > 0.5 ? vec2(1.5, middle) : end;
    return abs(near) > 0.5 ? vec2(0.5, near) : end;
}

void main() {
    last = textureSize(_MainTex, 0) - 1;
    ivec2 pixel = ivec2(gl_FragCoord.xy);
    vec4 own = At(pixel);
    vec4 left = At(pixel - ivec2(1, 0)), right = At(pixel + ivec2(1, 0));
    vec4 below = At(pixel - ivec2(0, 1)), above = At(pixel + ivec2(0, 1));
    float here = Brightness(own);
    vec4 rise = vec4(Brightness(left), Brightness(right), Brightness(below), Brightness(above)) - here;
    vec4 size = abs(rise);

    // At a stair's corner both ways have an edge; the picture's edges are more often flat than steep.
    bool lying = max(size.z, size.w) * 1.15 >= max(size.x, size.y);
    bool forth = lying ? size.w > size.z : size.y > size.x;
    ivec2 along = lying ? ivec2(1, 0) : ivec2(0, 1);
    ivec2 across = forth ? along.yx : -along.yx;
    vec4 other = lying ? (forth ? above : below) : (forth ? right : left);

    float contrast = Brightness(other) - here + 0.0001;
    vec2 ahead = StepEnd(pixel, along, across, 2.0 * here + contrast, contrast);
    vec2 behind = StepEnd(pixel, -along, across, 2.0 * here + contrast, contrast);
    vec2 nearer = ahead.x < behind.x ? ahead : behind;
    float cut = nearer.y > 0.0 ? 0.5 - nearer.x / (ahead.x + behind.x) : 0.0;

    // Short steps and lone pixels have no line to go by; they move towards their surroundings.
    float alone = min(abs(dot(rise, vec4(0.25)) / contrast), 1.0);
    float share = max(cut, 0.42 * alone) * clamp(abs(contrast) * 16.0 - 0.6, 0.0, 1.0);
    fragment = mix(own, other, share);
}
#endif
