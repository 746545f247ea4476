#pragma once

#include "engine/scene/Component.h"

class QuestDef;
class RectTransform;
class Text;

/// A notice of a quest: its title over a bar.
class NotificationHelper : public Component {
public:
    static void Describe(Description<NotificationHelper>& d);

    void SetData(const QuestDef& quest);
    /// The bar takes this share of its parent's width.
    void SetFill(float amount);

private:
    Ref<Text> header;
    Ref<RectTransform> progressBar;
};
