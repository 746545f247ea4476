#pragma once

#include "engine/assets/Asset.h"
#include "engine/math/Color.h"

#include <string>

class CharacterCustomizationDef;
class KartCustomizationDef;
class Sprite;

/// Which tooltip a chest gets.
enum class InfoTextType {
    NONE,
    COINS,
    GEMS,
    ZESTPASS_SKIN,
    ZESTPASS_TRAIL,
    ZESTPASS_PAINTJOB,
    UNIQUE_EMOTE,
    PART_COMMON,
    PART_RARE,
    PART_EPIC,
    PART_LEGENDARY,
    CHEST_SMALL,
    CHEST_LARGE,
    CHEST_HUGE,
    TRACK,
    FLIPPED_TRACKS,
    TIMETRIAL,
    TEAMS,
    KART,
    RANDOM_SKIN,
    UNIQUE_REWARD,
    ZESTPASS_CHEST_1,
    ZESTPASS_CHEST_2,
    POWERPOINTS
};

/// How chests look whose type names this `ID` as its `ChestVisuals`.
class ChestVisualDef : public Asset {
public:
    static void Describe(Description<ChestVisualDef>& d);

    const Ref<Sprite>& AltIcon() const { return altIcon ? altIcon : icon; }

    std::string ID;
    /// A model drops and opens before the cards come.
    bool displayChest = true;
    Ref<Sprite> icon;
    /// Of that model, in "Chests".
    std::string templateName;
    ::InfoTextType InfoTextType = ::InfoTextType::NONE;
    Ref<Sprite> altIcon;
};

/// What a reward card shows. Content gives the first five fields for each kind of reward, and the screen that deals the
/// cards fills in the rest, in a copy.
class ChestItemVisualDef : public Asset {
public:
    static void Describe(Description<ChestItemVisualDef>& d);

    /// The kind of reward, or a currency in capitals.
    std::string itemID;
    /// For the log.
    std::string friendlyName;
    Color bgColor = Color::white;
    Ref<Sprite> icon;
    std::string localization;

    Ref<Sprite> kartIcon;
    std::string partID;
    std::string kartID;
    Ref<CharacterCustomizationDef> customizationDef;
    std::string description;
    std::string amount;
    /// `icon` is tinted with `color`.
    bool isColored = false;
    Color color = Color::white;
    Ref<KartCustomizationDef> kartCustomizationDef;
};
