/*
 * Turns UTF-8 text into placed glyphs, and measures, breaks, shortens and draws it by the same
 * placement. Font::walk is the common path: it finds a face for each character, adds kerning and
 * hands the place, in whole physical pixels, to a visitor, so what is measured agrees with what is
 * drawn. Callers speak of logical pixels, which are multiplied by the shared screen scale on the
 * way in and divided by it on the way out. A new scale or fallback raises a shared revision, which
 * makes Painter::text lay out its remembered letters again.
 */
#include "engine/canvas/font.h"

#include "engine/base/utf8.h"
#include "engine/canvas/face.h"
#include "engine/canvas/painter.h"

namespace engine {
namespace {

double scale_of_screen = 1;
std::uint64_t metrics_revision = 1;

// Blanks that fonts lack, and marks without a picture (0).
char32_t as_drawn(char32_t character) {
    // The tab must be caught here, before the test for control characters would drop it. A newline
    // is dropped, so wrap has to split the text first.
    if (character == '\t' || character == 0xa0) return ' ';
    bool unseen = character < ' ' || character == 0x7f || (character >= 0x200b && character <= 0x200f) ||
                  character == 0xfeff || belongs_to_previous(character);
    return unseen ? 0 : character;
}

// Chinese, Japanese and emoji have no blanks between words: lines break beside any of them.
bool is_word(char32_t character) {
    return character >= 0x2e80 && (character < 0xac00 || character > 0xd7a3);  // but Korean has
}
bool closes_phrase(char32_t character) {
    // line_starts offers no break before one of these: when it overflows, an earlier break is
    // taken and the character ahead moves down with it.
    constexpr std::u32string_view marks = U"、。，．！？：；）」』】〉》ー々";
    return marks.find(character) != marks.npos;
}

std::string_view without_end_blanks(std::string_view text) {
    while (text.ends_with(' ')) text.remove_suffix(1);
    return text;
}

}  // namespace

// Characters that are not drawn get no place, so `to` may lie before the next one's `from`. x
// already includes the kerning.
struct Font::Place {
    std::size_t from, to;  // bytes of the text
    Face& face;
    int glyph;
    Face::Step step;
    int x, advance;  // physical pixels

