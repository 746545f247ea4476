/*
 * Turns a receipt into signed text and back. SignedText writes the record as JSON, puts that text
 * beside its signature into a payload, and puts the payload's text into an outer document.
 * ReadSigned unwraps the layers in reverse and parses the record only once its signature has
 * matched.
 */
#include "backend/data/StoreReceipt.h"

#include "engine/describe/Description.h"
#include "engine/documents/Codes.h"

#include <fmt/core.h>

namespace {

std::string SignatureOf(std::string_view record, std::string_view salt) {
    // The salt goes on both sides: salt "s" and record "{}" hash as "s{}s".
    return Codes::Sha1(fmt::format("{0}{1}{0}", salt, record));
}

} // namespace

std::string StoreReceipt::AccountOf(std::string_view serverId, int playerId) {
    return fmt::format("{}/{}", serverId, playerId);
}

std::string StoreReceipt::SignedText(std::string_view salt) const {
    // The signature covers this exact text, so the record travels as a string; writing it anew
    // could change its characters and break the match.
    const std::string record = Write(*this).Text();
    const Json payload = Json::Object({{"json", record}, {"signature", SignatureOf(record, salt)}});
    return Json::Object({{"Payload", payload.Text()}}).Text();
}

StoreReceipt StoreReceipt::ReadSigned(std::string_view text, std::string_view salt) {
    const Json payload = Json::ParseOrThrow(Json::ParseOrThrow(text)["Payload"].AsText());
    const std::string& record = payload["json"].AsText();
    if (salt.empty() || !Codes::AreEqualSecrets(payload["signature"].AsText(), SignatureOf(record, salt)))
        throw JsonError("The receipt's signature is wrong");
    return Read<StoreReceipt>(Json::ParseOrThrow(record));
}

void StoreReceipt::Describe(Description<StoreReceipt>& d) {
    d.Field("transactionId", &StoreReceipt::transactionId);
    d.Field("productId", &StoreReceipt::productId);
    d.Field("account", &StoreReceipt::account);
    d.Field("purchaseState", &StoreReceipt::purchaseState);
}
