#include "matchmaking/custom/CustomRaceSettings.h"

#include "engine/describe/Description.h"
#include "net/room/RoomKeys.h"
#include "weapons/core/WeaponManager.h"

void CustomRaceSettings::Describe(Description<CustomRaceSettings>& d) {
    d.Field("custom_race", &CustomRaceSettings::isCustomRace);
    d.Field("friendly_name", &CustomRaceSettings::roomName);
    d.Field(RoomKeys::maxPlayers, &CustomRaceSettings::maxPlayers);
    d.Field(RoomKeys::lapCount, &CustomRaceSettings::lapCount);
    d.Field("password", &CustomRaceSettings::password);
    d.Field(RoomKeys::isRandomLevel, &CustomRaceSettings::isRandomLevel);
    d.Field(RoomKeys::selectedLevel, &CustomRaceSettings::selectedLevel);
    d.Field("item_mode", &CustomRaceSettings::itemMode);
    d.Field("bots_enabled", &CustomRaceSettings::botsEnabled);
    d.Field(RoomKeys::mirroredMode, &CustomRaceSettings::mirroredMode);
    d.Field(RoomKeys::isRandomMirrored, &CustomRaceSettings::isRandomMirrored);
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
