#pragma once

#include "engine/scene/Component.h"

class Text;

/// The labels of one line in the garage's popup about a part.
class PartStatRow : public Component {
public:
    static void Describe(Description<PartStatRow>& d);

    Ref<Text> TitleText;
    Ref<Text> ValueText;
    Ref<Text> IncreaseText;
};
