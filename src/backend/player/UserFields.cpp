/*
 * Pairs the names in a player's JSON with the members that hold the values. The JSON helpers both
 * read and write through such a description, so one entry serves both directions, and a member
 * without an entry would be lost in a copy made by way of JSON. Renaming an entry parts it from
 * the values stored under the old name. The static token caches have no entry, as they belong to
 * the class and not to one record.
 */
#include "backend/player/User.h"

#include "engine/describe/Description.h"

// The record's JSON form. The order is that of the stored copy.

void User::Describe(Description<User>& d) {
    // Travels as JSON inside a text: in the record's JSON this is a string that has to be parsed
    // again, not a nested object.
    d.Field("UserData", &User::UserData, Mark::AsJsonText);
    d.Field("Id", &User::Id);
    d.Field("UniqueId", &User::UniqueId);
    // A text made from the whole record contains this, so the rule against logging it covers that
    // text as well.
    d.Field("UserGuid", &User::UserGuid);
    d.Field("Username", &User::Username);
    d.Field("Country", &User::Country);
    d.Field("Region", &User::Region);
    d.Field("Token", &User::Token);
    d.Field("Version", &User::Version);
    d.Field("SkillRating", &User::SkillRating);
    d.Field("DailyDealIndex", &User::DailyDealIndex);
    d.Field("DailyPartStatus", &User::DailyPartStatus);
    d.Field("DailyResetStatus", &User::DailyResetStatus);
    d.Field("DailyDealsClaimed", &User::DailyDealsClaimed);
    d.Field("ExtraCareerPoints", &User::ExtraCareerPoints);
    d.Field("VersionResult", &User::VersionResult);
    d.Field("Career", &User::Career);
    d.Field("Cars", &User::Cars);
    d.Field("Chests", &User::Chests);
    d.Field("Rewards", &User::Rewards);
    d.Field("Highscores", &User::Highscores);
    d.Field("QuestTimers", &User::QuestTimers);
    d.Field("DailyQuestTimers", &User::DailyQuestTimers);
    // Kept beside the seconds because those count from the reply and go stale, while a date still
    // holds when the stored copy is read later.
    d.Field("QuestTimersDate", &User::QuestTimersDate);
    d.Field("DailyQuestTimersDate", &User::DailyQuestTimersDate);
    d.Field("DailyQuestResetTime", &User::DailyQuestResetTime);
    d.Field("QuestCounter", &User::QuestCounter);
    // Friends are records of this same type, so these entries apply again inside them.
    d.Field("Friends", &User::Friends);
    d.Field("FriendRequests", &User::FriendRequests);
    d.Field("ClaimedChests", &User::ClaimedChests);
    d.Field("CharacterPieces", &User::CharacterPieces);
    d.Field("Emotes", &User::Emotes);
    d.Field("Balances", &User::Balances);
    d.Field("Parts", &User::Parts);
    d.Field("ClanInvites", &User::ClanInvites);
    d.Field("PendingSeasonChest", &User::PendingSeasonChest);
    d.Field("PendingTeamSeasonChest", &User::PendingTeamSeasonChest);
    d.Field("PendingTeamDailyReward", &User::PendingTeamDailyReward);
    d.Field("PendingTeamWeeklyReward", &User::PendingTeamWeeklyReward);
    d.Field("PurchasedIaps", &User::PurchasedIaps);
    d.Field("LastPurchaseTime", &User::LastPurchaseTime);
    d.Field("AdminMessage", &User::AdminMessage);
    d.Field("Clan", &User::Clan);
    d.Field("QuestData", &User::QuestData);
    d.Field("Created", &User::Created);
    d.Field("LastLogin", &User::LastLogin);
    d.Field("UnlockedCar", &User::UnlockedCar);
    d.Field("BotDifficulty", &User::BotDifficulty);
    // Goes along with the record, so a change that is still unsaved stays marked in the stored
    // copy.
    d.Field("HasUserDataChanged", &User::HasUserDataChanged);
    d.Field("ZestPassActive", &User::ZestPassActive);
    d.Field("PartyProgress", &User::PartyProgress);
}
