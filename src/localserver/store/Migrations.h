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
};
