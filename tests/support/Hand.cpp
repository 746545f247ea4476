#include "support/Hand.h"

#include "engine/device/Screen.h"
#include "engine/documents/Texts.h"
#include "engine/input/InputFeed.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/controls/Button.h"
#include "engine/interface/text/Text.h"
#include "race/ui/UIController.h"
#include "support/Finger.h"
#include "support/Pad.h"
#include "ui/keys/InputHint.h"
#include "ui/keys/KeyPointer.h"
#include "ui/menu/MenuStateController.h"

#include <algorithm>
#include <map>
#include <stdexcept>

#include <fmt/format.h>

namespace {

constexpr int framesOfPress = 3;

/// Where a touch steers, and where the race display has the weapon.
Vec2 PlaceOfThumb(int side) {
    return Scale(Screen::Size(), {side < 0 ? 0.08f : 0.92f, 0.12f});
}

Vec2 PlaceOfWeapon() {
    const Ref<SceneObject>& button = UIController::Instance()->weaponButton;
    return button->ActiveInHierarchy() ? Finger::On(button) : Screen::Size() / 2;
}

class Fingers final : public Hand {
public:
    void Steer(int side) override {
        if (side == steeredSide)
            return;
        if (steeredSide != 0)
            Input::EndTouch(ThumbOf(steeredSide));
        if (side != 0)
            Input::BeginFinger(ThumbOf(side), PlaceOfThumb(side));
        steeredSide = side;
    }

    void Fire(bool down) override {
        if (std::exchange(isFiring, down) == down)
            return;
        if (down)
            Input::BeginFinger(firingFinger, PlaceOfWeapon());
        else
            Input::EndTouch(firingFinger);
    }

    bool Press(const Ref<SceneObject>& button) override {
        place = Finger::On(button);
        PressAgain();
        return true;
    }

    void PressAgain() override {
        Input::BeginFinger(0, place);
        Wait(framesOfPress);
        Input::EndTouch(0);
    }

    void ScrollOn(const Ref<SceneObject>& item) override {
        constexpr int steps = 10;
        constexpr Vec2 step{0, 30};
        const Vec2 from = Finger::On(item);
        Input::BeginFinger(0, from);
        for (int i = 1; i <= steps; ++i) {
            Wait(1);
            Input::MoveTouch(0, from + step * static_cast<float>(i));
        }
        // A finger that lets go while it moves throws the list.
        Wait(25);
        Input::EndTouch(0);
    }

private:
    static constexpr int firingFinger = 3;

    static int ThumbOf(int side) { return side < 0 ? 1 : 2; }

    Vec2 place;
    int steeredSide = 0;
    bool isFiring = false;
};

/// One button, so that it can't steer while it fires.
class Mouse final : public Hand {
public:
    void Steer(int side) override { HoldAt(isFiring ? steeredSide : side, isFiring); }
    void Fire(bool down) override { HoldAt(down ? 0 : steeredSide, down); }

    bool Press(const Ref<SceneObject>& button) override {
        place = Finger::On(button);
        Input::FeedHover(place);
        Wait(framesOfPress);
        PressAgain();
        return true;
    }

    void PressAgain() override {
        Input::BeginTouch(id, place);
        Wait(framesOfPress);
        Input::EndTouch(id);
    }

    void ScrollOn(const Ref<SceneObject>& item) override {
        Input::FeedHover(Finger::On(item));
        Wait(1);
        Input::FeedWheel(-3);
    }

private:
    static constexpr int id = -1;

    void HoldAt(int side, bool fires) {
        if (side == steeredSide && fires == isFiring)
            return;
        if (steeredSide != 0 || isFiring)
            Input::EndTouch(id);
        steeredSide = side;
        isFiring = fires;
        if (side != 0 || fires)
            Input::BeginTouch(id, fires ? PlaceOfWeapon() : PlaceOfThumb(side));
    }

    Vec2 place;
    int steeredSide = 0;
    bool isFiring = false;
};

/// Presses what a cap names by that key, and else walks to it until it is framed.
class HandOnButtons : public Hand {
public:
    bool Press(const Ref<SceneObject>& button) override {
        if (const std::string cap = CapOn(*button); !cap.empty()) {
            PressCap(cap, button);
            return true;
        }
        const bool isFramed = WalkTo(button);
        if (isFramed)
            Strike(ChoosingCap());
        return isFramed;
    }

    void PressAgain() override { Strike(lastStruck); }

    void ScrollOn(const Ref<SceneObject>& item) override {
        constexpr int rows = 4;
        WalkTo(item);
        for (int row = 0; row < rows; ++row)
            Strike("Down");
    }

protected:
    /// A key, or a pad's button, by what caps call it.
    virtual void Hold(const std::string& cap, bool down) = 0;
    virtual std::string ChoosingCap() const = 0;

private:
    static std::string CapOn(const SceneObject& button) {
        for (const Ref<InputHint>& hint : button.AllInChildren<InputHint>())
            if (hint->isForKeys && hint->Get<CanvasGroup>()->alpha > 0)
                return hint->InChildren<Text>()->GetText();
        return {};
    }

