#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

/// A piece of a track's outline: two cubic curves that meet at `middle`.
struct BezierPoint {
    static void Describe(Description<BezierPoint>& d);

    Vec3 start, end, middle, tanStart, tanEnd, tanMiddleToA, tanMiddleToB;
};

/// An aid for whoever draws a track's map: writes its outline as an SVG file.
class TrackHelperTool : public Component {
public:
    static void Describe(Description<TrackHelperTool>& d);

    /// Leaves the points as they are on the map, so a second call mirrors the outline again. Overwrites no file.
    void CreateSVG();

    /// Units of the map for each metre.
    float scale = 1;
    std::string folder = "Assets/TrackTool";
    std::string fileName = "test";
    /// In the order of the track.
    std::vector<BezierPoint> bPoints;

    // Of the last export.
    std::string SVGdata;
    float xMin = 0, zMin = 0, xMax = 0, zMax = 0;
    float width = 0, height = 0;

private:
    void MovePointsOntoMap();
    std::string PathText() const;
    void Save() const;
};
