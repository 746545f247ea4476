#pragma once

#include "engine/scene/Component.h"

/// Keeps the `Text` of its object at what a key says in the current language. In content: {"key"}.
/// While the key is empty it leaves the text alone.
class LocalizedText : public Component {
public:
    static void Describe(Description<LocalizedText>& d);

    const std::string& Key() const { return key; }
    void SetKey(std::string newKey);

    void OnCreate() override;
    void OnDestroy() override;

private:
    void Translate();

    std::string key;
};
