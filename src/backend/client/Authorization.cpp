/*
 * Supplies both halves of a request's signature: the salt, from memory or from a file, and the
 * hash over salt, identity, time, path and body.
 */
#include "backend/client/Authorization.h"

#include "engine/base/Files.h"
#include "engine/base/Strings.h"
#include "engine/describe/Description.h"
#include "engine/documents/Settings.h"
#include "net/transport/NetUtils.h"

#include <fmt/core.h>

// `Hash` itself stays out. Both sides must join the parts in this same order, or the hashes
// differ.
std::string Authorization::SignatureOf(std::string_view salt, std::string_view path, std::string_view body) const {
    return NetUtils::Hash(fmt::format("{}{}{}{}{}{}{}", salt, UserGuid, GoogleId, Token, Timestamp, path, body));
}

std::filesystem::path Authorization::SaltFile() {
    return Settings::UserFolder() / "signing-salt";
}

std::string Authorization::ReadSalt() {
    if (!givenSalt.empty())
        return givenSalt;
    // A missing file gives an empty salt. Trimming keeps a line break at the file's end from
    // changing every signature.
    const Bytes content = Files::Read(SaltFile()).value_or(Bytes());
    return std::string(Trim(AsText(content)));
}

void Authorization::Describe(Description<Authorization>& d) {
    d.Field("UserGuid", &Authorization::UserGuid);
    d.Field("GoogleId", &Authorization::GoogleId);
    d.Field("Token", &Authorization::Token);
    d.Field("Timestamp", &Authorization::Timestamp);
    d.Field("Hash", &Authorization::Hash);
}
