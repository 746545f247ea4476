#pragma once

#include "engine/scene/Component.h"

#include <string>

class Image;
class NameColorer;
class Text;
class User;

/// One banner with a weapon and a driver's name.
class UIHitHelper : public Component {
public:
    static void Describe(Description<UIHitHelper>& d);

    /// The name takes the colours of `user`, if there is one.
    void SetData(const std::string& shownName, const std::string& weaponID, const User* user);

    Ref<Text> name;
    Ref<Image> icon;
    Ref<NameColorer> nameColorer;
};

/// Drops in the banners that tell who hit the player, and whom the player hit.
class UIHitController : public Component {
public:
    static void Describe(Description<UIHitController>& d);

    void ShowHit(const User& shooter, const std::string& weaponID);
    void ShowFrag(const User& hitUser, const std::string& weaponID, int fragCount);

    Ref<UIHitHelper> fragRoot, hitRoot;
    float animationLength = 0.2f;
    float showTime = 0.5f;

private:
    void DropIn(const Ref<SceneObject>& banner);
};
