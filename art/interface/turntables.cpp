// The radio's two decks. Only the label of a record turns: the light on its grooves lies still.
#include "art/core/files.h"
#include "art/core/numbers.h"
#include "art/interface/colours.h"
#include "art/interface/interface.h"

namespace art {
namespace {

constexpr int width = 130, height = 118;  // of a deck
constexpr int label = 32, turns = 24, in_a_row = 12;
constexpr double middle_x = 57, middle_y = height / 2.0, radius = 50;

struct Place {
    double x, y;
};

struct Deck {
    Picture& art;
    Ramp ramp;

    void shape(Place from, Place to, double wide, std::uint32_t colour) {  // a line with round ends
        const double along_x = to.x - from.x, along_y = to.y - from.y;
        const double length = std::max(1e-9, along_x * along_x + along_y * along_y);
        for (int y = 0; y < art.height; y++)
            for (int x = 0; x < art.width; x++) {
                const double u = x + 0.5 - from.x, v = y + 0.5 - from.y;
                const double t = std::clamp((u * along_x + v * along_y) / length, 0.0, 1.0);
                const double off_x = u - t * along_x, off_y = v - t * along_y;
                if (off_x * off_x + off_y * off_y <= wide * wide / 4) art.at(x, y) = colour;
            }
    }
    void disc(Place at, double r, std::uint32_t colour) { shape(at, at, 2 * r, colour); }
    void box(int x, int y, int w, int h, std::uint32_t colour) { art.fill(x, y, w, h, colour); }
};

void draw_record(Deck& deck) {
    using namespace look;
    deck.box(0, 0, width, height, edge), deck.box(1, 1, width - 2, height - 2, line);
    deck.box(2, 2, width - 4, height - 4, raised);
    for (const int x : {0, width - 2})  // cut corners, as all frames have them
        for (const int y : {0, height - 2}) deck.box(x, y, 2, 2, 0);
    const Place middle{middle_x, middle_y};
    deck.disc({middle.x + 3, middle.y + 4}, radius + 3, edge);
    deck.disc(middle, radius + 2.4, solid(stone, 2)), deck.disc(middle, radius, edge);
    for (int y = 0; y < height; y++)
        for (int x = 0; x < width; x++) {
            const double u = x + 0.5 - middle.x, v = y + 0.5 - middle.y, away = std::sqrt(u * u + v * v);
            if (away > radius - 1) continue;
            const double groove = (away / radius - 0.4) / 0.09, beside = groove - std::floor(groove);
            const bool cut = groove > -0.1 && groove < 5.2 && beside * 0.09 * radius < 0.7;
            const double across = std::abs(u * 0.8 + v * 0.6) / std::max(away, 1.0);  // of the light's way
            const int light = away < radius * 0.34 || away > radius - 2 ? 0 : across < 0.1 ? 2 : across < 0.24 ? 1 : 0;
            deck.art.at(x, y) = solid(night, std::min(4, 1 + light + cut));
        }
}

void draw_arm(Deck& deck) {
    using namespace look;
    const Place pivot{width - 13.0, 14}, tip{middle_x + 0.5 * radius, middle_y + 0.34 * radius};
    deck.shape({pivot.x + 2, pivot.y + 3}, {tip.x + 2, tip.y + 3}, 3, edge);
    deck.disc(pivot, 7, edge), deck.disc(pivot, 6, solid(stone, 2)), deck.disc(pivot, 4, solid(stone, 3));
    deck.shape(pivot, tip, 4, edge), deck.shape(pivot, tip, 2.2, solid(cloth, 3));
    deck.disc(pivot, 2, solid(cloth, 4));
    const int x = static_cast<int>(tip.x) - 4, y = static_cast<int>(tip.y) - 2;
    deck.box(x, y + 1, 8, 9, edge), deck.box(x + 1, y, 6, 11, edge), deck.box(x + 1, y + 1, 6, 9, solid(deck.ramp, 2));
    deck.box(x + 2, y + 3, 4, 1, solid(deck.ramp, 4));
}

void draw_label(Deck& deck, double turn) {
    const Place middle{label / 2.0, label / 2.0};
    const double x = cosine(turn), y = sine(turn);
    deck.disc(middle, 0.31 * radius, look::edge), deck.disc(middle, 0.29 * radius, look::solid(deck.ramp, 2));
    deck.disc({middle.x - 0.6, middle.y - 0.6}, 0.24 * radius, look::solid(deck.ramp, 3));
    deck.shape({middle.x + 0.13 * radius * x, middle.y + 0.13 * radius * y},
               {middle.x + 0.25 * radius * x, middle.y + 0.25 * radius * y}, 2.6, look::solid(deck.ramp, 0));
    deck.disc(middle, 1.6, look::ink);
}

}  // namespace

void bake_turntables(Tray& tray) {
    const std::string folder = "ports/map-playlists-v1/";
    Picture page(width + label * in_a_row, 2 * height);
    for (int side = 0; side < 2; side++) {
        const Ramp ramp = side == 0 ? neon : violet;
        Picture art(width, height);
        Deck deck{art, ramp};
        draw_record(deck), draw_arm(deck);
        stamp(page, art, 0, side * height);
        for (int turn = 0; turn < turns; turn++) {
            Picture disc(label, label);
            Deck record{disc, ramp};
            draw_label(record, 360.0 * turn / turns);
            stamp(page, disc, width + turn % in_a_row * label, side * height + turn / in_a_row * label);
        }
    }
    tray.write(folder + "turntables-v1.png", png(page));
    tray.write_json(folder + "turntables-v1.json", {{"deck", {width, height}},
                                                    {"label", {middle_x - label / 2, middle_y - label / 2, label}},
                                                    {"turns", turns},
                                                    {"turnsInARow", in_a_row}});
}

}  // namespace art
