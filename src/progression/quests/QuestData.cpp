#include "progression/quests/QuestData.h"

#include "engine/describe/Description.h"

void QuestData::QuestSlot::Describe(Description<QuestSlot>& d) {
    d.Field("QuestId", &QuestSlot::QuestId);
    d.Field("Progress", &QuestSlot::Progress);
    d.Field("TargetProgress", &QuestSlot::TargetProgress);
    d.Field("ClaimTime", &QuestSlot::ClaimTime);
    d.Field("Claimed", &QuestSlot::Claimed);
    d.Field("ZestPassExclusive", &QuestSlot::ZestPassExclusive);
    d.Field("Params", &QuestSlot::Params);
}

void QuestData::QuestProgress::Describe(Description<QuestProgress>& d) {
    d.Field("QuestId", &QuestProgress::QuestId);
    d.Field("Amount", &QuestProgress::Amount);
    d.Field("Params", &QuestProgress::Params);
    d.Field("GameMode", &QuestProgress::GameMode);
}

void QuestData::Describe(Description<QuestData>& d) {
    d.Field("Quests", &QuestData::Quests);
}

void QuestRequest::Describe(Description<QuestRequest>& d) {
    d.Field("PlayerProgresses", &QuestRequest::PlayerProgresses);
    d.Field("ClanProgresses", &QuestRequest::ClanProgresses);
}
