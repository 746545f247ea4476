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

    // `cards` is what others may see of each player at little cost. Ids of clans and requests are never given twice.
    R"(CREATE VIEW cards AS
           SELECT id, json_extract(record, '$.Username') AS name, json_extract(record, '$.SkillRating') AS trophies,
               json_extract(record, '$.LastLogin') AS lastLogin, json_extract(record, '$.ZestPassActive') AS hasPass,
               json_extract(record, '$.Country') AS country, json_extract(record, '$.Region') AS region,
               coalesce(json_extract(hidden, '$.season'), 0) AS season
           FROM players WHERE record IS NOT NULL;
       CREATE TABLE clans
           (id INTEGER PRIMARY KEY AUTOINCREMENT, name TEXT NOT NULL, type INTEGER NOT NULL, minRank INTEGER NOT NULL,
            location TEXT NOT NULL, badge TEXT NOT NULL, emblem TEXT NOT NULL, description TEXT NOT NULL,
            created INTEGER NOT NULL);
       CREATE TABLE clanMembers
           (player INTEGER PRIMARY KEY, clan INTEGER NOT NULL, level INTEGER NOT NULL, joined INTEGER NOT NULL);
       CREATE INDEX membersOfClan ON clanMembers (clan);
       CREATE TABLE clanInvites
           (player INTEGER NOT NULL, clan INTEGER NOT NULL, message TEXT NOT NULL, PRIMARY KEY (player, clan));
       CREATE TABLE clanCodes (digest TEXT PRIMARY KEY, clan INTEGER NOT NULL, expires INTEGER NOT NULL);
       CREATE TABLE clanMessages
           (id INTEGER PRIMARY KEY AUTOINCREMENT, clan INTEGER NOT NULL, sent INTEGER NOT NULL,
            expires INTEGER NOT NULL, text TEXT NOT NULL);
       CREATE INDEX messagesOfClan ON clanMessages (clan);
       CREATE TABLE partRequests
           (id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER NOT NULL, clan INTEGER NOT NULL, part TEXT NOT NULL,
            wanted INTEGER NOT NULL, created INTEGER NOT NULL, isOpen INTEGER NOT NULL);
       CREATE INDEX requestsOfClan ON partRequests (clan);
       CREATE INDEX requestsOfPlayer ON partRequests (player);
       CREATE TABLE partDonations
           (request INTEGER NOT NULL, donor INTEGER NOT NULL, copies INTEGER NOT NULL, PRIMARY KEY (request, donor));
       CREATE TABLE clanQuests
           (clan INTEGER NOT NULL, type TEXT NOT NULL, period INTEGER NOT NULL, progress INTEGER NOT NULL,
            target INTEGER NOT NULL, PRIMARY KEY (clan, type, period));
       CREATE TABLE clanRewards
           (player INTEGER NOT NULL, type TEXT NOT NULL, period INTEGER NOT NULL, chest TEXT NOT NULL,
            isClaimed INTEGER NOT NULL DEFAULT 0, PRIMARY KEY (player, type, period));
       CREATE TABLE clanSeasons
           (clan INTEGER NOT NULL, season INTEGER NOT NULL, score INTEGER NOT NULL, PRIMARY KEY (clan, season));
       ALTER TABLE server ADD COLUMN clanSeason INTEGER NOT NULL DEFAULT 0;
       CREATE TABLE friends (player INTEGER NOT NULL, friend INTEGER NOT NULL, PRIMARY KEY (player, friend));
       CREATE TABLE friendRequests
           (sender INTEGER NOT NULL, receiver INTEGER NOT NULL, PRIMARY KEY (sender, receiver));
       CREATE INDEX requestsToPlayer ON friendRequests (receiver);
       CREATE TABLE friendCodes (player INTEGER PRIMARY KEY, code TEXT UNIQUE NOT NULL);
       CREATE TABLE raceInvites
           (id INTEGER PRIMARY KEY AUTOINCREMENT, inviter INTEGER NOT NULL, player INTEGER NOT NULL, room TEXT NOT NULL,
            expires INTEGER NOT NULL, UNIQUE (inviter, player));)",

    // `listing` keeps what lists sort and choose by, and `bests` each player's best time on a track, so that a place in
    // a list costs neither the long texts beside it nor the list.
    R"(CREATE INDEX boards ON scores (track, seconds, created, id, player, kart);
       CREATE INDEX scoresOfPlayer ON scores (player);
       CREATE TABLE listing (id INTEGER PRIMARY KEY, trophies INTEGER, country TEXT, season INTEGER);
       INSERT INTO listing SELECT id, trophies, country, json_extract(hidden, '$.season') FROM listed JOIN players USING (id);
       DROP VIEW listed;
       CREATE TABLE bests
           (track TEXT NOT NULL, player INTEGER NOT NULL, seconds REAL NOT NULL, created INTEGER NOT NULL,
            score INTEGER NOT NULL, isListed INTEGER NOT NULL, PRIMARY KEY (track, player));
       CREATE INDEX places ON bests (track, isListed, seconds, created, score);
       CREATE INDEX bestsOfPlayer ON bests (player);
       INSERT INTO bests
           SELECT track, player, seconds, created, id, player IN (SELECT id FROM listing) FROM
               (SELECT *, row_number() OVER (PARTITION BY track, player ORDER BY seconds, created, id) AS rank FROM scores)
           WHERE rank = 1;
       CREATE TRIGGER relist AFTER UPDATE OF record, hidden ON players BEGIN
           DELETE FROM listing WHERE id = new.id;
           INSERT INTO listing
               SELECT new.id, json_extract(new.record, '$.SkillRating'), json_extract(new.record, '$.Country'),
                   json_extract(new.hidden, '$.season')
               WHERE new.record IS NOT NULL AND json_extract(new.hidden, '$.isBanned') IS NOT TRUE;
           UPDATE bests SET isListed = NOT isListed
               WHERE player = new.id AND isListed != (new.id IN (SELECT id FROM listing));
       END;
       CREATE TRIGGER unlist AFTER DELETE ON players BEGIN DELETE FROM listing WHERE id = old.id; END;
       CREATE TRIGGER firstTime AFTER INSERT ON scores BEGIN
           INSERT INTO bests VALUES
               (new.track, new.player, new.seconds, new.created, new.id, new.player IN (SELECT id FROM listing))
           ON CONFLICT DO UPDATE SET seconds = excluded.seconds, created = excluded.created, score = excluded.score
           WHERE excluded.seconds < seconds;
       END;
       CREATE TRIGGER betterTime AFTER UPDATE OF seconds ON scores BEGIN
           UPDATE bests SET seconds = new.seconds, created = new.created, score = new.id
               WHERE track = new.track AND player = new.player AND new.seconds < seconds;
       END;
       CREATE TRIGGER lostTime AFTER DELETE ON scores BEGIN
           DELETE FROM bests WHERE track = old.track AND player = old.player;
       END;)",

    // `rewards` is what each payment has brought.
    R"(CREATE TABLE receipts
           (id TEXT PRIMARY KEY, player INTEGER NOT NULL, product TEXT NOT NULL, time INTEGER NOT NULL,
            rewards TEXT NOT NULL);)",

    // `cards` is kept, so that a list of a hundred players doesn't read as many whole accounts.
    R"(DROP VIEW cards;
       CREATE TABLE cards
           (id INTEGER PRIMARY KEY, name TEXT, trophies INTEGER, lastLogin TEXT, hasPass INTEGER, country TEXT,
            region TEXT, season INTEGER);
       CREATE TRIGGER renewCard AFTER UPDATE OF record, hidden ON players BEGIN
           DELETE FROM cards WHERE id = new.id;
           INSERT INTO cards
               SELECT new.id, json_extract(new.record, '$.Username'), json_extract(new.record, '$.SkillRating'),
                   json_extract(new.record, '$.LastLogin'), json_extract(new.record, '$.ZestPassActive'),
                   json_extract(new.record, '$.Country'), json_extract(new.record, '$.Region'),
                   coalesce(json_extract(new.hidden, '$.season'), 0)
               WHERE new.record IS NOT NULL;
       END;
       CREATE TRIGGER removeCard AFTER DELETE ON players BEGIN DELETE FROM cards WHERE id = old.id; END;
       UPDATE players SET record = record;)",

    // The day that `firstSeasonStart` was before a clock showed an earlier one.
    "ALTER TABLE server ADD COLUMN laterSeasonStart TEXT NOT NULL DEFAULT '';",

    // A page of a list is a walk along one of these: a track's for one kart, a track's for all, and the ranking.
    R"(DROP INDEX boards;
       CREATE INDEX boards ON scores (track, kart, seconds, created, id, player);
       DROP INDEX places;
       CREATE INDEX places ON bests (track, isListed, seconds, created, score, player);
       CREATE INDEX ranking ON listing (trophies DESC, id, season, country);)",

    // `clanListing` keeps what the search for teams goes by. A team whose trophies or members change leaves it until
    // the next search, and a card is changed in place so that this can be told.
    R"(CREATE TABLE clanListing
           (clan INTEGER PRIMARY KEY, season INTEGER NOT NULL, name TEXT NOT NULL, members INTEGER NOT NULL,
            score INTEGER NOT NULL, average INTEGER NOT NULL);
       DROP TRIGGER renewCard;
       CREATE TRIGGER renewCard AFTER UPDATE OF record, hidden ON players BEGIN
           DELETE FROM cards WHERE id = new.id AND new.record IS NULL;
           INSERT INTO cards
               SELECT new.id, json_extract(new.record, '$.Username'), json_extract(new.record, '$.SkillRating'),
                   json_extract(new.record, '$.LastLogin'), json_extract(new.record, '$.ZestPassActive'),
                   json_extract(new.record, '$.Country'), json_extract(new.record, '$.Region'),
                   coalesce(json_extract(new.hidden, '$.season'), 0)
               WHERE new.record IS NOT NULL
           ON CONFLICT DO UPDATE SET name = excluded.name, trophies = excluded.trophies, lastLogin = excluded.lastLogin,
               hasPass = excluded.hasPass, country = excluded.country, region = excluded.region, season = excluded.season;
       END;
       CREATE TRIGGER otherTrophies AFTER UPDATE OF trophies, season ON cards
           WHEN (old.trophies, old.season) IS NOT (new.trophies, new.season) BEGIN
           DELETE FROM clanListing WHERE clan = (SELECT clan FROM clanMembers WHERE player = new.id);
       END;
       CREATE TRIGGER memberCame AFTER INSERT ON clanMembers BEGIN
           DELETE FROM clanListing WHERE clan = new.clan;
       END;
       CREATE TRIGGER memberLeft AFTER DELETE ON clanMembers BEGIN
           DELETE FROM clanListing WHERE clan = old.clan;
       END;
       CREATE TRIGGER otherName AFTER UPDATE OF name ON clans BEGIN DELETE FROM clanListing WHERE clan = new.id; END;
       CREATE TRIGGER clanEnded AFTER DELETE ON clans BEGIN DELETE FROM clanListing WHERE clan = old.id; END;)",

    // A team's quest counts who has helped. Its goal was higher before, and games add nothing to one that seems
    // reached.
    R"(ALTER TABLE clanQuests ADD COLUMN helpers TEXT NOT NULL DEFAULT '[]';
       UPDATE clanQuests SET progress = min(progress, 3) WHERE target = 0;)",
};
