#include "ui/menu/NeedsTemplate.h"

#include "engine/assets/Content.h"
#include "engine/describe/Description.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>

void NeedsTemplate::Describe(Description<NeedsTemplate>& d) {
    d.Field("anyOf", &NeedsTemplate::anyOf);
}

void NeedsTemplate::OnCreate() {
    const auto exists = [](const std::string& path) { return Content::Exists(path + ".json"); };
    if (!anyOf.empty() && std::ranges::none_of(anyOf, exists))
        object->SetActive(false);
}
