#include "progression/quests/QuestData.h"

#include "engine/base/Log.h"
#include "engine/describe/Description.h"
#include "progression/quests/QuestUtility.h"

void QuestData::QuestSlot::Describe(Description<QuestSlot>& d) {
    d.Field("QuestId", &QuestSlot::QuestId);
    d.Field("Progress", &QuestSlot::Progress);
    d.Field("TargetProgress", &QuestSlot::TargetProgress);
    d.Field("ClaimTime", &QuestSlot::ClaimTime);
    d.Field("Claimed", &QuestSlot::Claimed);
    d.Field("ZestPassExclusive", &QuestSlot::ZestPassExclusive);
    d.Field("Params", &QuestSlot::Params);
}

Ref<QuestDef> QuestData::QuestSlot::QuestDef() const {
    return QuestUtility::GetQuestDef(QuestId);
}

void QuestData::QuestProgress::Describe(Description<QuestProgress>& d) {
    d.Field("QuestId", &QuestProgress::QuestId);
    d.Field("Amount", &QuestProgress::Amount);
    d.Field("Params", &QuestProgress::Params);
    d.Field("GameMode", &QuestProgress::GameMode);
}

Ref<QuestDef> QuestData::QuestProgress::QuestDef() const {
    return QuestUtility::GetQuestDef(QuestId);
}

void QuestData::Describe(Description<QuestData>& d) {
    d.Field("Quests", &QuestData::Quests);
}

std::vector<QuestData::QuestSlot> QuestData::GetAllSlots() const {
    std::vector<QuestSlot> slots;
    for (const std::vector<QuestSlot>& list : Quests)
        slots.insert(slots.end(), list.begin(), list.end());
    return slots;
}

const std::vector<QuestData::QuestSlot>& QuestData::GetSlotsOfType(QuestType type) const {
    static const std::vector<QuestSlot> none;
    const auto index = static_cast<std::size_t>(type);
    return index < Quests.size() ? Quests[index] : none;
}

const std::vector<QuestData::QuestSlot>& QuestData::GetDailyQuests() const {
    if (Quests.empty())
        Log::Error("No daily quests found.");
    return GetSlotsOfType(QuestType::DAILY);
}

const std::vector<QuestData::QuestSlot>& QuestData::GetZestQuests() const {
    if (Quests.size() <= static_cast<std::size_t>(QuestType::ZESTPASS))
        Log::Error("No zest quests found.");
    return GetSlotsOfType(QuestType::ZESTPASS);
}

const QuestData::QuestSlot* QuestData::GetPartyQuest() const {
    const std::vector<QuestSlot>& slots = GetSlotsOfType(QuestType::PARTY);
    return slots.empty() ? nullptr : &slots.front();
}

void QuestRequest::Describe(Description<QuestRequest>& d) {
    d.Field("PlayerProgresses", &QuestRequest::PlayerProgresses);
    d.Field("ClanProgresses", &QuestRequest::ClanProgresses);
}
