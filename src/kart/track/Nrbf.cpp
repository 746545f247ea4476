/*
 * Reads and writes a small part of .NET's binary serialisation format. Parser goes through a
 * stream once from front to back, files each object under its id and leaves a reference where the
 * object stood or was named. A View resolves such a reference when it is made, so objects may come
 * in the stream after those that refer to them. Writer puts nested classes in place but queues
 * arrays, whose records follow the root's. The order of reads in Parser and of writes in Writer
 * must match the format byte for byte. Input outside this part of the format ends in an Error.
 */
#include "kart/track/Nrbf.h"

#include <fmt/core.h>

#include <algorithm>
#include <deque>
#include <optional>

namespace Nrbf {
namespace {

using Kind = Value::Kind;

// One byte opens each record. Read can yield a byte that isn't listed here, and ReadContent turns
// such a record away.
enum class Record : std::uint8_t {
    Header = 0,
    ClassWithMembersAndTypes = 5,
    BinaryArray = 7,
    MemberReference = 9,
    Null = 10,
    MessageEnd = 11,
    Library = 12,
    UpTo255Nulls = 13,
    Nulls = 14,
    ArraySinglePrimitive = 15,
};

enum class MemberType : std::uint8_t { Primitive = 0, SystemClass = 3, Class = 4, PrimitiveArray = 7 };
// The shapes with offsets or several dimensions have higher numbers, which is why ReadBinaryArray
// can compare with `Jagged`.
enum class ArrayShape : std::uint8_t { Single = 0, Jagged = 1 };

// A few bytes can ask for any number of nulls or any depth, so the length of a stream is no limit to either.
constexpr std::size_t mostItems = 1 << 17;
// An object at the top of the stream has depth 0, so nine levels pass and a tenth throws. This
// bounds the recursion from ReadObject through ReadItem back to ReadObject.
constexpr int greatestDepth = 8;

struct PrimitiveInfo {
    std::string_view name;
    std::size_t size;
};

// The names are those of .NET's types, since PutTypeDetails builds type names from them. A type
// read from a stream may be any byte, so an unknown one must throw before its size is used.
PrimitiveInfo InfoOf(Primitive primitive) {
    switch (primitive) {
    case Primitive::Boolean:
        return {"Boolean", 1};
    case Primitive::Int32:
        return {"Int32", 4};
    case Primitive::Single:
        return {"Single", 4};
    case Primitive::UInt16:
        return {"UInt16", 2};
    }
    throw Error(fmt::format("unexpected type of number {}", static_cast<int>(primitive)));
}

Value ReferenceTo(std::int32_t id) {
    return {.kind = Kind::Reference, .referencedId = id};
}

class Parser {
public:
    Parser(std::span<const std::uint8_t> bytes, View::Objects& objects) : rest(bytes), objects(objects) {}

    /// Gives a reference to the root.
    Value ReadStream() {
        if (Read<Record>() != Record::Header)
            throw Error("it has no header");
        // The root's record comes later. If it never comes, this goes unnoticed until a View of
        // the root is made.
        const Value root = ReferenceTo(Read<std::int32_t>());
        Read<std::int32_t>(); // The id of a call's headers, which stored data doesn't have.
        if (Read<std::int32_t>() != 1 || Read<std::int32_t>() != 0)
            throw Error("it is of another version than 1.0");
        // Objects that others only refer to also stand at this level, so the loop files them
        // without caring which one is the root.
        for (Record record = NextRecord(); record != Record::MessageEnd; record = NextRecord())
            ReadObject(record, 0);
        return root;
    }

private:
    // The only place where `rest` moves on, so this one check keeps all reading within the stream.
    std::span<const std::uint8_t> Take(std::size_t count) {
        if (count > rest.size())
            throw Error("it ends too early");
        const auto taken = rest.first(count);
        rest = rest.subspan(count);
        return taken;
    }

    template<class T>
    T Read() {
        // Copied because the bytes may lie at any alignment. They are taken in the machine's own
        // order, which has to be little-endian as the format is.
        T value;
        std::memcpy(&value, Take(sizeof value).data(), sizeof value);
        return value;
    }

    /// A negative count reads as a huge one, which no limit lets through.
    std::size_t ReadCount() { return Read<std::uint32_t>(); }

