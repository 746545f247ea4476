#include "engine/script/InputScript.h"

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "engine/device/Screen.h"
#include "engine/input/InputFeed.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Placement.h"
#include "engine/interface/Ui.h"
#include "engine/interface/controls/Control.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/Scenes.h"
#include "engine/time/Time.h"

#include <algorithm>

namespace {

/// Times that are sums of frames must not miss their mark by rounding.
constexpr double slack = 1e-6;

/// A time that any later frame has reached.
double NextFrameAfter(double now) {
    return now + 2 * slack;
}

bool IsSceneOpen(const std::string& name) {
    return std::ranges::any_of(Scenes::Open(), [&](const Scene& scene) { return scene.name == name; });
}

bool IsTextShown(const std::string& part) {
    const auto shows = [&](const Placement& placement) {
        const auto* label = dynamic_cast<const Text*>(placement.graphic);
        return label && placement.tint.a * label->GetColor().a > 0 && label->GetText().contains(part);
    };
    std::vector<Placement> placements;
    return std::ranges::any_of(Canvas::Running(), [&](const Canvas* canvas) {
        GatherPlacements(*canvas, placements);
        return canvas->IsRoot() && std::ranges::any_of(placements, shows);
    });
}

/// The path's last name is the object's own, and those before it belong to objects above it.
bool HasPath(const SceneObject& object, std::string_view path) {
    const std::size_t slash = path.rfind('/');
    if (slash == std::string_view::npos)
        return object.name == path;
    if (object.name != path.substr(slash + 1))
        return false;
    for (Ref<SceneObject> above = object.Parent(); above; above = above->Parent())
        if (HasPath(*above, path.substr(0, slash)))
            return true;
    return false;
}

/// The middle of such an object, if a finger there would reach it, or the button that it is a piece of.
std::optional<Vec2> PlaceToPress(const std::string& path) {
    for (const Ref<RectTransform>& rect : Scenes::FindAll<RectTransform>()) {
        const Control* control = rect->GetParts().control;
        if (!HasPath(*rect->object, path) || (control && !control->IsInteractable()))
            continue;
        const Vec2 pixel = Ui::ScreenCentre(*rect);
        const Ref<Graphic> hit = Rect::Between({}, Screen::Size()).Contains(pixel) ? Ui::GraphicAt(pixel) : nullptr;
        if (hit && (hit->object->IsWithin(*rect->object) || rect->object->IsWithin(*hit->object)))
            return pixel;
    }
    return std::nullopt;
}

/// Records ignore members that they don't know; in a script that would turn a slip of the pen into a step that passes.
InputScript::Step ReadStep(const Json& json) {
    const std::vector<FieldInfo>& fields = TypeOf<InputScript::Step>().fields;
    for (const JsonMember& member : json.Members())
        if (std::ranges::find(fields, member.name, &FieldInfo::name) == fields.end())
            throw JsonError(fmt::format("unknown field \"{}\"", member.name));
    return Read<InputScript::Step>(json);
}

} // namespace

void InputScript::Step::Describe(Description<Step>& d) {
    d.Field("at", &Step::at);
    d.Field("after", &Step::after);
    d.Field("touch", &Step::touch);
    d.Field("to", &Step::to);
    d.Field("key", &Step::key);
    d.Field("for", &Step::seconds);
    d.Field("press", &Step::press);
    d.Field("type", &Step::type);
    d.Field("waitFor", &Step::waitFor);
    d.Field("meanwhile", &Step::meanwhile);
    d.Field("pause", &Step::pause);
    d.Field("waitForText", &Step::waitForText);
    d.Field("waitForScene", &Step::waitForScene);
    d.Field("timeout", &Step::timeout);
}

std::optional<InputScript> InputScript::Load(const std::string& file) {
    const std::optional<Bytes> bytes = Files::Read(file);
    try {
        if (bytes)
            return InputScript(Json::ParseOrThrow(std::string(bytes->begin(), bytes->end())));
        Log::Error(fmt::format("{}: the script can't be read", file));
    } catch (const JsonError& error) {
        Log::Error(fmt::format("{}: {}", file, error.what()));
    }
    return std::nullopt;
}

InputScript::InputScript(const Json& list) {
    for (const Json& json : list.Items()) {
        try {
            steps.push_back(ReadStep(json));
        } catch (const JsonError& error) {
            throw JsonError(fmt::format("step {}: {}", steps.size() + 1, error.what()));
        }
    }
}