    int right() const { return x + advance; }
};

// Calls visit(place) for each character in turn, until it returns false.
template <class Visit>
void Font::walk(std::string_view utf8, double pixels, Visit visit) const {
    Face::Step own = face_->step(pixels);
    Face* face_before = nullptr;
    int x = 0, glyph_before = 0;
    for (std::size_t at = 0; at < utf8.size();) {
        std::size_t from = at;
        char32_t character = as_drawn(next_character(utf8, at));
        if (!character) continue;
        const Font* font = this;
        int glyph = 0;
        while (!(glyph = font->face_->glyph_of(character)) && font->fallback_) font = font->fallback_.get();
        // When the whole chain lacks the character, its last font is marked and this font's own
        // glyph 0 is drawn.
        if (!glyph) font->lacked_letters_ = true, font = this;
        Face* face = font->face_.get();
        // A fallback is asked for the size this font really gets, not the wished one: size 16 at
        // zoom 2 makes 32.
        Face::Step step = font == this ? own : face->step(own.size * own.zoom);
        // Glyph numbers belong to one face, so there is no kerning where the face changes.
        if (face == face_before) x += face->kern(glyph_before, glyph, step);
        int advance = face->advance(glyph, step);
        if (!visit(Place{from, at, *face, glyph, step, x, advance})) return;
        x += advance;
        face_before = face, glyph_before = glyph;
    }
}

Font::Font(std::unique_ptr<Face> face) : face_(std::move(face)) {}
// Stands here because font.h only declares Face, and deleting one needs the whole type.
Font::~Font() = default;

Result<std::shared_ptr<Font>> Font::load(Bytes truetype) {
    Result<std::unique_ptr<Face>> face = Face::read(std::move(truetype));
    if (!face) return Error{face.error()};
    return std::shared_ptr<Font>(new Font(std::move(*face)));
}

// The fonts must not form a ring: walk would search it without end for a character that none of
// them has.
void Font::set_fallback(std::shared_ptr<const Font> font) {
    fallback_ = std::move(font);
    ++metrics_revision;
}

void Font::set_screen_scale(double physical_per_logical) {
    check(physical_per_logical > 0, "a screen has a scale");
    if (std::exchange(scale_of_screen, physical_per_logical) != physical_per_logical) ++metrics_revision;
}
double Font::screen_scale() { return scale_of_screen; }
std::uint64_t Font::revision() { return metrics_revision; }

// Looks up the characters as written, without as_drawn: a tab needs a glyph of its own here. Empty
// text gives true.
bool Font::has(std::string_view utf8) const {
    for (std::size_t at = 0; at < utf8.size();)
        if (!face_->glyph_of(next_character(utf8, at))) return false;
    return true;
}

double Font::width(std::string_view utf8, double size) const {
    int right = 0;
    walk(utf8, size * scale_of_screen, [&](const Place& place) { return right = place.right(), true; });
    return right / scale_of_screen;
}

double Font::ascent(double size) const { return face_->ascent(face_->step(size * scale_of_screen)) / scale_of_screen; }
double Font::line_height(double size) const {
    Face::Step step = face_->step(size * scale_of_screen);
    return (face_->ascent(step) + face_->descent(step) + face_->line_gap(step)) / scale_of_screen;
}

std::vector<std::size_t> Font::line_starts(std::string_view paragraph, double size, double width) const {
    // The slack lets a text fit its own measured width: 37 pixels at scale 3 are 12.33…, and the
    // way back may end a hair below 37.
    const double limit = width * scale_of_screen + 0.01;
    std::vector<std::size_t> starts{0};
    std::size_t word = 0;  // the last place where a line may begin
    int start_x = 0, word_x = 0;
    char32_t before = 0;
    walk(paragraph, size * scale_of_screen, [&](const Place& place) {
        std::size_t at = place.from;
        // Read again from the text, because 0xa0 is drawn as a blank but must not allow a break.
        const char32_t character = next_character(paragraph, at);
        if ((is_word(character) || is_word(before)) && !closes_phrase(character)) word = place.from, word_x = place.x;
        before = character;
        if (character == ' ') {
            // A blank returns before the limit is tested, so it may hang over the edge; wrap cuts
            // it off.
            word = place.to, word_x = place.right();
            return true;
        }
        // x runs on through the paragraph, and a line's length is the distance from start_x. With
        // letters and blanks 10 wide and a limit of 55, “aa bbb” ends at 60: the new line starts
        // at byte 3, where x was 30, and is 30 long.
        if (place.right() - start_x > limit && word > starts.back()) starts.push_back(word), start_x = word_x;
        // Tested again after the step back, for a word longer than a line. Each line keeps at
        // least one character, however small the width.
        if (place.right() - start_x > limit && place.from > starts.back())
            starts.push_back(place.from), start_x = place.x;
        return true;
    });
    return starts;
}

std::vector<std::string> Font::wrap(std::string_view utf8, double size, double width) const {
    std::vector<std::string> lines;
    for (bool more = true; more;) {
        const std::size_t end = utf8.find('\n');
        more = end != utf8.npos;
        const std::string_view paragraph = utf8.substr(0, end);
        utf8.remove_prefix(more ? end + 1 : utf8.size());
        const std::vector<std::size_t> starts = line_starts(paragraph, size, width);
        for (std::size_t i = 0; i < starts.size(); ++i) {
            const std::size_t next = i + 1 < starts.size() ? starts[i + 1] : paragraph.size();
            lines.emplace_back(without_end_blanks(paragraph.substr(starts[i], next - starts[i])));
        }
    }
    return lines;
}

std::string Font::shorten(std::string_view utf8, double size, double width) const {
    constexpr std::string_view dots = "…";
    // With a limit of 50, dots of 9 and letters 10 wide, five letters stay whole and six become
    // four with dots. If not even the dots fit, they are returned alone.
    double limit = width * scale_of_screen + 0.01, room = limit - this->width(dots, size) * scale_of_screen;
    std::size_t kept = 0;
    int right = 0;
    walk(utf8, size * scale_of_screen, [&](const Place& place) {
        right = place.right();
        if (right <= room) kept = place.to;
        return right <= limit;
    });
    if (utf8.empty() || right <= limit) return std::string(utf8);
    return std::string(without_end_blanks(utf8.substr(0, kept))).append(dots);
}

std::size_t Font::position_at(std::string_view utf8, double size, double x) const {
    std::size_t found = utf8.size();
    walk(utf8, size * scale_of_screen, [&](const Place& place) {
        // A character 8 wide at 10 gives its own start for x below 14; from there on the search
        // goes to the next.
        if (x * scale_of_screen >= place.x + place.advance / 2.0) return true;
        found = place.from;
        return false;
    });
    return found;
}

void Painter::text(const FontRef& font, double size, std::string_view utf8, Vec2 baseline, Color color) {
    check(font != nullptr, "text needs a font");
    Painter pen = *this;
    const double stretch = transform_.xx;
    if (stretch > 0 && stretch != 1 && transform_.yy == stretch && transform_.xy == 0 && transform_.yx == 0) {
        // The baseline goes through the whole transform below, so the pen must start without one
        // or the text would be moved twice. Its scale is then 1, which ends the recursion after
        // one call.
        pen.transform_ = {};  // letters are drawn for the size they end with, and stay sharp
        return pen.text(font, size * stretch, utf8, transform_(baseline), color);
    }
    if (on_pixels()) {
        baseline = nearest_pixel(baseline);
        pen.filter_ = Filter::nearest;
    }
    // Those of the last text around its baseline, for a name with its rim is nine times the same.
    struct Letters {
        FontRef font;
        double size = 0, pixels_per_unit = 0;
        std::uint64_t revision = 0;
        std::string text;
        std::vector<Corner> corners;
        std::vector<std::pair<std::shared_ptr<Texture>, std::size_t>> pages;  // with the corners up to the next
    };
    thread_local Letters last;
    thread_local std::vector<std::uint32_t> indices;
    // Colour and baseline are not compared, as they are applied after the layout. The FontRef in
    // `last` keeps the old font alive, so a new one cannot appear at its address and be taken for
    // it.
    if (last.font != font || last.size != size || last.pixels_per_unit != pixels_per_unit_ || last.text != utf8 ||
        last.revision != metrics_revision) {
        last.font = font, last.size = size, last.pixels_per_unit = pixels_per_unit_, last.text = utf8;
        last.revision = metrics_revision;
        last.corners.clear(), last.pages.clear();
        font->walk(utf8, size * pixels_per_unit_, [&](const Font::Place& place) {
            const Glyph& glyph = place.face.drawn(place.glyph, place.step.size);
            if (!glyph.page) return true;
            if (last.pages.empty() || last.pages.back().first != glyph.page) last.pages.emplace_back(glyph.page, 0);
            const double width = glyph.page->width(), height = glyph.page->height();
            const double zoom = place.step.zoom / pixels_per_unit_;
            double left = place.x / pixels_per_unit_ + glyph.left * zoom, right = left + glyph.width * zoom;
            double top = glyph.top * zoom, bottom = top + glyph.height * zoom;
            float u = float(glyph.page_x / width), u_end = float((glyph.page_x + glyph.width) / width);
            float v = float(glyph.page_y / height), v_end = float((glyph.page_y + glyph.height) / height);
            last.corners.insert(last.corners.end(), {{{left, top}, u, v},
                                                     {{right, top}, u_end, v},
                                                     {{right, bottom}, u_end, v_end},
                                                     {{left, bottom}, u, v_end}});
            last.pages.back().second = last.corners.size();
            return true;
        });
        // The indices only grow and serve each text: 12 of them cover 8 corners, so the next quad
        // begins at corner 8.
        for (std::uint32_t first = indices.size() / 6 * 4; first < last.corners.size(); first += 4)
            for (std::uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(first + corner);
    }
    pen.transform_ = pen.transform_ * Transform::translation(baseline);
    std::size_t from = 0;
    for (const auto& [page, to] : last.pages) {
        // Each run takes the indices from the start, as triangles adds the number of its first
        // vertex itself: corners 12 to 20 use the first 12 indices.
        pen.triangles(page, std::span(last.corners).subspan(from, to - from),
                      std::span(indices).first((to - from) / 4 * 6), color);
        from = to;
    }
}

}  // namespace engine
