#include "game/social/chat.h"

#include <algorithm>

#include "game/ui/purpose.h"

namespace game {

using engine::Rect;

namespace {

constexpr char policy_file[] = "ports/general-chat-v1/policy-v1.json";
constexpr char kept[] = "Reconnecting… your message is kept.", unsent[] = "Message was not sent. Try again.";
constexpr double waking_seconds = 0.16;
constexpr float asleep = 0.42f;                  // how much of the button is seen then
constexpr double gap = 8, least_preview = 160;   // logical pixels
constexpr double beside = 242;                   // left free on each side of a wide screen
constexpr int open_rows = 4, open_letters = 40;  // at least, of what was said
constexpr double fingers_high = 5.2, fingers_wide = 10;
constexpr double fingers_typing = 15;  // wide: the keyboard covers what else one would reach for

}  // namespace

engine::Result<ChatPolicy> ChatPolicy::load(const engine::Package& package) {
    return engine::read_document(package, policy_file, [](const engine::JsonReader& json) {
        const auto count = [&](const char* key) { return static_cast<std::size_t>(json[key].integer()); };
        return ChatPolicy{.table = json["table"].text(),
                          .reducer = json["reducer"].text(),
                          .longest = count("maxCharacters"),
                          .kept = count("historyRows"),
                          .preview_rows = static_cast<int>(json["previewRows"].integer()),
                          .wake_seconds = json["wakeSeconds"].number(),
                          .fade_seconds = json["fadeSeconds"].number(),
                          .width = json["width"].number(),
                          .open_height = json["expandedHeight"].number(),
                          .preview_height = json["previewHeight"].number(),
                          .below = json["bottomInset"].number(),
                          .above_keyboard = json["keyboardGap"].number(),
                          .button = {json["buttonWidth"].number(), json["buttonHeight"].number()}};
    });
}

Chat::Chat(engine::Services& services, const Interface& interface, ChatPolicy policy, WorldLink world,
           const Company& company)
    : services_(services),
      interface_(interface),
      policy_(std::move(policy)),
      world_(world),
      company_(company),
      layer_(services.ui),
      preview_(layer_.canvas().add<ChatPreview>(policy_.preview_rows)),
      button_(layer_.canvas().add<GlassButton>(interface.theme, "Chat", [this] { open_ ? close() : open(); })),
      pane_(layer_.canvas().add<ChatPane>(
          interface, [this] { send(); }, [this] { close(); })) {
    const Palette& colors = interface.theme.palette();
    channels_.push_back({"General", policy_.reducer, "Say hello to the world.", colors.green_ink,
                         ChatLog(policy_.table, policy_.kept)});
    channels_.push_back({"Party", "send_party_chat_v1", "Only your party can read this channel.", colors.pink_ink,
                         ChatLog("party_chat_v1", policy_.kept)});
    for (Channel& each : channels_) {
        each.tab = &pane_.tabs.add_tab(each.name);
        each.tab->restyle().text_pressed = each.color;  // of the chosen one
        each.tab->set_focusable(false);
    }
    pane_.tabs.on_pick = [this](int chosen) { choose(chosen); };
    pane_.field.set_max_length(policy_.longest);
    pane_.set_visible(false);

    preview_.set_visible(false);
    preview_.restyle().outline = colors.edge;
    preview_.restyle().outline_width = 2;
    set_picture(button_, "chat");
    button_.set_accessible_name("General chat");
    button_.set_tooltip("Chat [Enter] · General / Party");

