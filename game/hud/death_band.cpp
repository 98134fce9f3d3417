#include "game/hud/death_band.h"

#include <cmath>

#include "engine/ui/ui.h"
#include "game/view/draw_order.h"

namespace game {

using engine::Color;
using engine::Vec2;

namespace {

constexpr char policy_file[] = "ports/player-qol-v1/policy-v1.json";

constexpr double height = 204, beside = 12;
constexpr Color veil = Color::rgb(0x0b1325, 0.55f), ground = Color::rgb(0x060b0a, 0.9f);
constexpr Color shadow = Color::rgb(0x290f1c), eyebrow_ink = Color::rgb(0x85c9a7), caption_ink = Color::rgb(0xe5dedc),
                return_ink = Color::rgb(0x93b7a3);

class Veil final : public engine::Control {
    void draw(const engine::Painter& painter) const override {
        engine::Painter(painter).rect({0, 0, size().x, size().y}, veil);
    }
};

}  // namespace

engine::Result<DeathPolicy> DeathPolicy::load(const engine::Package& package) {
    return engine::read_document(package, policy_file, [](const engine::JsonReader& json) {
        const engine::JsonReader death = json["death"];
        return DeathPolicy{.eyebrow = death["eyebrow"].text(),
                           .title = death["title"].text(),
                           .caption = death["caption"].text(),
                           .back = death["returnLabel"].text(),
                           .title_color = death["titleColor"].color(),
                           .fade_delay = death["fadeDelaySeconds"].number(),
                           .fade_seconds = std::max(0.01, death["fadeSeconds"].number())};
    });
}

class DeathBand::Band final : public engine::Control {
public:
    Band(const DeathPolicy& policy, const GameFonts& fonts) : policy_(policy), fonts_(fonts) { say(policy.back); }

    void say(std::string_view back) {
        if (back_ == back) return;
        back_ = back;
        told_ = policy_.title + "\n" + policy_.caption + "\n" + back_;
        redraw();
    }
    void set_print(double scale) {
        print_ = scale;
        redraw();
    }
    std::string_view text() const override { return told_; }

protected:
    void draw(const engine::Painter& painter) const override {
        const double rim = 2;
        engine::Painter pen = painter;
        pen.rect({0, 0, size().x, size().y}, ground);
        for (const double y : {0.0, size().y - rim}) pen.rect({0, y, size().x, rim}, policy_.title_color.faded(0.7f));
        write(painter, fonts_.text, policy_.eyebrow, 12, 24, 13, eyebrow_ink);
        write(painter.transformed(engine::Transform::translation({3, 4})), fonts_.title, policy_.title, 36, 92, 76,
              shadow);
        write(painter, fonts_.title, policy_.title, 36, 92, 76, policy_.title_color);
        write(painter, fonts_.title, policy_.caption, 130, 28, 20, caption_ink);
        write(painter, fonts_.text, back_, 164, 24, 16, return_ink);
    }

private:
    // In the middle of a row of the band.
    void write(const engine::Painter& painter, const engine::FontRef& font, std::string_view words, double top,
               double room, double size, Color color) const {
        engine::Lettering letters = lettering();
        letters.font = font;
        letters.size = std::max(10.0, std::round(size * print_));
        letters.outline_width = 0;
        const double across = this->size().x - 2 * beside;
        if (const double width = letters.width(words); width > across)  // on an upright phone
            letters.size = std::floor(letters.size * across / width);
        const Vec2 free = Vec2(this->size().x, room * print_) - Vec2(letters.width(words), letters.line_height());
        letters.draw(painter, words, {std::round(free.x / 2), std::round(top * print_ + free.y / 2)}, color);
    }

    const DeathPolicy& policy_;
    const GameFonts& fonts_;
    std::string back_, told_;
    double print_ = 1;
};

DeathBand::DeathBand(engine::Ui& ui, const DesignTheme& theme, const DeathPolicy& policy)
    : ui_(ui),
      policy_(policy),
      layer_(ui.add<engine::Layer>(layer::fallen)),
      veil_(layer_->add<Veil>()),
      band_(veil_.add<Band>(policy_, theme.fonts())) {
    veil_.set_visible(false);
}

void DeathBand::say_return(std::string_view where) { band_.say(where); }

void DeathBand::update(bool fallen, double dt) {
    if (fallen != veil_.visible()) {
        veil_.set_visible(fallen);
        since_ = 0;
        if (fallen) ui_.close_windows();  // they would hide it
    } else if (fallen) {
        since_ += dt;
    }
    const double left = 1 - std::clamp((since_ - policy_.fade_delay) / policy_.fade_seconds, 0.0, 1.0);
    veil_.set_opacity(static_cast<float>(1 - left * left));
}

void DeathBand::lay_out(const HudSpace& space) {
    space_ = space;
    veil_.set_scale(space.scale);
    veil_.place({0, 0, space.size.x, space.size.y});
    place_band();
}

void DeathBand::end_above(double y) {
    if (std::exchange(ends_above_, y) != y) place_band();
}

// Its lines keep to the pixels of the window, where all else on the glass keeps to its canvas; on phones to points.
void DeathBand::place_band() {
    const HudSpace& space = space_;
    const double pixel = space.touch ? space.finger / 48 : 1 / (space.scale * ui_.view().physical_per_logical),
                 print = std::clamp(space.size.y / pixel / 720, 0.65, 1.35), high = height * print,
                 top = std::round(std::min((space.size.y - high * pixel) / 2, ends_above_ - high * pixel));
    band_.set_print(print);
    band_.set_scale(pixel);
    band_.set_visible(top >= 0);
    band_.place({0, top, space.size.x / pixel, high});
}

}  // namespace game
