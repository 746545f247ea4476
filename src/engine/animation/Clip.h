#pragma once

#include "engine/assets/Asset.h"
#include "engine/documents/Json.h"
#include "engine/math/Vectors.h"

#include <vector>

/// Values over time for the objects below whoever plays it. It comes from a model ("Models/Driver.glb#Wave") or is
/// written by hand:
///
///     {"type": "Clip", "tracks": [{"object": "Icon", "property": "scale", "keys": [[0, 1, 1, 1], [0.2, 2, 2, 1]]}],
///      "calls": [{"at": 0.2, "object": "Icon", "call": "Bell.Ring", "with": 3}]}
class Clip : public Asset {
public:
    enum class Between { Straight, Step, Smooth };

    struct Track {
        /// The keys before and after a time, and how far it lies between them.
        struct Moment {
            Vec4 from, to;
            float weight = 0;
        };

        /// A name or a path of names below the player; empty for its own object.
        std::string object;
        /// "position", "rotation" (x, y, z, w), "euler", "scale", "active", or "Type.field" for a number, truth
        /// value, vector or colour of a component.
        std::string property;
        Between between = Between::Straight;
        std::vector<float> times;
        std::vector<Vec4> values;
        /// As the content has them: each a time and its value's numbers.
        std::vector<std::vector<float>> keys;

        static void Describe(Description<Track>& d);
        void OnFieldsRead();
        Moment At(float seconds) const;
    };

    struct Call {
        float at = 0;
        std::string object;
        std::string call;
        Json with;

        static void Describe(Description<Call>& d);
    };

    /// In seconds; at least up to the last key and call.
    float length = 0;
    std::vector<Track> tracks;
    std::vector<Call> calls;

    static void Describe(Description<Clip>& d);
    static Ref<Clip> Import(const std::string& path);
    void OnFieldsRead() override;
};
