/*
 * Works out the difference between two JSON documents and applies such a difference to a document.
 * Diff walks two objects member by member and two lists along their common subsequence; other
 * values are replaced whole or, when they are long texts, patched. Patch tells by the shape of the
 * delta what to do: a list changes one value, an object changes the members of an object or,
 * marked by "_t", the items of a list. DiffObjects, PatchObject and PatchList call back into Diff
 * or Patch for what is nested. A delta that doesn't fit ends in a JsonError.
 */
#include "engine/documents/Delta.h"

#include "engine/base/Strings.h"
#include "engine/documents/CommonSubsequence.h"
#include "engine/documents/TextPatch.h"
#include "engine/documents/Unicode.h"

#include <map>

namespace {

constexpr int longestPlainText = 50;
// Counted for each object or list of the delta on its own, as Patch calls itself for nested ones.
// The "_t" of a list counts too. 2000 members pass, 2001 throw.
constexpr size_t mostChanges = 2000;

/// The last of a delta's three items.
enum class Operation { Remove = 0, PatchText = 2, Move = 3 };

Json Added(const Json& value) {
    Json delta;
    delta.Append(value);
    return delta;
}

Json Removed(const Json& value) {
    return Json::List({value, 0, std::to_underlying(Operation::Remove)});
}

bool Is(const Json& delta, Operation operation) {
    // Json equality keeps whole and fractional numbers apart, so a last item of 0.0 is no Remove.
    return delta.IsList() && delta.Size() == 3 && delta.Items()[2] == Json(std::to_underlying(operation));
}

Json DiffObjects(const Json& from, const Json& to) {
    // Stays null until the first Set, so objects without a difference give the null delta that
    // Diff promises, and the caller one level up leaves the member out.
    Json delta;
    for (const auto& [name, old] : from.Members()) {
        const Json* now = to.Find(name);
        if (Json change = now ? Diff(old, *now) : Removed(old); !change.IsNull())
            delta.Set(name, std::move(change));
    }
    for (const auto& [name, now] : to.Members())
        if (!from.Has(name))
            delta.Set(name, Added(now));
    return delta;
}

Json DiffLists(const std::vector<Json>& from, const std::vector<Json>& to) {
    std::vector<CommonElement> common =
        CommonSubsequence(from.size(), to.size(), [&](size_t a, size_t b) { return from[a] == to[b]; });
    // A last pair just past both ends makes the loop below also write what follows the last common
    // item. From [A, B, C] to [A, C, D] the pairs are (0,0), (2,1) and (3,3), which gives "_1":
    // [B, 0, 0] and "2": [D].
    common.push_back({from.size(), to.size()});

    Json delta;
    delta.Set("_t", "a");
    size_t left = 0;
    size_t right = 0;
    for (const CommonElement& kept : common) {
        for (; left < kept.left; ++left)
            delta.Set("_" + std::to_string(left), Removed(from[left]));
        for (; right < kept.right; ++right)
            delta.Set(std::to_string(right), Added(to[right]));
        ++left;
        ++right;
    }
    return delta;
}

bool IsLongText(const Json& value) {
    return Texts::Length(value.AsText()) > longestPlainText;
}

Json PatchValue(const Json& from, const Json& delta) {
    // [new] and [old, new] both end in the new value. The old one isn't compared with what is
    // there.
    if (delta.Size() == 1 || delta.Size() == 2)
        return delta.Items().back();
    if (!Is(delta, Operation::PatchText))
        throw JsonError("the delta holds an unknown change");
    std::optional<std::string> text = ApplyTextPatch(from.AsText(), delta.Items()[0].AsText());
    if (!text)
        throw JsonError("the delta's patch doesn't fit the text");
    return std::move(*text);
}

void PatchObject(Json& object, const Json& delta) {
    // A nested delta may meet a member that doesn't exist yet: object[name] below gives null for
    // it, and the object starts here.
    if (object.IsNull())
        object = Json::Object();
    if (!object.IsObject())
        object.ThrowExpected("an object");
    for (const auto& [name, change] : delta.Members()) {
        if (Is(change, Operation::Remove))
            object.Remove(name);
        else
            object.Set(name, Patch(object[name], change));
    }
}

size_t ParseIndex(std::string_view text) {
    const std::optional<size_t> index = ParseNumber<size_t>(text);
    if (!index)
        throw JsonError("the delta of a list has a member that is no index");
    return *index;
}

size_t Below(size_t index, size_t limit) {
    if (index >= limit)
        throw JsonError("the delta reaches beyond its list");
    return index;
}

void PatchList(std::vector<Json>& items, const Json& delta) {
    // Removals go by the old indexes, so they run from the highest down: erasing an item then
    // shifts none that are still to be removed. Insertions run upwards, as each index already
    // counts the items inserted before it. Changes come last and go by the finished list.
    std::map<size_t, const Json*, std::greater<>> removals;
    std::map<size_t, Json> insertions;
    std::map<size_t, const Json*> changes;
    for (const auto& [key, change] : delta.Members()) {
        if (key == "_t")
            continue;
        if (key.starts_with('_'))
            removals[ParseIndex(key.substr(1))] = &change;
        else if (change.IsList() && change.Size() == 1)
            insertions[ParseIndex(key)] = change.Items()[0];
        else
            changes[ParseIndex(key)] = &change;
    }

    for (const auto& [index, change] : removals) {
        const auto item = items.begin() + Below(index, items.size());
        // The second item of a move is the new index. The item is taken out here and waits among
        // the insertions.
        if (Is(*change, Operation::Move))
            insertions[change->Items()[1].As<uint32_t>()] = std::move(*item);
        else if (!Is(*change, Operation::Remove))
            throw JsonError("the delta of a list holds an unknown change");
        items.erase(item);
    }
    // An index equal to the size appends, hence the limit of one more; a gap throws. After "_1"
    // has made [A, C] of [A, B, C], "2": [D] just fits.
    for (auto& [index, item] : insertions)
        items.insert(items.begin() + Below(index, items.size() + 1), std::move(item));
    for (const auto& [index, change] : changes) {
        Json& item = items[Below(index, items.size())];
        item = Patch(std::move(item), *change);
    }
}

} // namespace

Json Diff(const Json& from, const Json& to) {
    // No comparison comes first: DiffObjects finds equality by itself, and comparing here would go
    // through the whole subtree again at each level.
    if (from.IsObject() && to.IsObject())
        return DiffObjects(from, to);
    if (from == to)
        return {};
    if (from.IsList() && to.IsList())
        return DiffLists(from.Items(), to.Items());
    if (from.IsText() && to.IsText() && (IsLongText(from) || IsLongText(to)))
        return Json::List({MakeTextPatch(from.AsText(), to.AsText()), 0, std::to_underlying(Operation::PatchText)});
    return Json::List({from, to});
}

Json Patch(Json from, const Json& delta) {
    if (delta.IsList())
        return PatchValue(from, delta);
    if (delta.IsNull())
        return from;
    // Each change may cost as much as its object or list is long, and a peer may have written the delta.
    if (delta.Size() > mostChanges)
        throw JsonError("the delta changes too much at once");
    // A member that is really named "_t" can't be mistaken for the mark, since Diff writes its
    // change as a list or an object, never as a text. A delta that is a plain number or text goes
    // on to PatchObject and throws there.
    if (delta["_t"] == Json("a"))
        PatchList(from.Items(), delta);
    else
        PatchObject(from, delta);
    return from;
}
