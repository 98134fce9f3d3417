#pragma once
// Where one reads and writes: the channels as tabs, what was said, and a line of one's own. On a phone it has a cross,
// and held sideways the tabs stand beside the lines, as the keyboard leaves little height.
#include "engine/ui/document.h"
#include "engine/ui/scroll_area.h"
#include "engine/ui/tabs.h"
#include "engine/ui/text_field.h"
#include "game/ui/glass_pane.h"
#include "game/ui/hud_space.h"
#include "game/ui/interface.h"

namespace game {

class ChatPane final : public GlassPane {
public:
    ChatPane(const Interface& interface, const std::function<void()>& on_send, std::function<void()> close);

    void fit(const HudSpace& space);
    void show(std::vector<engine::TextRun> lines);  // scrolled to the last one
    void say(std::string notice);
    engine::Vec2 size_with(int lines, int letters) const;  // so that so many are seen, of so many letters

    engine::Tabs& tabs;
    engine::LineEdit& field;
    engine::Button& send;

protected:
    void arrange() override;

private:
    double head() const;  // height of the tabs above the lines
    const Interface& interface_;
    HudSpace space_;
    engine::ScrollArea& area_;
    engine::Document& lines_;
    engine::Label& notice_;
    engine::Button& cross_;
};

}  // namespace game
