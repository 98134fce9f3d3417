#pragma once
// What one can do where one stands: a way in, somebody to talk to. A button over the world, which the key E presses
// too. In each frame the first who offers something has it:
//     if (near(well)) prompt.offer({.text = "Drink [E]", .take = [this] { drink(); }});
#include "game/ui/glass_button.h"
#include "game/ui/hud_layer.h"
#include "game/ui/purpose.h"
#include "game/view/moment.h"

namespace game {

class Prompt {
public:
    struct Offer {
        std::string_view text;
        std::function<void()> take;
        Purpose purpose = Purpose::plain;
        // The pixel of the screen above which it floats, where it covers nothing else. Unset: it lies near the hands.
        std::optional<engine::Vec2> over;
        engine::Vec2 least_size;  // logical pixels
        double margin = 0;        // to the edges of the screen
        bool by_key = true;       // else only by a press on the button: E has something else to do
        bool gives = false;       // something to the player: before all who don't
    };

    Prompt(engine::Ui& ui, const DesignTheme& theme);

    void offer(Offer offer);         // anew in each frame
    void say(std::string news);      // for some seconds in place of the offer: what became of it
    void update(const Moment& now);  // after all who offer
    void lay_out(const HudSpace& space);

    bool visible() const;
    bool near_hands() const { return visible() && !floats_; }  // others give way there
    bool take();                                               // what is offered; false: nothing is
    bool press_key();  // E, which strikes too: whoever comes striking takes nothing at once by mistake
    void arrive();     // in another place: whoever still presses the key doesn't go back

private:
    class Bubble;
    std::optional<engine::Rect> floating(engine::Vec2 size) const;  // nothing: there is no room
    void place();
    bool has_key() const { return !space_.touch && shown_.by_key; }

    HudLayer layer_;
    Bubble& button_;
    HudSpace space_;
    std::optional<Offer> next_;  // of this frame
    Offer shown_;
    bool floats_ = false;
    std::string news_;
    double news_left_ = 0, rests_ = 0;  // seconds; rests: the key takes nothing yet
};

}  // namespace game
