#pragma once

#include "engine/scene/Component.h"

#include <vector>

class Image;
class User;

/// Paints a clan's emblem. Its template is Clans/Emblem.
class ClanEmblem : public Component {
public:
    static void Describe(Description<ClanEmblem>& d);

    void SetEmblem(const std::vector<int>& emblemIndexes);

private:
    Ref<Image> color, pattern, icon;
};

/// The emblem of a player's clan, which leads to the clan's profile. It hides for a player without one.
class ClanDisplay : public Component {
public:
    static void Describe(Description<ClanDisplay>& d);

    void OnCreate() override;
    void Initialize(std::shared_ptr<User> shown);
    void SetClanBadge();
    void OpenClanMenu();

private:
    Ref<ClanEmblem> clanEmblem;
    std::shared_ptr<User> user;
};
