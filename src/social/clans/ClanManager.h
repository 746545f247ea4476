#pragma once

#include "backend/client/HttpRequest.h"
#include "core/SingletonBehaviour.h"
#include "engine/documents/Texts.h"
#include "engine/math/Color.h"
#include "social/clans/Clan.h"
#include "social/clans/PartRequest.h"

class Sprite;

/// What a clan's emblem is made of. A clan keeps three indexes.
struct EmblemData {
    struct EmblemDef {
        Color BackGroundColor;
        Ref<Sprite> Pattern, Icon;
    };

    std::vector<Color> backgroundColors;
    std::vector<Ref<Sprite>> patterns, icons;

    /// An index that is too large counts as the last one; a list of another length as three times the first.
    EmblemDef GetEmblemDef(const std::vector<int>& emblem) const;
    static void Describe(Description<EmblemData>& d);
};

/// Knows what clans can look like and where they can be from, donates parts, and tells when the player's clan changes.
class ClanManager : public SingletonBehaviour<ClanManager> {
public:
    struct ClanBadge {
        std::string ID;
        Ref<Sprite> sprite;

        static void Describe(Description<ClanBadge>& d);
    };

    /// A record or a broadcast has replaced the player's clan, perhaps by none.
    static inline Event<> OnClanUpdated;
    /// The request as it is after the donation, and the number of copies.
    static inline Event<PartRequest, int> OnPartDonated;
    /// The name of the clan.
    static inline Event<std::string> OnClanJoined;

    static void Describe(Description<ClanManager>& d);
    void OnAwake() override;

    const std::vector<std::string>& Locations() const { return locations; }
    const ::EmblemData& EmblemData() const { return emblemData; }
    std::vector<std::string> GetBadgeIDList() const;
    /// The first one for an unknown id.
    const ClanBadge& GetClanBadge(std::string_view ID) const;

    void DonateParts(const PartRequest& request, int amount, HttpCallback callback = {});
    void CreateAndShareInviteUrl();
    /// Tells the members that the player is one of them now.
    static void AnnounceJoin();
    /// The name of the player's clan; empty without one.
    static std::string OwnName();
    // In the player's language.
    static std::string NameOfLocation(const std::string& location) { return Texts::Of("REGION_" + location); }
    static std::string NameOfType(ClanType type);
    std::vector<std::string> LocationNames() const;
    static std::vector<std::string> TypeNames();
    /// How long ago that was, by the server's clock.
    static std::string TimeSince(DateTime time);

    /// The player has asked to leave. The answer may never come, though it was done: then it's no removal.
    static inline bool isLeaving = false;
    /// Remembers whether the player is in a clan, so that a removal while away can be told.
    static void UpdateUserClanPrefs();
    /// The player has lost the clan without having left it, and doesn't know yet.
    static bool IsRemovalUntold();
    /// Also leads out of the clan's screens. During a race it does nothing: the home screen tells it later.
    static void TellOfRemoval();
    /// Leads home, for who has no clan any more, from each screen that shows it.
    static void LeaveScreens();

private:
    static void CheckRemoval();

    std::vector<ClanBadge> badges;
    std::vector<std::string> locations;
    ::EmblemData emblemData;
};
