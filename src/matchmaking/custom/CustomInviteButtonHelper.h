#pragma once

#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"
#include "social/friends/FriendRaceInvite.h"

class NameColorer;
class Text;

/// The banner that tells of a friend's invitation to a custom race. It lies over the menu, and goes away by itself.
class CustomInviteButtonHelper : public Component {
public:
    static void Describe(Description<CustomInviteButtonHelper>& d);

    void OnCreate() override;
    void OnDisable() override;

    void InvitesRefreshed();
    void AcceptRaceInvite();
    void DeclineInvite();
    /// Hides it.
    void Reset();

private:
    void Place();

    Ref<Text> friendNameText;
    Ref<NameColorer> nameColorer;
    /// On these screens something else stands where it is elsewhere.
    Vec2 placeAtHome, placeInGarage;

    Vec2 usualPlace;
    FriendRaceInvite currentInvite;
};