InputScript::State InputScript::Advance() {
    begin = begin.value_or(Time::RealNow());
    now = Time::RealNow() - *begin;
    // What was fed last needs this frame to arrive.
    if (next == steps.size() && holds.empty())
        return State::Done;

    AdvanceHolds();
    for (; next < steps.size(); ++next) {
        const Step& step = steps[next];
        const double due = std::max(step.at, lastStepEnd + step.after);
        if (now + slack < std::max(due, tapEnd))
            break;
        if (TryToRun(step))
            continue;
        if (now < due + step.timeout) {
            PassTheTime(step);
            break;
        }
        Log::Error(fmt::format("Step {} of the script has waited in vain for \"{}\"", next + 1,
                               step.waitForScene + step.waitForText + step.waitFor + step.press));
        return State::Failed;
    }
    return State::Running;
}

bool InputScript::TryToRun(const Step& step) {
    if (!step.waitForScene.empty() && !IsSceneOpen(step.waitForScene))
        return false;
    if (!step.waitForText.empty() && !IsTextShown(step.waitForText))
        return false;
    if (!step.waitFor.empty() && !PlaceToPress(step.waitFor))
        return false;
    const std::optional<Vec2> button = step.press.empty() ? std::nullopt : RestingPlace(step.press);
    if (!step.press.empty() && !button)
        return false;
    lastPlace.reset();

    // A touch in the same frame would take the focus before the text arrives.
    lastStepEnd = step.type.empty() ? now : NextFrameAfter(now);
    if (button) {
        Tap(*button, step.seconds);
        lastStepEnd = now + step.seconds;
    }
    if (step.touch)
        BeginTouch(Scale(*step.touch, Screen::Size()), Scale(step.to.value_or(*step.touch), Screen::Size()),
                   step.seconds);
    if (step.key) {
        Input::FeedKey(*step.key, true);
        holds.push_back({.key = step.key, .begin = now, .end = now + step.seconds});
    }
    Input::FeedText(step.type);
    return true;
}

// A popup grows as it opens, and where frames are long its button would be gone from below the finger by the release.
std::optional<Vec2> InputScript::RestingPlace(const std::string& path) {
    constexpr float mostMotion = 0.005f;
    const std::optional<Vec2> place = PlaceToPress(path);
    const std::optional<Vec2> before = std::exchange(lastPlace, place);
    const bool rests = place && before && Length(*place - *before) <= mostMotion * Screen::Size().y;
    return rests ? place : std::nullopt;
}

void InputScript::PassTheTime(const Step& step) {
    if (now < nextLook)
        return;
    nextLook = now + step.pause;
    // What is within reach only for a moment, while a screen comes or goes, a player wouldn't tap either.
    const std::string seenBefore = std::exchange(withinReach, {});
    for (const std::string& path : step.meanwhile) {
        const std::optional<Vec2> button = PlaceToPress(path);
        if (!button)
            continue;
        if (path == seenBefore)
            Tap(*button, step.seconds);
        else
            withinReach = path;
        return;
    }
}

// What comes next is to see what the click has done, so it waits for the frame after the release.
void InputScript::Tap(Vec2 pixel, double seconds) {
    BeginTouch(pixel, pixel, seconds);
    holds.back().isTap = true;
    tapEnd = infinity;
}

void InputScript::BeginTouch(Vec2 from, Vec2 to, double seconds) {
    holds.push_back({.touchId = ++lastTouchId, .from = from, .to = to, .begin = now, .end = now + seconds});
    Input::BeginTouch(lastTouchId, from);
}

void InputScript::AdvanceHolds() {
    const auto isOver = [this](const Hold& hold) { return now + slack >= hold.end; };
    for (const Hold& hold : holds) {
        if (!hold.key) {
            const double share = isOver(hold) ? 1 : (now - hold.begin) / (hold.end - hold.begin);
            Input::MoveTouch(hold.touchId, Lerp(hold.from, hold.to, static_cast<float>(share)));
        }
        if (!isOver(hold))
            continue;
        if (hold.key)
            Input::FeedKey(*hold.key, false);
        else
            Input::EndTouch(hold.touchId);
        if (hold.isTap)
            tapEnd = NextFrameAfter(now);
    }
    std::erase_if(holds, isOver);
}
