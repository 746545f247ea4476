/*
 * Binds the names of a part row's three labels to the members that hold them.
 */
#include "kart/data/PartStatRow.h"

#include "engine/describe/Description.h"
#include "engine/interface/text/Text.h"

void PartStatRow::Describe(Description<PartStatRow>& d) {
    d.Field("TitleText", &PartStatRow::TitleText);
    d.Field("ValueText", &PartStatRow::ValueText);
    d.Field("IncreaseText", &PartStatRow::IncreaseText);
}
