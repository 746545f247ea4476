#pragma once

#include "engine/scene/SceneObject.h"

/// The rows or tiles of a list that is filled again and again. Rows are kept and used again, so whoever takes one sets
/// all that it shows. As a field in content: {"root": "List/Content", "template": "@Ui/ListRow"}.
///
///     rows.Clear();
///     for (const Thing& thing : things)
///         rows.Add<ThingRow>()->Show(thing);
class RowPool {
public:
    static void Describe(Description<RowPool>& d);

    /// Hides all rows. Other children of the root are left alone.
    void Clear();
    /// The next row, shown, and last below the root.
    Ref<SceneObject> Add();
    template<class Row>
    Ref<Row> Add() {
        return Add()->Get<Row>();
    }

    /// The rows that were added since `Clear`.
    std::span<const Ref<SceneObject>> Rows() const { return std::span(rows).first(used); }

    Ref<SceneObject> root;
    Ref<SceneObject> rowTemplate;

private:
    std::vector<Ref<SceneObject>> rows;
    std::size_t used = 0;
};
