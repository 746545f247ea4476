/*
 * Gathers the pairs that touch during a step and tells their objects what has changed since the
 * last one. AddTrigger and AddContact fill `current`; Deliver compares it with `previous`, makes
 * the calls and swaps the two. Triggers hear Enter, Stay and Exit, contacts only Enter and Stay.
 */
#include "engine/physics/Meetings.h"

#include "engine/physics/ColliderProxy.h"

#include <algorithm>

namespace {

/// Normals within about ten degrees belong to one wall.
constexpr float sameWall = 0.985f;

/// Those on the collider's object hear of it, and those on its body's.
template<class Call>
void TellAround(const Ref<Collider>& collider, const Ref<SceneObject>& bodyObject, Callback callback, const char* name,
                Call call) {
    if (!collider)
        return;
    // Held here because the first round of calls may do away with the collider. The test below
    // keeps a body's own object from being told twice.
    const Ref<SceneObject> own = collider->object;
    own->Tell(callback, name, call);
    if (bodyObject && bodyObject != own)
        bodyObject->Tell(callback, name, call);
}

} // namespace

Meetings::Meetings() {
    current.reserve(128);
    previous.reserve(128);
}

Meetings::Meeting Meetings::Between(const ColliderProxy& a, const ColliderProxy& b, bool isTrigger) {
    // Ids 7 and 3 make the same key as 3 and 7, so a pair is recognised whichever way round it is
    // reported.
    if (a.id > b.id)
        return Between(b, a, isTrigger);
    const auto sideOf = [](const ColliderProxy& proxy) {
        return Side{&proxy.collider, proxy.body ? proxy.body->object : nullptr};
    };
    return {{a.id, b.id, isTrigger}, sideOf(a), sideOf(b)};
}

void Meetings::AddTrigger(const ColliderProxy& a, const ColliderProxy& b) {
    current.push_back(Between(a, b, true));
}

void Meetings::AddContact(const ColliderProxy& a, const ColliderProxy& b, ContactPoint point) {
    // The stored normal points towards the older collider, so swapping the two turns it round.
    if (a.id > b.id)
        return AddContact(b, a, {point.position, -point.normal});

    const auto known = std::ranges::find(current, Key{a.id, b.id, false}, &Meeting::key);
    Meeting& meeting = known != current.end() ? *known : current.emplace_back(Between(a, b, false));
    // Two points on a floor, both with normal (0, 1, 0), give 1 and count once; a wall with (1, 0,
    // 0) gives 0 and is added. Once the array is full, further points are dropped.
    const bool isNew = std::ranges::none_of(std::span(meeting.points).first(meeting.pointCount),
                                            [&](ContactPoint old) { return Dot(old.normal, point.normal) > sameWall; });
    if (isNew && meeting.pointCount < meeting.points.size())
        meeting.points[meeting.pointCount++] = point;
}

bool Meetings::AreBothStillOn(const Meeting& meeting) {
    const auto hasId = [](const Side& side, std::uint64_t id) {
        // A collider switched off has id 0, and one switched on again has a new id, so neither is
        // told of an Exit.
        return side.collider && side.collider->proxy->id == id;
    };
    return hasId(meeting.older, meeting.key.older) && hasId(meeting.younger, meeting.key.younger);
}

void Meetings::Deliver() {
    // The binary search needs this order; `previous` has it from the step before.
    std::ranges::sort(current, {}, &Meeting::key);
    const auto isIn = [](const std::vector<Meeting>& meetings, const Meeting& meeting) {
        return std::ranges::binary_search(meetings, meeting.key, {}, &Meeting::key);
    };
    // Leaving comes first, so that of two zones side by side the one that is entered has the last word.
    for (const Meeting& meeting : previous)
        if (meeting.key.isTrigger && !isIn(current, meeting) && AreBothStillOn(meeting))
            Tell(meeting, Phase::Exit);
    for (const Meeting& meeting : current)
        Tell(meeting, isIn(previous, meeting) ? Phase::Stay : Phase::Enter);
    // Swapping and clearing keeps the storage of both lists for the next step.
    std::swap(current, previous);
    current.clear();
}

void Meetings::Tell(const Meeting& meeting, Phase phase) {
    // A copy, since the normals are turned for the second side while the meeting stays as it is.
    std::array points = meeting.points;
    const auto tellSide = [&](const Side& side, const Ref<Collider>& other) {
        if (meeting.key.isTrigger) {
            // `other` is tested before each component, because an earlier callback may have
            // destroyed it.
            TellAround(side.collider, side.bodyObject, Callback::Trigger, "OnTrigger", [&](Component& component) {
                if (other)
                    component.OnTrigger(phase, other);
            });
            return;
        }
        const Contact contact{other, std::span(points).first(meeting.pointCount)};
        TellAround(side.collider, side.bodyObject, Callback::Contact, "OnContact", [&](Component& component) {
            if (other)
                component.OnContact(phase, contact);
        });
    };
    tellSide(meeting.older, meeting.younger.collider);
    for (ContactPoint& point : points)
        point.normal = -point.normal;
    tellSide(meeting.younger, meeting.older.collider);
}
