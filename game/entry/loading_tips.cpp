#include "game/entry/loading_tips.h"

#include <fmt/format.h>

#include "engine/ui/ui.h"

namespace game {
namespace {

constexpr double rotate_seconds = 7;

// A tip names only what is there. {} are the keys that walk.
struct Tip {
    const char *text, *by_finger = text;
};
constexpr std::array tips{
    Tip{"Move with {}, arrow keys, or the bottom-left joystick.", "Walk with the stick. Push it all the way to run."},
    Tip{"Drag the turn strip to rotate your view."},
    Tip{"No need to aim. Strike turns you to the nearest slime."},
    Tip{"Bankai needs the Pump Tamrik. Check your equipped weapon before transforming."},
    Tip{"Menu > Skills lets you drag a skill onto a slot, or click the skill and then its slot.",
        "Menu > Skills lets you drag a skill onto a slot, or tap the skill and then its slot."},
    Tip{"Assign a keyboard key to a skill, or choose Touch only for an on-screen button."},
    Tip{"Two kinds of potion fit under your portrait. Slimes drop more."},
    Tip{"Click an inventory card to inspect it. Close its details with X or by clicking outside.",
        "Tap an inventory card to inspect it. Close its details with X or by tapping outside."},
    Tip{"Use Newest in Inventory to jump to your most recently collected cards."},
    Tip{"For fewer rendered pixels, open Menu > Graphics and try 75% or 50% quality."},
};

void set_size(engine::Label& label, double size) {  // only on a change: it asks for another layout
    if (!label.own_look() || label.own_look()->font_size != size) label.restyle().font_size = size;
}

}  // namespace

int LoadingTips::any_tip(engine::Random& random) { return int(random.integer(0, int(tips.size()) - 1)); }

LoadingTips::LoadingTips(std::string phase_text, int first_tip, const DesignTheme& theme)
    : theme_(theme), tip_index_(first_tip % int(tips.size())) {
    fill();
    phase_ = &add<engine::Label>(std::move(phase_text));
    phase_->set_wrap(true);
    caption_ = &add<engine::Label>("TIP");
    for (engine::Label* label : {phase_, caption_}) label->restyle().outline_width = 2;
    set_tone(*caption_, Tone::heading);
    box_ = &add<engine::Panel>();
    box_->set_pointer_use(engine::PointerUse::ignore);
    tip_ = &box_->add<engine::Label>();
    tip_->set_wrap(true);
    show_tip(theme.mobile());
}

void LoadingTips::show_tip(bool by_finger) {
    const Tip& tip = tips[std::size_t(tip_index_)];
    tip_->set_text(by_finger ? tip.by_finger : fmt::format(fmt::runtime(tip.text), theme_.walking_keys()));
}

void LoadingTips::arrange() {
    const bool compact = size().x < 600;
    const double margin = compact ? 20 : 36, width = std::min(920.0, size().x - 2 * margin),
                 left = (size().x - width) / 2, height = compact ? 112 : 86, top = size().y - margin - height;
    set_size(*tip_, compact ? 17 : theme_.mobile() ? 26 : 22);
    set_size(*caption_, compact ? 14 : theme_.mobile() ? 22 : 16);
    set_size(*phase_, compact ? 15 : theme_.mobile() ? 26 : 18);
    give(*box_, {left, top, width, height});
    give(*caption_, {left, top - 28, width, 24});
    give(*phase_, {left, top - 76, width, 44});
}

void LoadingTips::update(double seconds) {
    elapsed_ += std::max(0.0, seconds);
    if (elapsed_ >= rotate_seconds) {
        elapsed_ = std::fmod(elapsed_, rotate_seconds);  // one tip at most, however long the frame was
        tip_index_ = (tip_index_ + 1) % int(tips.size());
    }
    show_tip(ui()->by_finger());
}

}  // namespace game
