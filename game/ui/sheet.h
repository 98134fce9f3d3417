#pragma once
// A dialog of the game. Whoever opens one says only its content: where it stands, how large it is and how one leaves it
// is the same for all. On a desktop it stands in the middle. Upright phones let it grow from the lower edge, sideways
// ones at the right with its buttons in a rail, where a thumb reaches them.
//     sheet_ = ui.add<Sheet>(interface, SheetForm{.title = "Sound", .icon = "sound"});
//     sheet_->body().add<engine::Slider>(0, 1, 0.01, volume, change);
//     sheet_->add_button("Restore defaults", [this] { restore(); });
//     sheet_->open();
#include "engine/ui/picture.h"
#include "engine/ui/scroll_area.h"
#include "game/ui/interface.h"
#include "game/ui/purpose.h"

namespace game {

// Lengths are in points: 48 of them are what a finger meets, on every device.
struct SheetForm {
    std::string title;
    std::string below = {};        // a smaller line under the title, where there is room
    std::string icon = {};         // its role
    double width = 480;            // of the content, where the screen has room for more
    double phone_width = 0;        // the same on phones, at least this on tablets; 0: no other
    bool leads = false;            // the next is what one mostly wants: see lead_out()
    std::string closer = "Close";  // the last button, which closes it; empty: only the cross does
    Purpose closer_for = Purpose::close;
    std::string short_closer = {};  // the same in the rail of a phone; empty: no other
    bool modal = true;
    bool master = false;  // for game masters alone: violet, with a hatched head
    bool fills = false;   // as high as the screen allows
    double share = 1;     // of the height of an upright screen, at most
    engine::Vec2 corner{0.5, 0.5},
        apart;  // where it stands in a window: {1, 0} is at the upper right, so far from there
};

class Sheet final : public engine::Window {
public:
    Sheet(const Interface& interface, SheetForm form);

    void open();  // on_close_request is called in place of hiding it, as for every window
    void set_title(std::string title) { title_->set_text(std::move(title)); }
    void set_title(std::string title, engine::Color ink) { set_title(std::move(title)), set_ink(*title_, ink); }

    engine::Column& body() const { return *body_; }  // scrolls what doesn't fit
    engine::Label& line() const { return *line_; }   // one for news, above the body; hidden while it is empty
    void say(std::string text, Tone tone = Tone::news) { game::say(*line_, std::move(text), tone); }
    engine::ScrollArea& area() const { return *area_; }
    engine::Column& aside() const { return *aside_; }  // stays while that scrolls: above it, or sideways at its left
    // Before the one that closes it. `brief`: its words on a phone, in the rail or beside two others.
    engine::Button& add_button(std::string text, std::function<void()> on_press, std::string brief = {});
    // What one mostly wants now glows and has the focus, unless the player has led that elsewhere. Never what destroys,
    // pays or leaves.
    void lead_with(engine::Button& button);
    void lead_out() { lead_with(*buttons_.back()); }  // to close it: there is nothing more to do
    bool leads() const { return leading_ && leading_->visible(); }

    // Cells side by side in the body, or in a part of it: so many in a row, or fewer where their words need the room.
    struct Columns {
        int upright = 1, sideways = 2, desktop = 1;
    };
    engine::Grid& add_grid(Columns columns) { return add_grid(columns, *body_); }
    engine::Grid& add_grid(Columns columns, engine::Control& part);

    enum class Shape { desktop, upright, sideways };  // the first on tablets too, the second in narrow windows
    Shape shape() const { return shape_; }
    void set_width(double points);                 // of the content, as in its form…
    double stretch() const;                        // …times this, where letters are larger than meant: in low windows
    std::function<void()> on_fit;                  // for content that has to differ
    void leave_free(const engine::Insets& edges);  // of the screen, in points
    void leave_hands_free();                       // the cells under the right hand; to be called in on_fit
    engine::Rect free_view() const;  // the screen without it, where it covers the middle: on phones, while it is open

protected:
    double measure_width() const override { return 0; }
    double measure_height(double width) const override;
    void arrange() override;
    void draw(const engine::Painter& painter) const override;

private:
    void fit();
    void find_place();
    void fit_head();
    void fit_buttons();
    void shape_button(engine::Button& button) const;
    engine::Button& make_button(std::string text, std::function<void()> on_press);
    std::vector<engine::Button*> seen_buttons() const;  // the buttons that are to be seen
    engine::Insets around_body() const;
    struct Parts {
        engine::Rect line, aside, area;
    };
    Parts parts(double width) const;  // below each other from 0; the area as high as its content
    double rail_tile() const;         // how high a button of the rail is
    double pad() const { return shape_ == Shape::desktop ? 20 : 12; }
    double points(double length) const { return interface_.theme.points(length); }

    const Interface& interface_;
    SheetForm form_;
    Shape shape_ = Shape::desktop;
    engine::Insets free_;           // edges of the screen that it leaves free
    double across_ = 0, most_ = 0;  // its width, and its height at most

    engine::Picture* icon_;
    engine::Label *title_, *below_, *line_;
    engine::ScrollArea *area_, *side_;
    engine::Column *aside_, *body_;
    std::vector<engine::Button*> buttons_;  // the one that closes it is the last
    struct Wording {
        engine::Button* button;
        std::string usual, brief;
    };
    std::vector<Wording> wordings_;
    engine::Button* cross_;
    engine::Handle<engine::Button> leading_;
    std::vector<std::pair<engine::Handle<engine::Grid>, Columns>> grids_;
    engine::Connection resized_;
};

}  // namespace game