    // The budget counts for the whole stream, not for one array. Call it before making room, so
    // that a huge count throws instead of taking memory.
    std::size_t Spend(std::size_t items) {
        if (items > itemsLeft)
            throw Error("it holds too many items");
        itemsLeft -= items;
        return items;
    }

    // The length comes in groups of seven bits, the lowest first, and a set top bit says that more
    // follow. The bytes AC 02 give 0x2C + (2 << 7) = 300. Five bytes are the most that a length
    // may take.
    std::string ReadText() {
        std::size_t length = 0;
        for (int shift = 0; shift < 35; shift += 7) {
            const auto part = Read<std::uint8_t>();
            // Widened before the shift, because the fifth group would overflow an int.
            length |= static_cast<std::size_t>(part & 0x7F) << shift;
            if (part < 0x80)
                return std::string(AsText(Take(length)));
        }
        throw Error("a name has no length");
    }

    /// Libraries may be named before any record.
    Record NextRecord() {
        Record record;
        while ((record = Read<Record>()) == Record::Library) {
            Read<std::int32_t>();
            ReadText();
        }
        return record;
    }

    // Leaves the numbers as raw bytes. They cost nothing of the item budget, as the stream must
    // really hold them: Take throws on a count that is too large before anything is stored.
    Value ReadNumbers(Kind kind, Primitive primitive, std::size_t count) {
        const auto numbers = Take(count * InfoOf(primitive).size);
        return {.kind = kind, .primitive = primitive, .numbers = {numbers.begin(), numbers.end()}};
    }

    /// Tells the type of what is stored bare, without a record of its own.
    std::optional<Primitive> ReadTypeDetails(MemberType type) {
        switch (type) {
        case MemberType::Primitive:
            return Read<Primitive>();
        case MemberType::PrimitiveArray:
            // The array's own record repeats this type, so it is read here only to stay in step
            // with the stream.
            Read<Primitive>();
            return {};
        case MemberType::SystemClass:
            ReadText();
            return {};
        case MemberType::Class:
            ReadText();
            Read<std::int32_t>();
            return {};
        }
        throw Error(fmt::format("unexpected type of member {}", static_cast<int>(type)));
    }

    // A class stores all names, then all type bytes, then the details of all types, then its
    // library and only then the values. Each part needs a pass of its own.
    Value ReadClass(int depth) {
        Value value{.kind = Kind::Class, .className = ReadText()};
        value.memberNames.resize(Spend(ReadCount()));
        for (std::string& name : value.memberNames)
            name = ReadText();
        std::vector<std::optional<Primitive>> bareTypes;
        // Take has moved past all the type bytes before the first details are read, which start
        // right behind them.
        for (const std::uint8_t type : Take(value.memberNames.size()))
            bareTypes.push_back(ReadTypeDetails(MemberType{type}));
        Read<std::int32_t>(); // Its library.
        // A number stands bare, with no record in front; anything else opens with one.
        for (const std::optional<Primitive>& bare : bareTypes)
            value.items.push_back(bare ? ReadNumbers(Kind::Number, *bare, 1) : ReadItem(NextRecord(), depth));
        return value;
    }

    Value ReadBinaryArray(int depth) {
        if (Read<ArrayShape>() > ArrayShape::Jagged || Read<std::int32_t>() != 1)
            throw Error("an array has offsets or several dimensions");
        const std::size_t length = ReadCount();
        // An array of plain numbers can come in this record too, and then its items stand bare in
        // one block.
        if (const std::optional<Primitive> bare = ReadTypeDetails(Read<MemberType>()))
            return ReadNumbers(Kind::Array, *bare, length);

        Value value{.kind = Kind::Jagged};
        value.items.resize(Spend(length));
        // Runs of nulls only skip places, which keep the empty Value from the resize. For a length
        // of 5, an item, three nulls and an item bring `filled` to 1, 4 and 5.
        for (std::size_t filled = 0; filled < length;) {
            const Record record = NextRecord();
            if (record == Record::UpTo255Nulls)
                filled += Read<std::uint8_t>();
            else if (record == Record::Nulls)
                filled += ReadCount();
            else
                value.items[filled++] = ReadItem(record, depth);
            // A run can overshoot the end, and this must be caught here, before the loop ends as
            // if the array were complete.
            if (filled > length)
                throw Error("an array has more items than its length");
        }
        return value;
    }