    heard_.push_back(world.status_changed().connect([this](const auto&) { follow_connection(); }));
    heard_.push_back(world.command_error().connect([this](const Refusal& refusal) {
        if (refusal.call == channel().reducer) finish(false, refusal.text);
    }));
    heard_.push_back(world.command_completed().connect([this](const std::string& reducer, bool succeeded) {
        if (reducer == channel().reducer) finish(succeeded, unsent);
    }));
    name_field();
    show_tabs();
}

// ---- What was said

void Chat::read(const Tables& tables) {
    if (!world_.ready()) return;  // what was said isn't there yet, and would be news
    for (Channel& each : channels_) {
        if (&each == &channels_[party] && !world_.party_supported()) continue;
        const ChatLog::News news = each.log.read(tables);
        if (news.spoken) wake();
        if (news.spoken && &each != &channel()) each.unread = true;
        if (news.changed || news.spoken) show_lines();
    }
    if (company_.members().empty()) end_party();
    show_tabs();
}

// What was said there last can't be read any more.
void Chat::end_party() {
    if (std::exchange(channels_[party].unread, false)) show_lines();
    if (channel_ != party || !sending_.empty()) return;
    choose(general);
    pane_.say("Your party has ended. Everybody reads this channel.");
}

void Chat::choose(int chosen) {
    if (chosen == channel_ || !sending_.empty()) return;
    channel_ = chosen;
    channel().unread = false;
    if (chosen == general) pane_.field.set_text("");  // a line for the party never goes to everybody
    name_field();
    show_lines();
    show_tabs();
    if (open_) pane_.field.grab_focus();
}

void Chat::name_field() {
    pane_.field.set_placeholder("Message " + channel().name + "...");
    pane_.field.set_accessible_name("Message " + channel().name);
}

void Chat::show_tabs() {
    const bool in_party = !company_.members().empty(), free = sending_.empty();
    pane_.tabs.select(channel_);
    channels_[general].tab->set_enabled(free);
    channels_[party].tab->set_enabled(free && in_party && world_.party_supported());
    channels_[party].tab->set_tooltip(in_party ? "Private chat for your party of 3"
                                               : "Private chat for your party. Form one: Menu, Party");
}

void Chat::show_lines() {
    const auto color_of = [this](const std::string& name) {
        const bool friendly = channel_ == party || std::ranges::count(company_.party(), name) > 0;
        return channels_[friendly ? party : general].color;
    };
    const std::vector<ChatLine>& lines = channel().log.lines();
    if (open_) {
        std::vector<engine::TextRun> runs;
        for (const ChatLine& line : lines) {
            if (!runs.empty()) runs.push_back({"\n"});
            runs.push_back({shown_line(line.name) + ":", false, color_of(line.name)});
            runs.push_back({" " + shown_line(line.text)});
        }
        if (runs.empty()) runs.push_back({channel().nobody_spoke, false, interface_.theme.palette().muted});
        pane_.show(std::move(runs));
    }
    std::vector<ChatPreview::Line> last;
    for (std::size_t i = lines.size() - std::min(lines.size(), std::size_t(policy_.preview_rows)); i < lines.size();
         ++i)
        last.push_back({shown_line(lines[i].name), shown_line(lines[i].text), color_of(lines[i].name)});
    for (const Channel& each : channels_)
        if (each.unread) last.push_back({"", "New in " + each.name, each.color});
    preview_.show(std::move(last));
}

// ---- On the screen

void Chat::update(double dt, bool prompted) {
    const bool awake = awake_ > 0;
    if (!prompted) awake_ = std::max(0.0, awake_ - dt);
    light_ = awake ? std::min(1.0, light_ + dt / waking_seconds) : std::max(0.0, light_ - dt / policy_.fade_seconds);
    preview_.set_visible(light_ > 0 && !prompted && !open_);
    preview_.set_opacity(static_cast<float>(light_));
    button_.set_opacity(awake || open_ ? 1 : static_cast<float>(asleep + (1 - asleep) * light_));
}

void Chat::open() {
    open_ = true;
    awake_ = 0;
    channel().unread = false;
    button_.set_text("Close");
    pane_.set_visible(true);
    follow_connection();
    show_lines();
    place();
    pane_.field.grab_focus();
}

void Chat::close() {
    if (!std::exchange(open_, false)) return;
    pane_.set_visible(false);
    button_.set_text("Chat");
    place();
    light_ = 1;
    wake();
    show_lines();
}

bool Chat::key(const engine::KeyEvent& event) {
    if (!open_) return false;
    if (event.key != engine::Key::escape) {
        if (!services_.ui.focus()) pane_.field.grab_focus();  // one writes on, wherever one has clicked
        return false;
    }
    close();
    return true;
}

void Chat::lay_out(const HudSpace& space) {
    space_ = space;
    layer_.lay_out(space);
    preview_.restyle().font_size = letters();
    button_.restyle().font_size = space.touch ? space.letters : 18;  // as all signs on the glass
    button_.set_icon_above(space.touch);
    pane_.fit(space);
    place();
}

void Chat::place() {
    const engine::Vec2 size = space_.size;
    const double left = space_.safe_area.left, right = space_.safe_area.right,
                 bottom = size.y - space_.safe_area.bottom;
    const bool upright = space_.upright();

    const double label = std::max(policy_.button.x, button_.least_width()),
                 middle = std::min((size.x - label) / 2, space_.cell(0, 1).x - gap - label);  // beside the skills
    Rect button{middle, bottom - policy_.below - policy_.button.y, label, policy_.button.y};
    if (space_.touch) button = space_.cell(-1, 1);
    button_.place(button);
    button_.set_visible(!open_ || !space_.touch);  // there the pane has a cross

    const double rows = std::max(policy_.preview_height, policy_.preview_rows * 1.3 * letters());
    const double wide =
        size.x < 760 ? size.x - 24 : std::min(policy_.width, std::max(least_preview, size.x - 2 * beside));
    const double words = upright ? space_.hands_top() - gap : button.y - gap;
    if (upright && space_.touch) {  // above the stick, beside what the other hand uses
        const double margin = space_.plate().x;
        preview_.place({margin, space_.stick_center().y - space_.stick_radius() - gap - rows,
                        space_.turn_strip().x - gap - margin, rows});
        top_ = size.y - words;
    } else if (space_.touch) {  // beside the stick: in the middle one fights
        const double start = space_.stick_center().x + space_.stick_radius() + 2 * gap;
        preview_.place({start, button.bottom() - rows, (size.x - button.width) / 2 - gap - start, rows});
        top_ = size.y - words;
    } else {  // from the stick to the skills, so that most of what is said fits on one line
        const double start = upright ? (size.x - wide) / 2 : space_.stick_center().x + space_.stick_radius() + gap,
                     end = upright ? start + wide : std::max(start + least_preview, space_.cell(0, 1).x - gap);
        preview_.place({start, words - rows, end - start, rows});
        top_ = size.y - words + rows + gap;
    }
    const bool centered = !upright && !space_.touch;
    preview_.set_middle(centered ? std::optional(size.x / 2 - preview_.rect().x) : std::nullopt);

    const double keyboard = interface_.display.keyboard_height() / space_.scale;
    const engine::Vec2 least = pane_.size_with(open_rows, open_letters);
    double width = std::max(wide, std::min(least.x, size.x - 2 * beside)),
           height = std::max(policy_.open_height, least.y), below = button.y - gap;
    if (space_.touch) {
        width =
            std::min((keyboard > 0 ? fingers_typing : fingers_wide) * space_.finger, size.x - left - right - 2 * gap);
        below = keyboard > 0 ? size.y - keyboard - policy_.above_keyboard : bottom - gap;
        height = std::min(fingers_high * space_.finger, below - space_.safe_area.top - gap);
    }
    pane_.place({left + (size.x - left - right - width) / 2, std::max(gap, below - height), width, height});
}

// ---- What one says

void Chat::send() {
    std::string line = cleaned_line(pane_.field.text());
    if (!sending_.empty() || line.empty()) return;
    if (!world_.ready()) return pane_.say(kept);
    if (!world_.knows(channel().reducer))
        return pane_.say(channel().name + " chat is unavailable. Your message is kept.");
    sending_ = std::move(line);
    pane_.field.set_read_only(true);
    pane_.send.set_enabled(false);
    pane_.say("Sending…");
    show_tabs();
    if (world_.call_reducer(channel().reducer, {{"text", std::string_view(sending_)}}) < 0) finish(false, unsent);
}

// Where sending itself breaks the connection, two tell of it: the first has put the line back.
void Chat::finish(bool sent, const std::string& problem) {
    if (sending_.empty()) return;
    const std::string line = std::exchange(sending_, {});
    pane_.field.set_read_only(false);
    pane_.send.set_enabled(world_.ready());
    pane_.field.set_text(sent ? "" : line);
    pane_.say(sent ? "" : problem);
    show_tabs();
    if (sent)
        close();
    else if (open_)
        pane_.field.grab_focus();
}

void Chat::follow_connection() {
    const bool ready = world_.ready();
    if (!ready) {
        for (Channel& each : channels_) each.log.forget();
        finish(false, "Connection lost. Your message is kept; retry to send.");
        pane_.say(kept);
    } else if (sending_.empty()) {
        pane_.say(space_.touch ? "" : "Enter to send · Esc to return");
    }
    pane_.send.set_enabled(ready && sending_.empty());
    show_tabs();
}

}  // namespace game
