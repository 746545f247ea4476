#pragma once

#include "engine/describe/TypeOf.h"

#include <cstdint>
#include <filesystem>
#include <string>
#include <string_view>

/// The "authorization" header: who sends a request, and a signature over the whole of it. The client fills it in and
/// the local server checks it.
struct Authorization {
    static constexpr size_t saltLength = 32;

    std::string UserGuid;
    std::string GoogleId;
    std::string Token;
    /// Whole seconds since 1970.
    int64_t Timestamp = 0;
    std::string Hash;

    /// The server's answer to a request that was signed with another salt.
    static constexpr std::string_view wrongSignature = "The signature is wrong";

    /// What `Hash` must be. The path is as it is sent, with its query.
    std::string SignatureOf(std::string_view salt, std::string_view path, std::string_view body) const;

    /// The salt is a secret of the deployment that client and backend share, never part of the program. The local
    /// server draws one into this file at its first start; for another backend, put that one's there.
    static std::filesystem::path SaltFile();
    /// Another machine's, while its server is visited. It takes the place of the file's.
    static inline std::string givenSalt;
    /// The latest refused request was signed with a salt that isn't the server's: no new login can help.
    static inline bool isSaltWrong = false;
    /// Empty when there is none.
    static std::string ReadSalt();

    static void Describe(Description<Authorization>& d);
};
