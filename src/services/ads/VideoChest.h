#pragma once

#include <string>

struct BackendBalance;

/// A chest that an advertisement opens. Each costs a token, and tokens come back with time; as long as all of them are
/// there, the next chest needs no advertisement.
namespace VideoChest {

enum class Offer { Empty, Loading, AfterAd, WithoutAd };

/// The player's tokens for that chest, or null.
const BackendBalance* TokensFor(const std::string& chestName);
Offer CurrentOffer(const std::string& chestName);
/// Until the next token, "1:02:03". One that is due is fetched from the server.
std::string CountDown(const std::string& chestName);
/// Does nothing while it is `Empty` or `Loading`. `placement` says where in the game it is.
void Open(const std::string& chestName, const std::string& placement);

} // namespace VideoChest
