#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"

#include <string>

class Image;
class Text;

enum class PartyChallengeStatus { LOCKED, CURRENT, COMPLETED };

/// One challenge of a party among its others, as the chest that it pays.
class PartyChallengeHelper : public Component {
public:
    static void Describe(Description<PartyChallengeHelper>& d);

    void Initialize(int challengeIndex, PartyChallengeStatus status, const std::string& chest);
    void SetSelected(bool selected);
    void OnPress() { OnClick.Raise(index); }

    /// Tells the challenge's index.
    Event<int> OnClick;

private:
    Ref<Text> number;
    Ref<Image> rewardImage;
    Ref<SceneObject> checkmark, lockedImg, currentImg, selection;
    int index = 0;
};

/// One of the party's rules.
class PartyRuleHelper : public Component {
public:
    static void Describe(Description<PartyRuleHelper>& d);

    void Show(std::string_view nameKey, const std::string& ruling);

private:
    Ref<Text> nameText, valueText;
};
