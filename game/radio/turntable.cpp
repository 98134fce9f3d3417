#include "game/radio/turntable.h"

#include "engine/canvas/shipped_pictures.h"

namespace game {
namespace {

constexpr double turn_time = 1.8;  // seconds
constexpr double narrowest = 130, largest_zoom = 2;

}  // namespace

engine::Result<TurntableArt> TurntableArt::load(const engine::Package& package) {
    const std::string folder = "ports/map-playlists-v1/";
    engine::Documents documents(package);
    TurntableArt art = documents.read(folder + "turntables-v1.json", [](const engine::JsonReader& json) {
        const std::vector<double> label = json["label"].numbers(3);
        return TurntableArt{.deck = json["deck"].vec2(),
                            .label = {label[0], label[1], label[2], label[2]},
                            .turns = static_cast<int>(json["turns"].integer()),
                            .turns_in_a_row = static_cast<int>(json["turnsInARow"].integer())};
    });
    const auto page = engine::read_texture(package, folder + "turntables-v1.png");
    if (!page) return engine::Error{page.error()};
    art.page = *page;
    return documents.done(std::move(art));
}

Turntable::Turntable(const TurntableArt& art, int side) : art_(art), side_(side) { draw_apart(); }

void Turntable::update(double dt, bool spins) {
    if (!spins) return;
    turned_ = std::fmod(turned_ + dt / turn_time, 1);
    if (std::exchange(shown_, static_cast<int>(turned_ * art_.turns)) != shown_) redraw();
}

double Turntable::zoom(double width) const { return std::min(largest_zoom, width / art_.deck.x); }
double Turntable::measure_width() const { return narrowest; }
double Turntable::measure_height(double width) const { return std::floor(zoom(width) * art_.deck.y); }

void Turntable::draw(const engine::Painter& painter) const {
    const double zoom = this->zoom(size().x), left = std::floor((size().x - zoom * art_.deck.x) / 2);
    engine::Painter pen = painter.moved({left, 0});
    const double top = side_ * art_.deck.y;
    pen.region(art_.page, {0, top, art_.deck.x, art_.deck.y}, {0, 0, zoom * art_.deck.x, zoom * art_.deck.y});
    const engine::Rect& label = art_.label;
    const int column = shown_ % art_.turns_in_a_row, row = shown_ / art_.turns_in_a_row;
    pen.region(art_.page, {art_.deck.x + column * label.width, top + row * label.height, label.width, label.height},
               {zoom * label.x, zoom * label.y, zoom * label.width, zoom * label.height});
}

}  // namespace game
