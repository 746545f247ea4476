#pragma once

#include <string>

/// The offer of parts for one kart, which the backend names with its daily deals.
class KartSegmentOfferController {
public:
    /// Empty while no kart is on offer.
    static const std::string& GetCurrentOfferKartID() { return offerKartID; }
    static void SetCurrentOfferKartID(std::string kartID) { offerKartID = std::move(kartID); }

private:
    static inline std::string offerKartID;
};
