#include "localserver/store/ServerBalance.h"

#include "engine/describe/Description.h"

void OnetimeClaim::Describe(Description<OnetimeClaim>& d) {
    d.Field("Chest", &OnetimeClaim::Chest);
    d.Field("Source", &OnetimeClaim::Source);
    d.Field("Cup", &OnetimeClaim::Cup);
    d.Field("Levels", &OnetimeClaim::Levels);
    d.Field("Medals", &OnetimeClaim::Medals);
    d.Field("Track", &OnetimeClaim::Track);
    d.Field("Seconds", &OnetimeClaim::Seconds);
}

void DealRules::Describe(Description<DealRules>& d) {
    d.Field("Count", &DealRules::Count);
    d.Field("SundayCount", &DealRules::SundayCount);
    d.Field("Copies", &DealRules::Copies);
}

void ServerBalance::Describe(Description<ServerBalance>& d) {
    d.Field("DriverItems", &ServerBalance::DriverItems);
    d.Field("Emotes", &ServerBalance::Emotes);
    d.Field("CoinsForSpare", &ServerBalance::CoinsForSpare);
    d.Field("CupSizes", &ServerBalance::CupSizes);
    d.Field("Claims", &ServerBalance::Claims);
    d.Field("LoginChests", &ServerBalance::LoginChests);
    d.Field("Deals", &ServerBalance::Deals);
    d.Field("LiveOffers", &ServerBalance::LiveOffers);
    d.Field("TeamQuestGrowth", &ServerBalance::TeamQuestGrowth);
}
