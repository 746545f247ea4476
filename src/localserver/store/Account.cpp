#include "localserver/store/Account.h"

#include "engine/describe/Description.h"
#include "localserver/store/Refusal.h"

#include <algorithm>

void HiddenRecord::Describe(Description<HiddenRecord>& d) {
    d.Field("isBanned", &HiddenRecord::isBanned);
    d.Field("economySegment", &HiddenRecord::economySegment);
    d.Field("purchaserSegment", &HiddenRecord::purchaserSegment);
}

Json Account::Record() const {
    return Write(static_cast<const User&>(*this));
}

int& Account::Balance(std::string_view name) {
    const auto found = std::ranges::find(Balances, name, &BackendBalance::Name);
    Require(found != Balances.end(), "There is no such currency");
    return found->Amount;
}
