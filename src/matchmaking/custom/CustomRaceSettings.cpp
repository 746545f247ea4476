#include "matchmaking/custom/CustomRaceSettings.h"

#include "engine/describe/Description.h"
#include "weapons/core/WeaponManager.h"

void CustomRaceSettings::Describe(Description<CustomRaceSettings>& d) {
    d.Field("custom_race", &CustomRaceSettings::isCustomRace);
    d.Field("friendly_name", &CustomRaceSettings::roomName);
    d.Field("max_players", &CustomRaceSettings::maxPlayers);
    d.Field("lap_count", &CustomRaceSettings::lapCount);
    d.Field("password", &CustomRaceSettings::password);
    d.Field("is_random_level", &CustomRaceSettings::isRandomLevel);
    d.Field("selected_level", &CustomRaceSettings::selectedLevel);
    d.Field("item_mode", &CustomRaceSettings::itemMode);
    d.Field("bots_enabled", &CustomRaceSettings::botsEnabled);
    d.Field("mirrored_mode", &CustomRaceSettings::mirroredMode);
    d.Field("is_random_mirrored", &CustomRaceSettings::isRandomMirrored);
}

CustomRaceSettings CustomRaceSettings::In(const Json& roomData) {
    CustomRaceSettings settings;
    for (const auto& [key, value] : roomData.Members()) {
        try {
            ReadInto(settings, Json::Object({{key, value}}));
        } catch (const JsonError&) {
            Log::Warning(fmt::format("Ignoring the room's \"{}\"", key));
        }
    }
    const int modes = static_cast<int>(WeaponManager::Instance()->weaponsModes.size());
    settings.itemMode = settings.itemMode >= 0 && settings.itemMode < modes ? settings.itemMode : 0;
    settings.mirroredMode = settings.isRandomMirrored ? atRandom : settings.mirroredMode == plain ? plain : mirrored;
    return settings;
}

Json CustomRaceSettings::ToRoomData() const {
    Json roomData = Write(*this);
    roomData.Set("Weapons", GetJsonDef(WeaponManager::Instance()->GetItemDrops(itemMode)));
    return roomData;
}
