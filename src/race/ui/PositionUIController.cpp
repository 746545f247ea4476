/*
 * Shows a place in the race in one of two ways, chosen by useOnlyText. As text, the first
 * character of the localized words keeps the full size and the rest is set smaller. As pictures,
 * the place picks one sprite for the number and, where there is an image for it, one for the
 * suffix.
 */
#include "race/ui/PositionUIController.h"

#include "engine/describe/Description.h"
#include "engine/documents/Texts.h"
#include "engine/interface/Image.h"
#include "engine/interface/text/Text.h"
#include "engine/render/Sprite.h"

#include <algorithm>
#include <fmt/format.h>

namespace {

// An index outside the list takes the first or last sprite, but the list must hold at least one.
const Ref<Sprite>& NearestEntry(const std::vector<Ref<Sprite>>& sprites, int index) {
    return sprites.at(Clamp(index, 0, static_cast<int>(sprites.size()) - 1));
}

// In UTF-8 the bytes after the first of a character have the form 10xxxxxx, so 0xA9, the second
// byte of "é", counts and "s" doesn't.
bool ContinuesCharacter(char byte) {
    return (byte & 0xC0) == 0x80;
}

} // namespace

void PositionUIController::Describe(Description<PositionUIController>& d) {
    d.Field("useOnlyText", &PositionUIController::useOnlyText);
    d.Field("positionText", &PositionUIController::positionText, Mark::Required);
    d.Field("suffixSize", &PositionUIController::suffixSize);
    d.Field("numberSprites", &PositionUIController::numberSprites);
    d.Field("suffixSprites", &PositionUIController::suffixSprites);
    d.Field("position", &PositionUIController::position);
    d.Field("positionSuffix", &PositionUIController::positionSuffix);
    d.Field("setNativeSize", &PositionUIController::setNativeSize);
}

void PositionUIController::SetPosition(int pos) {
    if (useOnlyText)
        ShowText(pos);
    else
        ShowSprites(pos);
}

void PositionUIController::ShowText(int pos) {
    const std::string words = Texts::Of("UI_PLACEMENT_" + std::to_string(pos));
    // A place without words is shown as a bare number. This also keeps begin() + 1 below within
    // the string.
    if (words.empty()) {
        positionText->SetText(std::to_string(pos));
        return;
    }
    // Skips to the end of the first character, so that one of several bytes isn't torn apart:
    // "1st" becomes "1" and a smaller "st".
    const auto suffix = std::find_if_not(words.begin() + 1, words.end(), ContinuesCharacter);
    positionText->SetText(fmt::format("{}<size={}>{}</size>", std::string_view(words.begin(), suffix), suffixSize,
                                      std::string_view(suffix, words.end())));
}

void PositionUIController::ShowSprites(int pos) {
    position->SetSprite(NearestEntry(numberSprites, pos - 1));
    if (setNativeSize)
        position->SetNativeSize();
    if (!positionSuffix)
        return;
    // Places from the fourth on share index 3: the seventh gives min(6, 3) = 3.
    positionSuffix->SetSprite(NearestEntry(suffixSprites, std::min(pos - 1, 3)));
    positionSuffix->SetNativeSize();
}
