/*
 * Looks up a key in Texts and hands the result to the Text beside it: on creation, on a new key,
 * and at each change of Texts until OnDestroy.
 */
#include "engine/interface/text/LocalizedText.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/text/Text.h"
#include "engine/scene/SceneObject.h"

void LocalizedText::Describe(Description<LocalizedText>& d) {
    d.Field("key", &LocalizedText::key);
    d.Method("SetKey", &LocalizedText::SetKey);
}

void LocalizedText::SetKey(std::string newKey) {
    key = std::move(newKey);
    Translate();
}

void LocalizedText::OnCreate() {
    Texts::changed.Add(this, &LocalizedText::Translate);
    Translate();
}

void LocalizedText::OnDestroy() {
    Texts::changed.Remove(this, &LocalizedText::Translate);
}

void LocalizedText::Translate() {
    // Emptying the key leaves the last words on show.
    if (!key.empty())
        Get<Text>()->SetText(Texts::Of(key));
}
