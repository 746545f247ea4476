/*
 * Collects lines, labels and buttons for one frame and shows them through a board object. `Gather`
 * makes the board if needed, wipes it and then calls every `OnDrawDebug`, whose calls fill it
 * again. Labels and buttons become interface plates at once, while lines wait as strokes until a
 * draw list is collected. Without a board the drawing functions do nothing.
 */
#include "engine/render/Debug.h"

#include "engine/input/Input.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/program/Program.h"
#include "engine/render/Band.h"
#include "engine/render/Render.h"
#include "engine/scene/Scenes.h"

namespace {

/// As a share of the picture's height.
constexpr float lineWidth = 0.004f;
constexpr Color plateColor{0, 0, 0, 0.6f};

/// Holds what was asked for in this frame. Its children are plates with a text each, which are used again and again.
class DebugBoard : public Component {
public:
    struct Stroke {
        Vec3 from, to;
        Color color;
    };

    // In world space. They stay until the next wipe, so that each camera drawn in the frame can
    // collect them.
    std::vector<Stroke> strokes;

    void OnCreate() override { Render::collecting.Add(this, &DebugBoard::AddStrokes); }
    void OnDestroy() override { Render::collecting.Remove(this, &DebugBoard::AddStrokes); }

    // Plates are only switched off, and `platesUsed` goes back to 0, so that `Write` hands them
    // out again from the first child on.
    void Wipe() {
        strokes.clear();
        platesUsed = 0;
        for (const Ref<SceneObject>& plate : object->Children())
            plate->SetActive(false);
    }

    /// Without a size the plate fits the text.
    void Write(Rect pixels, std::string_view words, Color color) {
        // Children are used in order, so `platesUsed` is also the index of the next free plate. A
        // new one is made only when all are taken.
        const Ref<SceneObject> plate = platesUsed < object->ChildCount() ? object->Child(platesUsed) : NewPlate();
        ++platesUsed;
        plate->SetActive(true);
        const Ref<Text> text = plate->InChildren<Text>();
        text->SetText(words);
        text->SetColor(color);

        // Callers give pixels but offsets are in canvas units, so both the corner and a given size
        // are converted. The text's preferred size is used as it comes.
        const Vec2 corner = pixels.Min() * Canvas::UnitsPerPixel();
        const Vec2 size = pixels.width > 0 ? pixels.Size() * Canvas::UnitsPerPixel() : text->Preferred();
        plate->Get<RectTransform>()->SetOffsets(corner, corner + size);
    }

private:
    Ref<SceneObject> NewPlate() {
        const Ref<SceneObject> plate = SceneObject::CreateEmpty("Plate", object, TypeOf<RectTransform>());
        // Both anchors lie in the parent's lower left corner, which makes the offsets in `Write`
        // count from there.
        plate->Get<RectTransform>()->SetAnchors(Vec2::zero, Vec2::zero);
        plate->Add<Image>()->SetColor(plateColor);
        const Ref<Text> text = SceneObject::CreateEmpty("Text", plate, TypeOf<RectTransform>())->Add<Text>();
        text->SetMarkup(false);
        text->takesPointer = false;
        return plate;
    }

    void AddStrokes(DrawList& list) {
        // The overlay has no camera and measures in pixels, so strokes in world units have no
        // place in it.
        if (!list.camera)
            return;
        // Built anew for each list, because the band must face that list's camera. The shared band
        // can be reused afterwards, as the list copies the triangles.
        Band& band = Band::Fresh();
        // The start of a stroke counts as after a gap, or it would be joined to the end of the
        // stroke before. The width is worked out at each end from the size that one unit has on
        // screen there, so a line looks equally thick near and far.
        for (const Stroke& stroke : strokes) {
            for (const Vec3* end : {&stroke.from, &stroke.to})
                band.Add({.position = *end,
                          .along = stroke.to - stroke.from,
                          .facing = Band::FacingCamera(list.view, *end),
                          .width = lineWidth / list.view.HeightOnScreen(*end, 1),
                          .color = stroke.color},
                         end == &stroke.from);
        }
        list.Add(Triangles{.vertices = band.vertices, .indices = band.indices, .decal = true});
    }

    int platesUsed = 0;
};

Ref<DebugBoard> board;

Ref<DebugBoard> NewBoard() {
    const Ref<SceneObject> object = SceneObject::CreateEmpty("Debug", {}, TypeOf<RectTransform>());
    object->SurviveLoads();
    object->Add<Canvas>()->order = std::numeric_limits<short>::max();
    return object->Add<DebugBoard>();
}

} // namespace

void Debug::Line(Vec3 from, Vec3 to, Color color) {
    if (board)
        board->strokes.push_back({from, to, color});
}

void Debug::Edges(const Matrix& placement, Color color) {
    // Each bit of a corner's number tells its side on one axis.
    const auto corner = [&](int number) {
        // Number 5, binary 101, is the corner at 1, -1, 1.
        return placement.Point({number & 1 ? 1.0f : -1.0f, number & 2 ? 1.0f : -1.0f, number & 4 ? 1.0f : -1.0f});
    };
    // Going only from a clear bit to a set one draws each edge once. Corner 1 leads to 3 and 5,
    // but not back to 0.
    for (int from = 0; from < 8; ++from)
        for (const int axis : {1, 2, 4})
            if ((from & axis) == 0)
                Line(corner(from), corner(from | axis), color);
}

void Debug::Label(Vec2 corner, std::string_view text, Color color) {
    if (board)
        board->Write({corner.x, corner.y}, text, color);
}

bool Debug::Button(Rect area, std::string_view text, Color color) {
    if (!board)
        return false;
    // The plate only shows the button. The press is tested against `area` in pixels, so it needs
    // no event from the interface.
    board->Write(area, text, color);
    return Input::Primary().pressed && area.Contains(Input::Primary().position);
}

void Debug::Gather() {
    if (!shown || !Program::IsDrawn()) {
        if (board)
            board->object->DestroyNow();
        return;
    }
    if (!board)
        board = NewBoard();
    // Wiping must come before the callbacks, as it would otherwise remove what they have just
    // drawn.
    board->Wipe();
    Scenes::TellAll(Callback::DrawDebug, "OnDrawDebug", &Component::OnDrawDebug);
}
