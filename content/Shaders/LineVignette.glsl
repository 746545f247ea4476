// For an image over the whole screen: _ColorA along the line from _PointA to _PointB, and _ColorB beyond _Radius
// from it. All places run from 0 to 1 over the image.

#pragma blend Alpha
#pragma cull Off
#pragma depthWrite false

#include "Common.inc"

property vec4 _ColorA = (0, 0, 0, 0);
property vec4 _ColorB = (0, 0, 0, 0.7);
property float _Radius = 0.15;
property vec4 _PointA = (0, 0, 0, 0);
property vec4 _PointB = (0, 0, 0, 0);
property vec4 _AB = (0, 0, 0, 0);
property float _ABMag = 0;
property vec4 _BoundsMin = (0, 0, 0, 0);
property vec4 _BoundsMax = (0, 0, 0, 0);

VARYING vec2 place;
VARYING float opacity;

#ifdef VERTEX
void main() {
    gl_Position = OnScreen(WorldPosition());
    place = vertexUv;
    opacity = vertexColor.a;
}
#else
void main() {
    float away = 1.0;
    if (all(greaterThan(place, _BoundsMin.xy)) && all(lessThan(place, _BoundsMax.xy))) {
        float along = dot(place - _PointA.xy, _AB.xy);
        vec2 nearest = along >= _ABMag ? _PointB.xy : _PointA.xy + _AB.xy * max(along, 0.0);
        away = smoothstep(0.5 * _Radius, _Radius, distance(place, nearest));
    }
    fragment = Premultiplied(mix(_ColorA, _ColorB, away)) * opacity;
}
#endif
