/*
 * Shows one line of news: words that wrap, with a small pixel sign for their state at the left.
 * say() stores the state and the words, and draw() derives sign, colours and hatching from them.
 * The table of signs serves color() and draw_sign() too, which need no StateLine. The margins
 * chosen in the constructor hold for measuring, arranging and drawing alike, and their left one
 * keeps the sign's place free.
 */
#include "game/ui/state_line.h"

#include "game/ui/hatching.h"

namespace game {

using engine::Color;
using engine::Rect;

namespace {

constexpr double pixel = 2;
// The left margin holds the sign and a gap. On ground a sign of nine cells goes from 14 to 14 + 9
// * 2 = 32, and the words begin at 42; alone it goes from 0 to 18, and they begin at 28.
constexpr engine::Insets on_ground{42, 6, 12, 6}, alone{28, 2, 0, 2};

// A tick in a disc, a pencil's diamond, three dots on their way, a stopped clock, a warning.
struct Sign {
    Color color;
    std::array<std::string_view, 9> rows;  // # the colour, . the same fainter, k dark
};
// In the order of StateLine::State, whose value is the index: a new state needs its sign at the
// same place here.
const Sign signs[] = {{Color::rgb(0x74b35f),
                       {"  #####  ", " ####### ", "######k##", "#####kk##", "#k##kk###", "#kkkk####", "##kk#####",
                        " ####### ", "  #####  "}},
                      {Color::rgb(0xf7d271),
                       {"    #    ", "   ###   ", "  #####  ", " ####### ", "####k####", " ####### ", "  #####  ",
                        "   ###   ", "    #    "}},
                      {Color::rgb(0xae8ae2),
                       {"         ", "         ", "         ", "##  ##  ..", "##  ##  ..", "         ", "         ",
                        "         ", "         "}},
                      {Color::rgb(0x959db2),
                       {"  #####  ", " #  #  # ", "#   #   #", "#   #   #", "#   ### #", "#       #", "#       #",
                        " #     # ", "  #####  "}},
                      {Color::rgb(0xef7a5c),
                       {"    #    ", "   ###   ", "   #k#   ", "  ##k##  ", "  ##k##  ", " ###k### ", " ####### ",
                        "####k####", "#########"}}};

const Sign& sign_of(StateLine::State state) { return signs[static_cast<std::size_t>(state)]; }

}  // namespace

Color StateLine::color(State state) { return sign_of(state).color; }

void StateLine::draw_sign(engine::Painter painter, State state, engine::Vec2 at) {
    const Sign& sign = sign_of(state);
    for (std::size_t y = 0; y < sign.rows.size(); ++y) {
        const std::string_view row = sign.rows[y];
        for (std::size_t x = 0, end; x < row.size(); x = end) {
            // One rectangle for a run of equal cells. "######k##" becomes three, 12, 2 and 4 wide.
            // A run that reaches the end of the row finds nothing else, and the minimum turns that
            // npos into the row's length.
            end = std::min(row.find_first_not_of(row[x], x), row.size());
            if (row[x] == ' ') continue;
            painter.rect({at.x + double(x) * pixel, at.y + double(y) * pixel, double(end - x) * pixel, pixel},
                         row[x] == '#'   ? sign.color
                         : row[x] == '.' ? sign.color.faded(0.4f)
                                         : Color::rgb(0x0b1325));
        }
    }
}

StateLine::StateLine(const Interface& interface, bool ground)
    : interface_(interface), on_ground_(ground), margins_(ground ? on_ground : alone), words_(&add<engine::Label>()) {
    words_->set_wrap(true);
}

void StateLine::say(State state, std::string text) {
    state_ = state;
    // Good news is written in the usual ink; its colour shows in the sign, and in the bar where
    // there is ground.
    set_ink(*words_, state == State::good ? interface_.theme.palette().ink : color(state));
    words_->set_text(std::move(text));
    redraw();
}

// Takes off the same margins as arrange(), or the words would wrap otherwise than measured: 300 on
// ground leave them 300 - 42 - 12 = 246.
double StateLine::measure_height(double width) const {
    return words_->least_height(std::max(0.0, width - margins_.left - margins_.right)) + margins_.top + margins_.bottom;
}

void StateLine::arrange() {
    give(*words_, {margins_.left, margins_.top, std::max(0.0, size().x - margins_.left - margins_.right),
                   size().y - margins_.top - margins_.bottom});
}

void StateLine::draw(const engine::Painter& painter) const {
    engine::Painter pen = painter;
    const Color ground = interface_.theme.palette().edge;
    const Rect all{0, 0, size().x, size().y};
    if (on_ground_) pen.rect(all, ground);
    // The ground is already drawn here, so an empty line keeps its strip but shows neither bar nor
    // sign.
    if (words_->text().empty()) return;
    const engine::Lettering letters = words_->lettering();
    // Centres the sign, 18 high, on the first line of the words, however many follow. With lines
    // of 24 on ground it stands at 6 + 3 = 9.
    const double sign = margins_.top + std::floor((letters.line_height() - 18) / 2);
    if (!on_ground_) return draw_sign(pen, state_, {0, sign});
    if (state_ == State::stale || state_ == State::failed) {
        draw_hatching(pen, all.grown(-2), color(state_).faded(0.22f));
        // Words that wrap are longer in one line than their label is wide, so the label's width is
        // the limit. The plain patch reaches 4 beyond them on both sides and has to come after the
        // hatching it covers.
        const double width = std::min(letters.width(words_->text()), words_->size().x);  // words on plain ground
        pen.rect({margins_.left - 4, 2, width + 8, all.height - 4}, ground);
    }
    pen.rect({0, 4, 4, all.height - 8}, color(state_));
    draw_sign(pen, state_, {14, sign});
}

}  // namespace game
