#pragma once
// Talk with everybody, or with one's party. It keeps out of the way: the last lines appear when somebody speaks, and
// fade. What one writes is sent once, and never lost when that fails.
#include "game/net/world_link.h"
#include "game/social/chat_log.h"
#include "game/social/chat_pane.h"
#include "game/social/chat_preview.h"
#include "game/social/company.h"
#include "game/ui/glass_button.h"
#include "game/ui/hud_layer.h"

namespace game {

struct ChatPolicy {
    std::string table, reducer;  // of the channel that everybody reads
    std::size_t longest = 0;     // characters of a line
    std::size_t kept = 0;        // lines
    int preview_rows = 0;
    double wake_seconds = 0, fade_seconds = 0;
    double width = 0, open_height = 0, preview_height = 0;  // logical pixels, as all that follow
    double below = 0, above_keyboard = 0;                   // distance from the edge, and from a keyboard on the screen
    engine::Vec2 button;

    static engine::Result<ChatPolicy> load(const engine::Package& package);
};

class Chat {
public:
    Chat(engine::Services& services, const Interface& interface, ChatPolicy policy, WorldLink world,
         const Company& company);

    void read(const Tables& tables);  // after the company has read them
    // `prompted`: the game asks for something at the lower middle of the screen, and the last lines wait.
    void update(double dt, bool prompted);
    void lay_out(const HudSpace& space);
    double top() const { return top_; }  // how far its last lines reach up from the lower edge

    void open();
    void close();
    bool is_open() const { return open_; }
    double open_top() const { return open_ ? pane_.rect().y : space_.size.y; }  // logical pixels from the upper edge
    bool covers_news() const { return open_ && space_.touch; }  // where a keyboard takes half of the screen
    bool key(const engine::KeyEvent& event);                    // Escape closes it

private:
    struct Channel {
        std::string name, reducer, nobody_spoke;
        engine::Color color;
        ChatLog log;
        engine::Button* tab = nullptr;
        bool unread = false;
    };
    static constexpr int general = 0, party = 1;

    Channel& channel() { return channels_[static_cast<std::size_t>(channel_)]; }
    void choose(int channel);  // also empties the field
    void end_party();
    void name_field();
    void show_tabs();
    void show_lines();
    void wake() { awake_ = policy_.wake_seconds; }
    void place();
    double letters() const {  // small ones where there is little room beside the stick
        return space_.touch && space_.upright() ? space_.letters : interface_.theme.body_font() / space_.scale;
    }

    void send();
    void finish(bool sent, const std::string& problem);
    void follow_connection();

    engine::Services& services_;
    const Interface& interface_;
    const ChatPolicy policy_;
    const WorldLink world_;
    const Company& company_;
    std::vector<Channel> channels_;
    int channel_ = general;

    HudSpace space_;
    HudLayer layer_;
    ChatPreview& preview_;
    GlassButton& button_;
    ChatPane& pane_;
    bool open_ = false;
    double awake_ = 0;  // seconds left
    double light_ = 0;  // of the preview
    double top_ = 0;

    std::string sending_;  // the line that the world has yet to answer; mostly none
    engine::Connections heard_;
};

}  // namespace game
