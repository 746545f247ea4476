#pragma once

#include "engine/scene/Component.h"

#include <span>

class Text;

/// A group of buttons or rows under a header.
class SlotContainer : public Component {
public:
    using Objects = std::span<const Ref<SceneObject>>;

    static void Describe(Description<SlotContainer>& d);

    void SetContent(std::string_view header, Objects content);
    void SetContentLocalized(std::string key, Objects content);
    /// The row of a setting that names a column goes into that child of the content's root, if there is one.
    void SetContentParents(Objects content);

private:
    Ref<Text> headerText;
    Ref<SceneObject> contentRoot;
};
