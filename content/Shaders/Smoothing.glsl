// Softens the stairs of edges in a finished picture: it measures how long the step is that a pixel lies
// on, and mixes in the colour from across the edge by the share that a straight line would cut off.
// Software drawing uses it in place of multisampling. There a filtered read costs as much as five
// plain ones and branches save nothing, but a loop ends as soon as all pixels of a block are done.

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
    float contrast = (lying ? (forth ? rise.w : rise.z) : (forth ? rise.y : rise.x)) + 0.0001;
    float strength = clamp(abs(contrast) * 16.0 - 0.6, 0.0, 1.0);

    // How far the step reaches both ways, and whether it ends there by cutting into the pixel's row or into the other.
    vec2 ahead = vec2(8.0, 0.0), behind = vec2(8.0, 0.0);
    ivec2 front = pixel + along, back = pixel - along;
    float way = 0.5;
    bool goesOn;
    do {
        float sum = 2.0 * here + contrast;
        float aheadBend = Brightness(At(front)) + Brightness(At(front + across)) - sum;
        float behindBend = Brightness(At(back)) + Brightness(At(back + across)) - sum;
        if (ahead.y == 0.0 && abs(aheadBend) > 0.5 * abs(contrast))
            ahead = vec2(way, aheadBend);
        if (behind.y == 0.0 && abs(behindBend) > 0.5 * abs(contrast))
            behind = vec2(way, behindBend);
        goesOn = strength > 0.0 && way < 3.0 && (ahead.y == 0.0 || behind.y == 0.0);
        int stride = way < 1.0 ? 1 : 3;
        front += stride * along;
        back -= stride * along;
        way = way < 1.0 ? 1.5 : 3.0;
    } while (goesOn);
    vec2 nearer = ahead.x < behind.x ? ahead : behind;
    float cut = nearer.y * contrast > 0.0 ? 0.5 - nearer.x / (ahead.x + behind.x) : 0.0;

    // Short steps and lone pixels have no line to go by; they move towards their surroundings.
    float alone = min(abs(dot(rise, vec4(0.25)) / contrast), 1.0);
    fragment = mix(own, other, max(cut, 0.42 * alone) * strength);
}
#endif
