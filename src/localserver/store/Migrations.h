#pragma once

/// The history of the database's tables. Players' files have been through these steps: append, and never change one.
inline constexpr const char* migrations[] = {
    // Files from before there were versions have these already.
    R"(CREATE TABLE IF NOT EXISTS players
           (id INTEGER PRIMARY KEY, guidDigest TEXT UNIQUE NOT NULL, tokenDigest TEXT, record TEXT);
       CREATE TABLE IF NOT EXISTS requests (player INTEGER, signature TEXT, PRIMARY KEY (player, signature));)",

    R"(ALTER TABLE players ADD COLUMN hidden TEXT NOT NULL DEFAULT '{}';
       ALTER TABLE requests ADD COLUMN reply TEXT;
       CREATE TABLE server (id TEXT NOT NULL);
       INSERT INTO server VALUES (lower(hex(randomblob(16))));)",

    R"(CREATE TABLE scores
           (id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER NOT NULL, track TEXT NOT NULL, kart TEXT NOT NULL,
            seconds REAL NOT NULL, created INTEGER NOT NULL, ghost TEXT NOT NULL, UNIQUE (track, player, kart));
       CREATE VIEW listed AS
           SELECT id, json_extract(record, '$.SkillRating') AS trophies, json_extract(record, '$.Country') AS country
           FROM players WHERE record IS NOT NULL AND json_extract(hidden, '$.isBanned') IS NOT TRUE;)",

    "ALTER TABLE server ADD COLUMN firstSeasonStart TEXT NOT NULL DEFAULT '';",

    // Who has played before there was a first cup is not sent through it.
    R"(UPDATE players SET record = json_set(record,
           '$.Career', json('[{"CupId": 4, "TrackId": 0, "RewardBits": 7}, {"CupId": 4, "TrackId": 1, "RewardBits": 7},
                              {"CupId": 4, "TrackId": 2, "RewardBits": 7}, {"CupId": 4, "TrackId": 3, "RewardBits": 7}]'),
           '$.ClaimedChests', json('["ftueLeagueChest1", "ftueLeagueChest2", "ftueLeagueChest3", "ftueLeagueChest4"]'))
       WHERE json_valid(record) AND coalesce(json_array_length(record, '$.Career'), 0) = 0
           AND coalesce(json_array_length(record, '$.ClaimedChests'), 0) = 0;)",
};
