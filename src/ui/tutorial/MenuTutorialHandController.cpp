#include "ui/tutorial/MenuTutorialHandController.h"

#include "engine/describe/Description.h"
#include "engine/interface/Image.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"

void MenuTutorialHandController::Describe(Description<MenuTutorialHandController>& d) {
    d.Field("fingerImage", &MenuTutorialHandController::fingerImage, Mark::Required);
    d.Field("animationSprites", &MenuTutorialHandController::animationSprites);
    d.Field("spriteChangeInterval", &MenuTutorialHandController::spriteChangeInterval);
}

void MenuTutorialHandController::OnFrame() {
    spriteChangeTimer += Time::RealDelta();
    if (spriteChangeTimer < spriteChangeInterval || animationSprites.empty())
        return;
    spriteChangeTimer = 0;
    currentSpriteIndex = (currentSpriteIndex + 1) % animationSprites.size();
    fingerImage->SetSprite(animationSprites[currentSpriteIndex]);
}