    Value ReadPrimitiveArray() {
        const std::size_t length = ReadCount();
        return ReadNumbers(Kind::Array, Read<Primitive>(), length);
    }

    // An object stored in place is filed like any other and replaced by a reference, so a View
    // treats both forms alike.
    Value ReadItem(Record record, int depth) {
        if (record == Record::Null)
            return {};
        return ReferenceTo(record == Record::MemberReference ? Read<std::int32_t>() : ReadObject(record, depth + 1));
    }

    /// Files the object and gives its id.
    std::int32_t ReadObject(Record record, int depth) {
        if (depth > greatestDepth)
            throw Error("it is nested too deeply");
        const auto id = Read<std::int32_t>();
        // The content is read first, so nested objects are filed before the one that holds them. A
        // second object with the same id would otherwise be dropped silently.
        if (!objects.emplace(id, ReadContent(record, depth)).second)
            throw Error(fmt::format("two objects have the id {}", id));
        return id;
    }

    Value ReadContent(Record record, int depth) {
        switch (record) {
        case Record::ClassWithMembersAndTypes:
            return ReadClass(depth);
        case Record::BinaryArray:
            return ReadBinaryArray(depth);
        case Record::ArraySinglePrimitive:
            return ReadPrimitiveArray();
        default:
            throw Error(fmt::format("unexpected record {}", static_cast<int>(record)));
        }
    }

    std::span<const std::uint8_t> rest;
    View::Objects& objects;
    std::size_t itemsLeft = mostItems;
};

// Serves for one stream: WriteStream moves the bytes out, and the ids go on counting.
class Writer {
public:
    Bytes WriteStream(const Value& root, std::string_view libraryName) {
        Put(Record::Header, rootId, -1, 1, 0);
        Put(Record::Library, libraryId);
        PutText(libraryName);
        PutClass(root, rootId);
        // The queue grows while it is worked off, since an array of arrays adds its inner arrays
        // at the end.
        for (; !awaited.empty(); awaited.pop_front())
            PutArray(*awaited.front().array, awaited.front().id);
        Put(Record::MessageEnd);
        return std::move(bytes);
    }

private:
    struct Awaited {
        // Points into the value given to WriteStream, which must not change until the queue is
        // empty.
        const Value* array;
        std::int32_t id;
    };

    static constexpr std::int32_t rootId = 1, libraryId = 2;

    void Append(std::span<const std::uint8_t> more) { bytes.insert(bytes.end(), more.begin(), more.end()); }

    // Writes from left to right, each value in as many bytes as its type has. The type of an
    // argument is therefore part of the format: a plain 1 takes four bytes.
    template<class... T>
    void Put(T... values) {
        (Append(std::bit_cast<std::array<std::uint8_t, sizeof(T)>>(values)), ...);
    }

    // The reverse of ReadText: 300 gives AC and then 02. The cast drops what lies above the lowest
    // eight bits.
    void PutText(std::string_view text) {
        std::size_t length = text.size();
        for (; length >= 0x80; length >>= 7)
            Put(static_cast<std::uint8_t>(length | 0x80));
        Put(static_cast<std::uint8_t>(length));
        Append(ToBytes(text));
    }

    static MemberType TypeOfMember(const Value& member) {
        switch (member.kind) {
        case Kind::Number:
            return MemberType::Primitive;
        case Kind::Array:
            return MemberType::PrimitiveArray;
        case Kind::Jagged:
            // An array of arrays has no type code of its own here and goes by its name, such as
            // System.Single[][].
            return MemberType::SystemClass;
        default:
            return MemberType::Class;
        }
    }

    // What is put for each kind must be what ReadTypeDetails takes for the code from TypeOfMember;
    // change them together.
    void PutTypeDetails(const Value& member) {
        if (member.kind == Kind::Class) {
            PutText(member.className);
            Put(libraryId);
        } else if (member.kind == Kind::Jagged) {
            PutText(fmt::format("System.{}[][]", InfoOf(member.primitive).name));
        } else {
            Put(member.primitive);
        }
    }

