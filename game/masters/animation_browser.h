#pragma once
// Shows a game master every clip that the own character can play, on the character itself and frame by frame.
#include "engine/ui/list.h"
#include "engine/ui/slider.h"
#include "game/masters/clip_player.h"
#include "game/masters/frame_strip.h"
#include "game/ui/sheet.h"

namespace game {

class AnimationBrowser {
public:
    struct Policy {
        std::string title;
        std::vector<std::string> facings;
        std::vector<double> speeds;
        int first_speed = 0;
        double gap = 0;  // between rows

        static engine::Result<Policy> load(const engine::Package& package);
    };

    AnimationBrowser(engine::Ui& ui, const Interface& interface, const MasterGate& gate, const Avatar& avatar,
                     Policy policy);

    void open(Facing facing);  // as the screen shows the character
    void close();
    void update(double dt);
    const ClipPlayer& player() const { return player_; }

private:
    class Readout;
    void stand_aside(const Interface& interface);
    void list_clips();
    void show_clip();
    void show_moment();

    const Avatar& avatar_;
    const Policy policy_;
    ClipPlayer player_;
    engine::Owned<Sheet> sheet_;
    engine::Label* actor_;
    engine::DropDown *clips_, *facings_, *speeds_;
    engine::Button *play_, *loop_;
    engine::Slider* timeline_;
    FrameStrip* frames_;
    Readout* readout_;
    struct Shown {
        const SpriteClip* clip = nullptr;  // only compared
        double seconds = 0;
        bool plays = false, loops = false;
        friend bool operator==(const Shown&, const Shown&) = default;
    } told_;
    int revision_ = -1;                  // of the list that is shown
    const SpriteClip* shown_ = nullptr;  // only compared
};

}  // namespace game
