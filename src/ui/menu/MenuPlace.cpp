#include "ui/menu/MenuPlace.h"

#include "ui/menu/MenuStateController.h"

namespace {

std::string CurrentScreen() {
    const Ref<MenuStateController>& menu = MenuStateController::Instance();
    return menu ? menu->CurrentMenuState() : "";
}

} // namespace

MenuPlace::MenuPlace() : screen(CurrentScreen()) {}

bool MenuPlace::IsLeft() const {
    return CurrentScreen() != screen;
}
