/*
 * Ties the text keys of driver items to the members that hold them, so that items, their art and
 * the places of accessories can be authored as data. Each Describe first names the base whose
 * fields the class shares, if it declares one, then adds its own, and the string in a Field call
 * is the name to be used in authored data. Renaming a member leaves that data alone, while
 * changing a string breaks the entries that use it. Two small queries about an item, its download
 * state and its displayed name, sit beside the descriptions.
 */
#include "presentation/characters/CharacterCustomizationDef.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/render/Mesh.h"
#include "engine/render/Sprite.h"
#include "engine/scene/SceneObject.h"
#include "startup/assets/AssetDownloadManager.h"

void CharacterCustomizationDef::Describe(Description<CharacterCustomizationDef>& d) {
    d.Field("friendlyName", &CharacterCustomizationDef::friendlyName);
    d.Field("localization", &CharacterCustomizationDef::localization);
    d.Field("menuIcon", &CharacterCustomizationDef::menuIcon);
    d.Field("probabilityCount", &CharacterCustomizationDef::probabilityCount);
    d.Field("alwaysUnlocked", &CharacterCustomizationDef::alwaysUnlocked);
    d.Field("rarity", &CharacterCustomizationDef::rarity);
    d.Field("orderNumber", &CharacterCustomizationDef::orderNumber);
}

// The flag is asked first, so an item that every player owns counts as present without a question
// to the download manager. Skins and hair colours override this with a plain true, since they are
// made of numbers and have no textures to fetch.
bool CharacterCustomizationDef::GetDownloadStatus() const {
    return alwaysUnlocked || AssetDownloadManager::IsDownloaded();
}

std::string CharacterCustomizationDef::GetLocalizedName() const {
    // The member holds a text key, not the words themselves, so the lookup is made anew on each
    // call.
    return Texts::Of(friendlyName);
}

void CharacterCustomizationData::Describe(Description<CharacterCustomizationData>& d) {
    d.Field("textureName", &CharacterCustomizationData::textureName);
    d.Field("maskTextureName", &CharacterCustomizationData::maskTextureName);
}

void CharacterPieceData::Describe(Description<CharacterPieceData>& d) {
    d.Base<CharacterCustomizationData>();
    d.Field("skinnedMesh", &CharacterPieceData::skinnedMesh);
}

void AccessoryData::Describe(Description<AccessoryData>& d) {
    d.Base<CharacterCustomizationData>();
    d.Field("mesh", &AccessoryData::mesh);
}

// In a file "type" names the class, so the slots go by another word.
void CharacterPieceDef::Describe(Description<CharacterPieceDef>& d) {
    d.Base<CharacterCustomizationDef>();
    d.Field("slot", &CharacterPieceDef::type);
    d.Field("characterPieceData", &CharacterPieceDef::characterPieceData);
    d.Field("forcedPiece", &CharacterPieceDef::forcedPiece);
}

void AccessoryPlacement::Describe(Description<AccessoryPlacement>& d) {
    d.Field("tPosition", &AccessoryPlacement::tPosition);
    d.Field("tRotation", &AccessoryPlacement::tRotation);
    d.Field("tScale", &AccessoryPlacement::tScale);
}

void AccessoryOverrideSetting::Describe(Description<AccessoryOverrideSetting>& d) {
    // The place comes in through the base here, so an override takes the same three keys as the
    // accessory that it adjusts.
    d.Base<AccessoryPlacement>();
    d.Field("pieceType", &AccessoryOverrideSetting::pieceType);
    d.Field("pieceID", &AccessoryOverrideSetting::pieceID);
}

void AccessoryDef::Describe(Description<AccessoryDef>& d) {
    // Just one of the two C++ bases is named. The place, which comes from AccessoryPlacement, is
    // listed field by field below, so a field added to that struct has to be added here as well.
    d.Base<CharacterCustomizationDef>();
    d.Field("slot", &AccessoryDef::type);
    d.Field("accessoryData", &AccessoryDef::accessoryData);
    d.Field("forcedAccessory", &AccessoryDef::forcedAccessory);
    d.Field("location", &AccessoryDef::location);
    d.Field("tPosition", &AccessoryDef::tPosition);
    d.Field("tRotation", &AccessoryDef::tRotation);
    d.Field("tScale", &AccessoryDef::tScale);
    d.Field("overrideSettings", &AccessoryDef::overrideSettings);
    d.Field("hidePieceTypes", &AccessoryDef::hidePieceTypes);
    d.Field("hideAccessoryTypes", &AccessoryDef::hideAccessoryTypes);
    d.Field("adjusting", &AccessoryDef::adjusting);
}

void CharacterSkinDef::Describe(Description<CharacterSkinDef>& d) {
    d.Base<CharacterCustomizationDef>();
    d.Field("skinColor", &CharacterSkinDef::skinColor);
    d.Field("darkTonesColor", &CharacterSkinDef::darkTonesColor);
    d.Field("lightness", &CharacterSkinDef::lightness);
    d.Field("saturation", &CharacterSkinDef::saturation);
    d.Field("minValue", &CharacterSkinDef::minValue);
    d.Field("maxValue", &CharacterSkinDef::maxValue);
}

void CharacterHairColorDef::Describe(Description<CharacterHairColorDef>& d) {
    d.Base<CharacterCustomizationDef>();
    d.Field("hairColor", &CharacterHairColorDef::hairColor);
}
