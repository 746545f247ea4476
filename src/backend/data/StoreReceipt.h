#pragma once

#include "engine/describe/TypeOf.h"

#include <string>
#include <string_view>

/// What a store says about a payment. It travels as stores write it: three documents, each of them a text within the
/// one around it.
struct StoreReceipt {
    static constexpr int paid = 0, pending = 4;

    std::string transactionId;
    std::string productId;
    /// Who gets the product: see `AccountOf`.
    std::string account;
    int purchaseState = paid;

    /// One player of one server.
    static std::string AccountOf(std::string_view serverId, int playerId);

    /// The salt is the one that signs requests, so a receipt is worth as much as they are.
    std::string SignedText(std::string_view salt) const;
    /// Throws a `JsonError` if it is no receipt, or wasn't signed with that salt.
    static StoreReceipt ReadSigned(std::string_view text, std::string_view salt);

    static void Describe(Description<StoreReceipt>& d);
};
