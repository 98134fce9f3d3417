#pragma once
// A Ui with a player in front of it.
#include <gmock/gmock.h>

#include "engine/ui/list.h"
#include "engine/ui/number_field.h"
#include "engine/ui/picture.h"
#include "engine/ui/scroll_area.h"
#include "engine/ui/tabs.h"
#include "engine/ui/text_field.h"
#include "engine/ui/ui.h"
#include "samples/pages.h"

namespace engine {

struct DeskHost final : Host {
    Screen screen_;
    std::string pasteboard;
    TextKind typing = TextKind::none;
    Written written;  // where one types
    int opened = 0;   // times that a keyboard may have appeared
    const Screen& screen() const override { return screen_; }
    std::vector<HostEvent> take_events() override { return {}; }
    void present() override {}
    void type_into(TextKind kind, const Rect&, const Written& text, bool opens) override {
        typing = kind;
        written = text;
        opened += opens;
    }
    void end_typing() override { typing = TextKind::none; }
    std::string clipboard() override { return pasteboard; }
    void set_clipboard(std::string text) override { pasteboard = std::move(text); }
    bool open_link(std::string_view) override { return true; }
    void push(HostEvent) override {}
    Result<void> set_screen(const Screen&) override { return {}; }
};

struct UiTest : testing::Test {
    DeskHost host;
    Ui ui{host, samples::theme()};
    Layer& layer = ui.add<Layer>(2);

    void frame() {
        ui.update(1.0 / 60);
        DrawList list;
        ui.draw(Painter(list));
    }
    static Vec2 middle(const Control& control) { return control.global_rect().center(); }

    bool mouse(Phase phase, Vec2 at, int clicks = 1) {
        const PointerEvent event{phase, phase == Phase::move ? 0 : 1, at, clicks};
        ui.notice(event);
        return ui.input(event);
    }
    bool click(Vec2 at, int clicks = 1) {
        mouse(Phase::move, at);
        const bool used = mouse(Phase::press, at, clicks);
        mouse(Phase::release, at, clicks);
        return used;
    }
    bool click(const Control& control) { return ui.settle(), click(middle(control)); }
    bool finger(Phase phase, Vec2 at, int index = 0) { return ui.input(TouchEvent{phase, index, at}); }
    bool key(Key key, bool shift = false, bool control = false) {
        const KeyEvent press{key, true, false, shift, control};
        ui.notice(press);
        const bool used = ui.input(press);
        ui.input(KeyEvent{key, false, false, shift, control});
        return used;
    }
    void type(std::string text) { ui.input(TextEvent{std::move(text)}); }
};

}  // namespace engine
