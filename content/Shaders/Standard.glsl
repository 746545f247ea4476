// The game's look: a warm sun and a cool sky for each vertex, or baked light in their place.
// Paint (_Gloss above 0) gets a highlight, a mirrored horizon and a bright rim for each pixel.
// A shader that includes this one can define OWN_SURFACE, and supply colour and gloss itself.

#include "Surface.inc"
#include "LightData.inc"

property vec4 _Emission = (0, 0, 0, 0);
property float _Gloss = 0;
property sampler2D _EffectMap; // with _MainTex: red scales the gloss, green shines by itself

#if (defined(HAS_Gloss) || defined(OWN_SURFACE)) && defined(NORMALS)
#define SHINY
centroid VARYING vec3 normal;
VARYING vec3 toEye;
#endif

#ifdef VERTEX
vec3 Daylight(vec3 facing) {
    // The sun reaches a little round the edge, which keeps chunky shapes soft.
    float sun = clamp(dot(facing, toSun.xyz) * 0.78 + 0.22, 0.0, 1.0);
    sun *= 1.7 - 0.7 * sun;
    return mix(groundLight.rgb, skyLight.rgb, facing.y * 0.5 + 0.5) + sunLight.rgb * (sun * sunShare);
}

void main() {
    vec3 position = WorldPosition();
#if defined(NORMALS) && !defined(BAKED) && !defined(HAS_LightMap)
    PlaceSurface(position, Daylight(WorldNormal()) * LocalLight(position));
#elif !defined(BAKED) && !defined(HAS_LightMap)
    PlaceSurface(position, LocalLight(position));
#else
    PlaceSurface(position, vec3(1.0));
#endif
#ifdef SHINY
    normal = WorldNormal();
    toEye = normalize(-position);
#endif
}
#else

#ifdef SHINY
vec3 Shine(vec3 color, float gloss) {
    vec3 n = normalize(normal);
    float facing = dot(n, toEye);
    vec3 mirrored = 2.0 * facing * n - toEye;

    float grazing = 1.0 - clamp(facing, 0.0, 1.0);
    float rim = grazing * grazing * grazing;
    float sky = smoothstep(-0.08, 0.12, mirrored.y) * (1.0 - 0.75 * mirrored.y);
    color = mix(color, hazeColor.rgb, gloss * (0.10 * sky + rim * (0.16 + 0.34 * sky)));

    float toward = max(dot(mirrored, toSun.xyz), 0.0);
    float sheen = toward * toward;
    sheen *= sheen;
    float spot = smoothstep(0.90 + 0.06 * gloss, 0.995, toward);
    return color + sunLight.rgb * (sunShare * gloss) * (0.30 * sheen * sheen + 1.1 * spot);
}
#endif

#ifdef OWN_SURFACE
vec4 OwnSurface(); // the gloss is in place of alpha
#endif

void main() {
#ifdef OWN_SURFACE
    vec4 surface = OwnSurface();
    vec4 texel = vec4(surface.rgb, 1.0);
    float gloss = surface.a;
#else
    vec4 texel = Texel();
    float gloss = _Gloss;
#endif
    vec4 color = Lit(texel);
#if defined(HAS_EffectMap) && defined(HAS_MainTex)
    vec2 effect = textureLod(_EffectMap, uvs.xy, 0.0).rg;
    gloss *= effect.r;
    color.rgb *= 1.0 + 0.6 * effect.g;
#endif
#ifdef SHINY
    color.rgb = Shine(color.rgb, gloss);
#endif
#ifdef HAS_Emission
    color.rgb += _Emission.rgb * texel.rgb * tint.a;
#endif
#if defined(OWN_SURFACE) && !defined(NORMALS)
    color.a = gloss; // Unlit, it is being painted into an atlas.
#endif
    Finish(color);
}
#endif
