/*
 * Describes a part request's fields by name; ClanManager::DonateParts reads the updated request
 * out of the backend's reply in this shape.
 */
#include "social/clans/PartRequest.h"

#include "engine/describe/Description.h"

void PartRequest::Describe(Description<PartRequest>& d) {
    d.Field("Id", &PartRequest::Id);
    d.Field("UserId", &PartRequest::UserId);
    d.Field("UserName", &PartRequest::UserName);
    d.Field("PartId", &PartRequest::PartId);
    d.Field("Max", &PartRequest::Max);
    d.Field("Progress", &PartRequest::Progress);
    d.Field("CreatedAt", &PartRequest::CreatedAt);
    d.Field("UserDonations", &PartRequest::UserDonations);
}