    void Strike(std::string cap) {
        lastStruck = cap;
        Hold(cap, true);
        Wait(framesOfPress);
        Hold(cap, false);
        Wait(framesOfPress);
    }

    void PressCap(const std::string& cap, Ref<SceneObject> button) {
        Event<>& clicked = button->Get<Button>()->clicked;
        bool isPressed = false;
        const Listener listener = clicked.Add([&] { isPressed = true; });
        const std::string name = button->Path();
        Strike(cap);
        if (button)
            clicked.Remove(listener);
        // The way back is the screen's own, and not its button's.
        const Ref<MenuStateController>& menu = MenuStateController::Instance();
        if (!isPressed && !(menu && menu->IsChanging()))
            complain(fmt::format("\"{}\" on {} doesn’t press it", cap, name));
    }

    static std::string ChosenName() {
        const Ref<Control>& chosen = KeyPointer::Instance()->Chosen();
        return chosen ? chosen->object->name : "nothing";
    }

    /// Towards it, and another way round where that leads nowhere.
    bool WalkTo(const Ref<SceneObject>& button) {
        constexpr int mostSteps = 40;
        std::map<const Control*, std::map<std::string, int>> taken;
        std::string trail;
        for (int steps = 0; steps < mostSteps; ++steps) {
            if (!button || !KeyPointer::CanPress(*button->Get<Control>()))
                return false;
            const Ref<Control> framed = KeyPointer::Instance()->Chosen();
            if (framed && framed->object == button)
                return true;
            const Vec2 from = framed ? Finger::On(framed->object) : Screen::Size() / 2;
            if (!Rect::Between({}, Screen::Size()).Contains(from))
                complain(ChosenName() + " is framed beyond the screen’s edge");
            const std::string way = BestWay(Finger::On(button) - from, taken[framed.Get()]);
            Strike(way);
            trail += fmt::format(" {} to {},", way, ChosenName());
        }
        complain(fmt::format("No way leads to {}, by{}", button->Path(), trail));
        return false;
    }

    /// One that has been taken least often, and of those the one that leads nearest.
    static std::string BestWay(Vec2 wanted, std::map<std::string, int>& taken) {
        const std::pair<const char*, Vec2> ways[] = {
            {"Left", {-1, 0}}, {"Right", {1, 0}}, {"Up", {0, 1}}, {"Down", {0, -1}}};
        const auto& [name, way] = *std::ranges::min_element(
            ways, {}, [&](const auto& each) { return std::pair(taken[each.first], -Dot(wanted, each.second)); });
        ++taken[name];
        return name;
    }

    std::string lastStruck;
};

class Keys final : public HandOnButtons {
public:
    void Steer(int side) override {
        Input::FeedKey(Key::Left, side < 0);
        Input::FeedKey(Key::Right, side > 0);
    }
    void Fire(bool down) override { Input::FeedKey(Key::Space, down); }

private:
    void Hold(const std::string& cap, bool down) override {
        static const std::map<std::string, Key> keys = {
            {"Enter", Key::Enter}, {"Esc", Key::Escape},  {"R", Key::R},   {Texts::Of("UI_KEY_SPACE"), Key::Space},
            {"Left", Key::Left},   {"Right", Key::Right}, {"Up", Key::Up}, {"Down", Key::Down}};
        Input::FeedKey(keys.at(cap), down);
    }
    std::string ChoosingCap() const override { return "Enter"; }
};

class PadHand final : public HandOnButtons {
public:
    void Steer(int side) override { Pad::PushStick({static_cast<float>(side), 0}); }
    void Fire(bool down) override { Hold("A", down); }

private:
    void Hold(const std::string& cap, bool down) override {
        static const std::map<std::string, SDL_GameControllerButton> buttons = {
            {"A", SDL_CONTROLLER_BUTTON_A},
            {"B", SDL_CONTROLLER_BUTTON_B},
            {"Y", SDL_CONTROLLER_BUTTON_Y},
            {"Start", SDL_CONTROLLER_BUTTON_START},
            {"Left", SDL_CONTROLLER_BUTTON_DPAD_LEFT},
            {"Right", SDL_CONTROLLER_BUTTON_DPAD_RIGHT},
            {"Up", SDL_CONTROLLER_BUTTON_DPAD_UP},
            {"Down", SDL_CONTROLLER_BUTTON_DPAD_DOWN},
            // Caps name keys until a pad is used.
            {"Enter", SDL_CONTROLLER_BUTTON_A},
            {"Esc", SDL_CONTROLLER_BUTTON_B}};
        down ? Pad::Hold(buttons.at(cap)) : Pad::Release(buttons.at(cap));
    }
    std::string ChoosingCap() const override { return "A"; }
};

} // namespace

std::shared_ptr<Hand> Hand::Named(std::string_view name) {
    if (name == "finger")
        return std::make_shared<Fingers>();
    if (name == "mouse")
        return std::make_shared<Mouse>();
    if (name == "keys")
        return std::make_shared<Keys>();
    if (name == "pad")
        return std::make_shared<PadHand>();
    throw std::invalid_argument("there is no hand like \"" + std::string(name) + '"');
}

void Hand::Wait(int frames) const {
    for (int i = 0; i < frames; ++i)
        frame();
}