    void PutClass(const Value& value, std::int32_t id) {
        Put(Record::ClassWithMembersAndTypes, id);
        PutText(value.className);
        // Counts the items but is followed by the names, so both lists must be equally long, as
        // Value::Class makes them.
        Put(static_cast<std::int32_t>(value.items.size()));
        for (const std::string& name : value.memberNames)
            PutText(name);
        for (const Value& member : value.items)
            Put(TypeOfMember(member));
        for (const Value& member : value.items)
            PutTypeDetails(member);
        Put(libraryId);
        for (const Value& member : value.items)
            PutItem(member);
    }

    // Writes numbers and classes on the spot. An array gets its id now, and its record follows
    // under the same id once the queue reaches it.
    void PutItem(const Value& item) {
        if (item.kind == Kind::Number) {
            Append(item.numbers);
        } else if (item.kind == Kind::Class) {
            // What nothing refers to has a negative id.
            PutClass(item, -nextId++);
        } else {
            Put(Record::MemberReference, nextId);
            awaited.push_back({&item, nextId++});
        }
    }

    void PutArray(const Value& array, std::int32_t id) {
        if (array.kind == Kind::Array) {
            // The format counts numbers, not bytes: 12 bytes of Single make a length of 3.
            const auto length = static_cast<std::int32_t>(array.numbers.size() / InfoOf(array.primitive).size);
            Put(Record::ArraySinglePrimitive, id, length, array.primitive);
            Append(array.numbers);
            return;
        }
        const auto length = static_cast<std::int32_t>(array.items.size());
        Put(Record::BinaryArray, id, ArrayShape::Jagged, 1, length, MemberType::PrimitiveArray, array.primitive);
        for (const Value& item : array.items)
            PutItem(item);
    }

    Bytes bytes;
    std::deque<Awaited> awaited;
    // Ids 1 and 2 belong to the root and the library. Nested classes draw on the same counter, so
    // the first of them, if no array came before, gets -3.
    std::int32_t nextId = 3;
};

} // namespace

// The type is given separately because the writer needs it even when there are no arrays to take
// it from.
Value Value::Jagged(Primitive primitive, std::vector<Value> arrays) {
    return {.kind = Kind::Jagged, .primitive = primitive, .items = std::move(arrays)};
}

Value Value::Class(std::string_view name, std::vector<std::pair<std::string, Value>> members) {
    Value value{.kind = Kind::Class, .className = std::string(name)};
    for (auto& [memberName, member] : members) {
        value.memberNames.push_back(std::move(memberName));
        value.items.push_back(std::move(member));
    }
    return value;
}

Bytes Write(const Value& root, std::string_view libraryName) {
    return Writer().WriteStream(root, libraryName);
}

// Keeps only pointers, so the value and the objects must outlive the View. One lookup is enough,
// as the parser files classes and arrays but no bare references.
View::View(const Value& shown, const Objects& objects) : value(&shown), objects(&objects) {
    if (shown.kind != Kind::Reference)
        return;
    const auto found = objects.find(shown.referencedId);
    if (found == objects.end())
        throw Error(fmt::format("the object {} is missing", shown.referencedId));
    value = &found->second;
}

View View::OfClass(std::string_view name) const {
    if (value->className != name)
        throw Error(fmt::format("a {} is missing", name));
    return *this;
}

// A value that isn't a class has no member names, so asking it for a member throws as well.
View View::operator[](std::string_view member) const {
    const auto found = std::ranges::find(value->memberNames, member);
    if (found == value->memberNames.end())
        throw Error(fmt::format("the member {} is missing", member));
    return {value->items[found - value->memberNames.begin()], *objects};
}

// A null item gives a View of an empty Value instead of being left out, so positions stay as they
// were in the array.
std::vector<View> View::Items() const {
    if (value->kind != Kind::Jagged)
        throw Error("a member is no array of arrays");
    std::vector<View> items;
    for (const Value& item : value->items)
        items.emplace_back(item, *objects);
    return items;
}

// The parser fills `objects` while `root` is being initialised, so `objects` must be declared
// before `root` in the class.
Reader::Reader(std::span<const std::uint8_t> bytes) : root(Parser(bytes, objects).ReadStream()) {}

} // namespace Nrbf
