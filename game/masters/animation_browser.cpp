/*
 * Builds a sheet of controls around a clip player and keeps the two in step. The controls only
 * give orders to the player; what they show is read back from it in update, which runs the player
 * and then refreshes as little as it can. A new revision lists the clips again, another clip
 * refreshes the choices and the frame strip, and a new moment only the timeline, buttons and
 * words. Each of these steps ends with the smaller one, so a new list refreshes everything below
 * it.
 */
#include "game/masters/animation_browser.h"

#include "engine/ui/ui.h"
#include "game/ui/labels.h"

namespace game {

using engine::ListItem;

namespace {

// The size before the push is the new item's id, so ids count from 0 and the third value gets 2.
// The callbacks use them as indices into the same values.
template <class Values, class Text>
std::vector<ListItem> items_of(const Values& values, const Text& text) {
    std::vector<ListItem> items;
    for (const auto& value : values) items.push_back({text(value), static_cast<int>(items.size())});
    return items;
}

}  // namespace

// Words that change all the time, without a new layout.
class AnimationBrowser::Readout final : public engine::Control {
public:
    Readout() : Control(engine::Kind::label) { draw_apart(); }
    void set_text(std::string text) {
        // The same words again cost no drawing.
        if (text == text_) return;
        text_ = std::move(text);
        redraw();
    }
    std::string_view text() const override { return text_; }

private:
    double measure_width() const override { return 0; }
    // Always two lines, whatever the text: its size can't depend on words that change without a
    // layout. The text of show_moment has one line break and fills both if neither half wraps.
    double measure_height(double) const override { return 2 * std::ceil(lettering().line_height()); }
    void draw(const engine::Painter& painter) const override {
        const engine::Lettering letters = lettering();
        double y = 0;
        // The lines are broken anew at each drawing, by the width that the control has then.
        for (const std::string& line : letters.wrap(text_, size().x)) {
            letters.draw(painter, line, {0, y}, look(&engine::Look::text));
            y += std::ceil(letters.line_height());
        }
    }
    std::string text_;
};

engine::Result<AnimationBrowser::Policy> AnimationBrowser::Policy::load(const engine::Package& package) {
    return engine::read_document(package, "ports/gear-cards-eight-v1/animation-browser-policy-v1.json",
                                 [](const engine::JsonReader& read) {
                                     Policy policy{.title = read["title"].text(),
                                                   .facings = read["facings"].texts(),
                                                   .first_speed = static_cast<int>(read["defaultSpeedIndex"].integer()),
                                                   .gap = read["presentation"]["gap"].number()};
                                     for (const engine::JsonReader& speed : read["speeds"].items())
                                         policy.speeds.push_back(speed.number());
                                     // Each name is turned into a facing and back. One that
                                     // doesn't come back the same is unknown and is refused here,
                                     // so the callbacks need not check it.
                                     for (const std::string& facing : policy.facings)
                                         if (facing_name(facing_by_name(facing)) != facing)
                                             read["facings"].refuse("names no facing");
                                     return policy;
                                 });
}

// The policy is moved into its member first, and the player and the sheet read it from there, as
// the parameter is empty by then. This rests on the order in which the header declares the
// members.
AnimationBrowser::AnimationBrowser(engine::Ui& ui, const Interface& interface, const MasterGate& gate,
                                   const Avatar& avatar, Policy policy)
    : avatar_(avatar),
      policy_(std::move(policy)),
      player_(gate, avatar, policy_.facings),
      sheet_(ui.add<Sheet>(interface, SheetForm{.title = policy_.title,
                                                .icon = "character",
                                                .width = 440,
                                                .closer = "Return to gameplay",
                                                .closer_for = Purpose::plain,
                                                .short_closer = "Return",
                                                .modal = false,
                                                .master = true,
                                                .corner = {0, 0},
                                                .apart = {16, 50}})) {
    // The sheet's own closer takes the same way as close(), so the player is closed along with it.
    sheet_->on_close_request = [this] { close(); };
    engine::Column& body = sheet_->body();
    body.set_gap(policy_.gap);
    constexpr Sheet::Columns pair{.upright = 2, .sideways = 1, .desktop = 2};
    // Makes a list that is empty at first, with nothing selected. A choice hands on the item's id,
    // which is its index.
    const auto list = [](engine::Control& into, const char* name, std::function<void(int)> pick) {
        auto& choices = into.add<engine::DropDown>(std::vector<ListItem>(), -1,
                                                   [pick = std::move(pick)](const ListItem& item) { pick(item.id); });
        choices.set_accessible_name(name);
        choices.expand({1, 0});
        return &choices;
    };
    const auto button = [](engine::Control& into, const char* name, const char* icon, std::function<void()> press) {
        auto& made = into.add<engine::Button>(name, std::move(press));
        set_picture(made, icon);
        made.expand({1, 0});
        return &made;
    };
    actor_ = &add_words(body, "", Tone::quiet);
    auto& what = sheet_->add_grid(pair);
    // The index counts in the player's names as list_clips last listed them, so the list has to be
    // filled again whenever they change.
    clips_ = list(what, "Clip", [this](int clip) { player_.select(player_.names()[static_cast<std::size_t>(clip)]); });
    facings_ = list(what, "Facing", [this](int facing) {
        player_.look(facing_by_name(policy_.facings[static_cast<std::size_t>(facing)]));
    });
    auto& buttons = sheet_->add_grid({.upright = 3, .sideways = 2, .desktop = 3});
    // The caption and picture are only a beginning; show_moment swaps them as the player runs or
    // stands.
    play_ = button(buttons, "Pause", "pause", [this] { player_.set_playing(!player_.playing()); });
    button(buttons, "Replay", "replay", [this] { player_.replay(); });
    loop_ = &buttons.add<engine::CheckBox>("Loop", true, [this](bool loops) { player_.set_looping(loops); });
    auto& when = sheet_->add_grid(pair);
    speeds_ =
        list(when, "Speed", [this](int speed) { player_.set_speed(policy_.speeds[static_cast<std::size_t>(speed)]); });
    constexpr double step = 0.001;
    // The end of 1 holds until show_clip sets the clip's duration. One step is a millisecond.
    timeline_ = &when.add<engine::Slider>(0, 1, step, 0, [this](double seconds) { player_.seek(seconds); });
    timeline_->set_accessible_name("Timeline");
    timeline_->expand({1, 0});
    timeline_->draw_apart();
    auto& row = body.add<engine::ScrollArea>();
    row.set_strip(true);
    frames_ = &row.content().add<FrameStrip>(interface, [this](double seconds) { player_.seek(seconds); });
    readout_ = &body.add<Readout>();
    add_words(body, "Local preview · no skill cast", Tone::quiet);

    // Facings and speeds come from the policy and never change, so they are filled once. The clips
    // wait for list_clips.
    facings_->set_items(items_of(policy_.facings, in_words), 0);
    speeds_->set_items(items_of(policy_.speeds, [](double speed) { return fmt::format("{}× speed", speed); }),
                       policy_.first_speed);
    // The interface is held by reference and must live as long as the sheet can call this.
    sheet_->on_fit = [this, &interface] { stand_aside(interface); };
}

// The character that it moves stays in sight: at its right, on phones below it or at its left.
void AnimationBrowser::stand_aside(const Interface& interface) {
    const engine::Vec2 view = interface.display.size();
    const double point = interface.theme.points(1);
    switch (sheet_->shape()) {
        case Sheet::Shape::desktop:
            return sheet_->leave_free({});
        case Sheet::Shape::upright:
            // Dividing by the size of a point turns the share of the view into points: of a view
            // 800 high, with 2 to a point, 328 stay free, which is 164 points.
            return sheet_->leave_free({.bottom = std::floor(view.y * 0.41 / point)});
        case Sheet::Shape::sideways:
            return sheet_->leave_free({.left = std::floor(view.x * 0.54 / point)});
    }
}

void AnimationBrowser::open(Facing facing) {
    // If the player refuses, the sheet stays as it is. Otherwise the lists are filled before it
    // appears.
    if (!player_.open(facing)) return;
    list_clips();
    sheet_->open();
}

void AnimationBrowser::close() {
    player_.close();
    shown_ = nullptr;
    sheet_->hide();
}

void AnimationBrowser::update(double dt) {
    if (!player_.active()) return;
    player_.tick(dt);
    // The tick may have ended the player's activity by itself. Closing then also hides the sheet,
    // and nothing below reads a clip.
    if (!player_.active()) return close();  // no game master any more
    // The list goes first, because show_clip looks up its selection in the names. It also sets
    // shown_, so the next check then finds nothing to do.
    if (revision_ != player_.revision()) list_clips();
    if (shown_ != player_.clip()) show_clip();
    show_moment();
}

void AnimationBrowser::list_clips() {
    revision_ = player_.revision();
    clips_->set_items(items_of(player_.names(), [](const std::string& name) { return name; }));
    actor_->set_text(fmt::format("Controlled actor · {} · {}", in_words(avatar_.look()->family),
                                 counted(std::ssize(player_.names()), "clip")));
    // The new items need their selection set again, even if the clip is still the same.
    show_clip();
}

void AnimationBrowser::show_clip() {
    shown_ = player_.clip();
    // For a value that isn't in the list this gives the list's length, one past the last index.
    const auto place_of = [](const auto& list, std::string_view value) {
        return static_cast<int>(std::ranges::find(list, value) - list.begin());
    };
    clips_->select(place_of(player_.names(), player_.selected()));
    facings_->select(place_of(policy_.facings, facing_name(player_.facing())));
    frames_->show(avatar_, player_.selected(), player_.facing(), shown_);
    // The range is set before show_moment moves the slider, so a time of 1.4 seconds doesn't meet
    // the end of a shorter clip.
    if (shown_) timeline_->set_end(shown_->duration);
    show_moment();
}

void AnimationBrowser::show_moment() {
    const double seconds = player_.seconds();
    // Holds what the words and controls below depend on. While it stays equal, as in a paused
    // clip, nothing is touched.
    const Shown now{shown_, seconds, player_.playing(), player_.looping()};
    if (!shown_ || now == told_) return;
    told_ = now;
    timeline_->set_value(seconds);
    if (const char* const next = player_.playing() ? "Pause" : "Play"; play_->text() != next) {
        set_picture(*play_, player_.playing() ? "pause" : "play");
        play_->set_text(next);
    }
    if (loop_->on() != player_.looping()) loop_->set_on(player_.looping());
    // The strip marks the frame at the pose's own time, while the slider and the words use the
    // player's seconds.
    frames_->mark(shown_->frame_at(player_.pose()->seconds));
    // The duration is rounded to thousandths and the moment to hundredths, so 1.23456 reads 1.235
    // and 1.23. A clip without a source goes by its selected name.
    readout_->set_text(fmt::format("{}\n{}s · {} · {}s", shown_->source.empty() ? player_.selected() : shown_->source,
                                   std::round(shown_->duration * 1000) / 1000,
                                   counted(std::ssize(shown_->frames), "frame"), std::round(seconds * 100) / 100));
}

}  // namespace game
