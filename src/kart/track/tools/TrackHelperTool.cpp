/*
 * Turns the outline of a track, seen from above, into an SVG path and writes it to a file.
 * `CreateSVG` runs the steps in a fixed order: the points are first moved onto the map, which also
 * sets the width and height, then the text is built from them, then it is saved. Only x and z
 * reach the file; the height y is left alone.
 */
#include "kart/track/tools/TrackHelperTool.h"

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/math/Shapes.h"

#include <filesystem>

namespace {

constexpr int mostCopies = 49;

// Visits the tangents along with the points, since they are positions too and must undergo the
// same moves.
template<class F>
void ForEachVector(std::vector<BezierPoint>& points, const F& visit) {
    for (BezierPoint& point : points)
        for (Vec3* vector : {&point.start, &point.end, &point.middle, &point.tanStart, &point.tanEnd,
                             &point.tanMiddleToA, &point.tanMiddleToB})
            visit(*vector);
}

std::string CurveText(Vec3 first, Vec3 second, Vec3 end) {
    return fmt::format("C {} {}, {} {}, {} {} ", first.x, first.z, second.x, second.z, end.x, end.z);
}

} // namespace

void BezierPoint::Describe(Description<BezierPoint>& d) {
    d.Field("start", &BezierPoint::start);
    d.Field("end", &BezierPoint::end);
    d.Field("middle", &BezierPoint::middle);
    d.Field("tanStart", &BezierPoint::tanStart);
    d.Field("tanEnd", &BezierPoint::tanEnd);
    d.Field("tanMiddleToA", &BezierPoint::tanMiddleToA);
    d.Field("tanMiddleToB", &BezierPoint::tanMiddleToB);
}

void TrackHelperTool::Describe(Description<TrackHelperTool>& d) {
    d.Field("scale", &TrackHelperTool::scale);
    d.Field("fileName", &TrackHelperTool::fileName);
    d.Field("bPoints", &TrackHelperTool::bPoints);
    d.Method("CreateSVG", &TrackHelperTool::CreateSVG);
}

void TrackHelperTool::CreateSVG() {
    if (bPoints.empty()) {
        Log::Error("There is no outline to export");
        return;
    }
    MovePointsOntoMap();
    SVGdata = fmt::format(R"(<svg width="{}" height="{}" xmlns="http://www.w3.org/2000/svg">)"
                          R"(<path d="{}" stroke="black" fill="transparent"/> </svg>)",
                          width, height, PathText());
    Save();
}

// A map's second axis points down.
void TrackHelperTool::MovePointsOntoMap() {
    ForEachVector(bPoints, [](Vec3& vector) { vector.z = -vector.z; });
    // Starts from a real point, because a box around the origin would add empty space to an
    // outline far from it. This needs at least one point, which `CreateSVG` has checked.
    Box bounds{bPoints.front().start, bPoints.front().start};
    // A cubic curve stays within the hull of its control points, so including the tangents
    // guarantees that no curve leaves the image.
    ForEachVector(bPoints, [&](const Vec3& vector) { bounds.Include(vector); });
    xMin = bounds.min.x;
    zMin = bounds.min.z;
    xMax = bounds.max.x;
    zMax = bounds.max.z;

    // A negative scale counts as 0, which shrinks the outline to one spot.
    scale = std::max(scale, 0.0f);
    width = (xMax - xMin) * scale;
    height = (zMax - zMin) * scale;
    // Moves the smallest corner to the origin. With z from -10 to 30 and a scale of 2, negation
    // gives -30 to 10; the old 30 lands at 0, the old -10 at 80, which is also the height.
    ForEachVector(bPoints,
                  [&](Vec3& vector) { vector = {(vector.x - xMin) * scale, vector.y, (vector.z - zMin) * scale}; });
}

std::string TrackHelperTool::PathText() const {
    std::string path = fmt::format("M{} {} ", bPoints.front().start.x, bPoints.front().start.z);
    for (std::size_t index = 0; index < bPoints.size(); ++index) {
        const BezierPoint& point = bPoints[index];
        // The index wraps, so the last piece leads back to the first and closes the outline.
        const Vec3 next = bPoints[(index + 1) % bPoints.size()].start;
        path += CurveText(point.tanStart, point.tanMiddleToA, point.middle);
        path += CurveText(point.tanMiddleToB, point.tanEnd, point.end);
        // Joins this piece to the next. Both control points lie on the ends of the gap, so the
        // curve is a straight line.
        path += CurveText(next, point.end, next);
    }
    return path;
}

void TrackHelperTool::Save() const {
    std::error_code toldByTheWrite;
    // An error here is not reported, as the write below then fails and logs it.
    std::filesystem::create_directories(folder, toldByTheWrite);
    // Tries test.svg, then test(1).svg up to test(49).svg, and takes the first free name.
    for (int copy = 0; copy <= mostCopies; ++copy) {
        const std::string path = fmt::format("{}/{}{}.svg", folder, fileName, copy ? fmt::format("({})", copy) : "");
        if (Files::Exists(path))
            continue;
        if (Files::Write(path, SVGdata))
            Log::Info("Saved svg file");
        else
            Log::Error(path + " can't be written");
        return;
    }
    Log::Error("SVG File with that name already exists!");
}
