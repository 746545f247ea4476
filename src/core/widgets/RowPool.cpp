/*
 * Keeps the rows in use at the front of one list, counted by `used`, and makes a new one only when
 * all are taken.
 */
#include "core/widgets/RowPool.h"

#include "engine/describe/Description.h"

void RowPool::Describe(Description<RowPool>& d) {
    d.Field("root", &RowPool::root, Mark::Required);
    d.Field("template", &RowPool::rowTemplate, Mark::Required);
}

void RowPool::Clear() {
    // Destroyed rows have to go first, since `Add` would hand them out again.
    std::erase_if(rows, [](const Ref<SceneObject>& row) { return !row || row->IsDestroyed(); });
    used = 0;
    for (const Ref<SceneObject>& row : rows)
        row->SetActive(false);
}

Ref<SceneObject> RowPool::Add() {
    if (used == rows.size())
        rows.push_back(SceneObject::Create(rowTemplate, root));
    const Ref<SceneObject> row = rows[used++];
    row->SetSiblingIndex(-1);
    row->SetActive(true);
    return row;
}
