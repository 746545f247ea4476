/*
 * Loads the quest definitions into a table by id, and works out the text, icon and state of a
 * quest slot. Initialize has to run before GetQuestDef can find anything; QuestManager does so on
 * awaking. A QuestDef holds texts and icons itself, while its variable, target, reward and modes
 * are looked up in the shared data under the same id at each call.
 */
#include "progression/quests/QuestUtility.h"

#include "backend/data/Shared.h"
#include "backend/player/User.h"
#include "engine/assets/Assets.h"
#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/render/Sprite.h"
#include "kart/data/KartDef.h"
#include "kart/data/KartManager.h"
#include "kart/data/PartDef.h"
#include "kart/physics/PartHelper.h"
#include "progression/pass/ZestPassManager.h"
#include "race/core/LevelManager.h"
#include "startup/assets/CommonAssetManager.h"

#include <algorithm>
#include <map>

namespace {

constexpr std::string_view questFolders[] = {"QuestDefs/Flashes", "QuestDefs/Clans", "QuestDefs/Party"};

// The transparent `std::less<>` lets GetQuestDef search with a string_view without building a
// string.
std::map<std::string, Ref<QuestDef>, std::less<>> questTable;

QuestVariable VariableOf(const QuestData::QuestSlot& slot) {
    const SharedQuestDef* definition = Shared::sharedData().Quests.GetSharedQuestDef(slot.QuestId);
    return definition ? definition->Variable : QuestVariable::NONE;
}

// Kart, part and track parameters have to name something that exists, as the result of the lookup
// is used directly. An unknown rarity throws, which QuestItemHelper::SetData catches to hide its
// row.
std::string NameOf(QuestVariable variable, const std::string& parameter) {
    switch (variable) {
    case QuestVariable::KART:
        return KartManager::Instance()->GetKartDef(parameter)->GetLocalizedName();
    case QuestVariable::PART:
        return PartHelper::Instance()->GetPart(parameter)->GetFriendlyName();
    case QuestVariable::PART_RARITY:
        if (const RarityData* rarity = CommonAssetManager::Instance()->GetRarityData(parameter))
            return rarity->RarityText();
        throw std::runtime_error("there is no rarity " + parameter);
    case QuestVariable::TRACK:
        return Texts::Of(LevelManager::Instance()->GetLevel(parameter)->friendlyName);
    default:
        return {};
    }
}

// Only the first parameter gives an icon, and only for a part or a kart. For a rarity or a track
// the result is empty.
Ref<Sprite> ParameterIcon(const QuestData::QuestSlot& slot) {
    if (!slot.Params || slot.Params->empty())
        return {};
    const std::string& parameter = slot.Params->front();
    const QuestVariable variable = VariableOf(slot);
    if (variable == QuestVariable::PART)
        if (const Ref<PartDef> part = PartHelper::Instance()->GetPart(parameter))
            return part->Icon;
    if (variable == QuestVariable::KART)
        if (const Ref<KartDef> kart = KartManager::Instance()->GetKartDef(parameter))
            return kart->kartIcon;
    return {};
}

} // namespace

void QuestDef::Describe(Description<QuestDef>& d) {
    d.Field("questID", &QuestDef::questID);
    d.Field("typeID", &QuestDef::typeID);
    d.Field("eventType", &QuestDef::eventType);
    d.Field("IsClanQuest", &QuestDef::IsClanQuest);
    d.Field("header", &QuestDef::header);
    d.Field("content", &QuestDef::content);
    d.Field("requiredCharacterCosmetic", &QuestDef::requiredCharacterCosmetic);
    d.Field("targetDynamicProps", &QuestDef::targetDynamicProps);
    d.Field("eventIcon", &QuestDef::eventIcon);
    d.Field("questIcon", &QuestDef::questIcon);
}

const SharedQuestDef* QuestDef::sharedDef() const {
    return Shared::sharedData().Quests.GetSharedQuestDef(questID);
}

QuestVariable QuestDef::Variable() const {
    const SharedQuestDef* shared = sharedDef();
    return shared ? shared->Variable : QuestVariable::NONE;
}

int QuestDef::TargetProgress() const {
    const SharedQuestDef* shared = sharedDef();
    return shared ? shared->TargetProgress : 0;
}

// Two lookups, the shared definition and then the tokens for its difficulty. If either finds
// nothing, the reward is 0.
int QuestDef::RewardTokenAmount() const {
    const SharedQuestDef* shared = sharedDef();
    const int* tokens = shared ? Shared::sharedData().Quests.RewardTokens.Find(shared->Difficulty) : nullptr;
    return tokens ? *tokens : 0;
}

// A quest without a list of modes fits every mode, but one without shared data fits none.
bool QuestDef::IsForMode(GameMode mode) const {
    const SharedQuestDef* shared = sharedDef();
    return shared && (!shared->GameModes || std::ranges::count(*shared->GameModes, mode) > 0);
}

void QuestUtility::Initialize() {
    // Starting from an empty table allows a repeated call without reporting each quest as a
    // duplicate.
    questTable.clear();
    // If an id occurs twice, `emplace` keeps the first definition found in the order of
    // questFolders.
    for (const std::string_view folder : questFolders)
        for (const Ref<QuestDef>& definition : Assets::LoadAll<QuestDef>(folder))
            if (!questTable.emplace(definition->questID, definition).second)
                Log::Error("Two quests have the id " + definition->questID);
}

Ref<QuestDef> QuestUtility::GetQuestDef(std::string_view id) {
    const auto found = questTable.find(id);
    return found == questTable.end() ? Ref<QuestDef>() : found->second;
}

Ref<Sprite> QuestUtility::GetQuestIcon(const QuestData::QuestSlot& slot) {
    // An empty icon also leads on to the definition's own, even where the part or kart itself was
    // found.
    if (Ref<Sprite> icon = ParameterIcon(slot))
        return icon;
    const Ref<QuestDef> definition = slot.QuestDef();
    return definition ? definition->questIcon : Ref<Sprite>();
}

std::vector<std::string> QuestUtility::GetLocalizedParams(const QuestData::QuestSlot& slot) {
    // The target comes first and the parameters follow in their order: a target of 5 and one kart
    // give "5" and the kart's name. A parameter of a quest without a variable becomes an empty
    // string.
    std::vector<std::string> values{Texts::Number(slot.TargetProgress)};
    if (slot.Params)
        for (const std::string& parameter : *slot.Params)
            values.push_back(NameOf(VariableOf(slot), parameter));
    return values;
}

// The slot must have a definition; SetData checks that before it calls this.
std::string QuestUtility::Describe(const QuestData::QuestSlot& slot) {
    return Texts::Fill(Texts::Of(slot.QuestDef()->content), GetLocalizedParams(slot));
}

bool QuestUtility::IsClaimable(const QuestData::QuestSlot& slot) {
    // A quest reserved for the pass can be claimed only while the pass is active, even if it is
    // complete.
    return slot.IsComplete() && !slot.Claimed && (!slot.ZestPassExclusive || ZestPassManager::IsZestPassActive());
}

bool QuestUtility::HasUnclaimedQuests(QuestData::QuestType type) {
    return std::ranges::any_of(User::Me()->QuestData.GetSlotsOfType(type), IsClaimable);
}

bool QuestUtility::HasUnclaimedQuests(std::initializer_list<QuestData::QuestType> types) {
    // The lambda selects the overload for a single type, which the bare function name would leave
    // ambiguous.
    return std::ranges::any_of(types, [](QuestData::QuestType type) { return HasUnclaimedQuests(type); });
}
