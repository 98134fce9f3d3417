#include "art/music/score.h"

#include <algorithm>
#include <map>
#include <optional>
#include <set>
#include <sstream>

namespace sound {
namespace {

struct Chord {
    int root = 0, bass = 0;  // 0 is C
    std::vector<int> tones;  // above the root
    double start = 0;        // beats within the bar
};

// "F#4" is 66; without an octave the pitch class. Moves `at` behind what it read; −1 if there is no note.
int pitch(std::string_view text, std::size_t& at) {
    static constexpr int steps[] = {9, 11, 0, 2, 4, 5, 7};
    if (at >= text.size() || text[at] < 'A' || text[at] > 'G') return -1;
    int note = steps[text[at++] - 'A'];
    if (at < text.size() && text[at] == '#') ++note, ++at;
    if (at < text.size() && text[at] == 'b') --note, ++at;
    return note;
}

std::optional<Chord> chord(const std::string& word) {
    static const std::map<std::string, std::vector<int>> kinds{
        {"", {0, 4, 7}},         {"m", {0, 3, 7}},       {"5", {0, 7}},           {"sus", {0, 5, 7}},
        {"sus2", {0, 2, 7}},     {"6", {0, 4, 7, 9}},    {"m6", {0, 3, 7, 9}},    {"7", {0, 4, 7, 10}},
        {"7sus", {0, 5, 7, 10}}, {"maj7", {4, 7, 11}},   {"m7", {0, 3, 7, 10}},   {"dim", {0, 3, 6}},
        {"m7b5", {0, 3, 6, 10}}, {"add9", {0, 2, 4, 7}}, {"madd9", {0, 2, 3, 7}}, {"9", {2, 4, 7, 10}},
        {"maj9", {2, 4, 7, 11}}, {"m9", {2, 3, 7, 10}},  {"aug", {0, 4, 8}},      {"dim7", {0, 3, 6, 9}}};
    Chord c;
    std::size_t at = 0;
    c.root = c.bass = pitch(word, at);
    if (c.root < 0) return {};
    const std::size_t slash = std::min(word.find('/'), word.size());
    const auto kind = kinds.find(word.substr(at, slash - at));
    if (kind == kinds.end()) return {};
    c.tones = kind->second;
    if (slash < word.size()) {
        at = slash + 1;
        c.bass = pitch(word, at);
    }
    return c;
}

std::vector<std::string> bars_of(const std::string& text) {
    std::vector<std::string> bars;
    std::stringstream in(text);
    for (std::string bar; std::getline(in, bar, '|');)
        if (bar.find_first_not_of(" \n\t") != std::string::npos) bars.push_back(bar);
    return bars;
}

std::vector<std::string> words_of(const std::string& bar) {  // ( … ) stays one word
    std::vector<std::string> words;
    int depth = 0;
    bool open = false;
    for (char c : bar) {
        const bool blank = c == ' ' || c == '\n' || c == '\t';
        if (blank && depth == 0) {
            open = false;
            continue;
        }
        if (!open) words.emplace_back(), open = true;
        words.back() += c;
        depth += c == '(' ? 1 : c == ')' ? -1 : 0;
    }
    return words;
}

// The placing of a chord's tones that moves least from the one before.
std::vector<int> voiced(const Chord& c, int low, const std::vector<int>& before) {
    std::vector<int> classes;
    for (int t : c.tones) classes.push_back((c.root + t) % 12);
    if (classes.size() == 2) classes.push_back(classes[0]);
    std::vector<int> best;
    double least = 1e9;
    for (int bottom = low; bottom < low + 12; ++bottom) {
        if (std::find(classes.begin(), classes.end(), bottom % 12) == classes.end()) continue;
        std::vector<int> up;
        for (int t : classes) {
            int n = bottom + ((t - bottom) % 12 + 12) % 12;
            while (std::find(up.begin(), up.end(), n) != up.end()) n += 12;
            up.push_back(n);
        }
        std::sort(up.begin(), up.end());
        double moves = 0.15 * std::abs(bottom - (low + 5));
        for (std::size_t i = 0; i < up.size() && !before.empty(); ++i)
            moves += std::abs(up[i] - before[std::min(i, before.size() - 1)]);
        for (std::size_t i = 1; i < up.size(); ++i) moves += up[i] - up[i - 1] == 1 ? 20 : 0;  // close seconds rub
        if (moves < least) least = moves, best = up;
    }
    return best;
}

class Reader {
public:
    explicit Reader(const Piece& piece) : piece_(piece) {}

    Notes read(bool loops) {
        const bool ends = !loops && std::any_of(piece_.sections.begin(), piece_.sections.end(),
                                                [](const Section& s) { return s.name == "end"; });
        std::stringstream form(piece_.form + (ends ? " end" : ""));
        for (std::string name; form >> name;) {
            const std::size_t up = name.find('^');
            shift_ = up == std::string::npos ? 0 : std::stoi(name.substr(up + 1));
            const std::string plain = name.substr(0, up);
            const auto s = std::find_if(piece_.sections.begin(), piece_.sections.end(),
                                        [&](const Section& x) { return x.name == plain; });
            if (s == piece_.sections.end()) {
                fault("no section " + plain);
            } else {
                section(*s);
            }
        }
        out_.bars = static_cast<int>(first_beat_ / piece_.beats);
        const double end = first_beat_;
        std::erase_if(out_.events, [&](const Event& e) { return e.start >= end; });
        std::stable_sort(out_.events.begin(), out_.events.end(),
                         [](const Event& a, const Event& b) { return a.start < b.start; });
        return std::move(out_);
    }

private:
    void fault(const std::string& text) { out_.faults.push_back(text); }

    void section(const Section& s) {
        chords_.clear();
        for (const std::string& bar : bars_of(s.chords)) {
            const auto words = words_of(bar);
            if (words.size() == 1 && words[0][0] == '%') {
                const int back = words[0].size() > 1 ? words[0][1] - '0' : 1;
                chords_.push_back(chords_.at(chords_.size() - back));
                continue;
            }
            chords_.emplace_back();
            for (std::size_t i = 0; i < words.size(); ++i) {
                auto c = chord(words[i]);
                if (!c) {
                    fault(s.name + ": chord " + words[i]);
                    c = Chord{0, 0, {0, 4, 7}, 0};
                }
                c->start = static_cast<double>(piece_.beats * i) / words.size();
                chords_.back().push_back(*c);
            }
        }
        const bool again = !played_.insert(s.name).second;
        for (const Line& l : s.lines) {
            const bool second = l.seat.back() == '\'';
            const bool has_second =
                std::any_of(s.lines.begin(), s.lines.end(), [&](const Line& x) { return x.seat == l.seat + "'"; });
            if (second ? again : !(again && has_second)) line(s, {l.seat.substr(0, l.seat.size() - second), l.notes});
        }
        first_beat_ += static_cast<double>(chords_.size() * piece_.beats);
    }

    void line(const Section& s, const Line& l) {
        const auto seat =
            std::find_if(piece_.band.begin(), piece_.band.end(), [&](const Seat& x) { return x.name == l.seat; });
        if (seat == piece_.band.end()) return fault(s.name + ": no seat " + l.seat);
        seat_ = static_cast<int>(seat - piece_.band.begin());
        std::vector<std::string> bars = bars_of(l.notes);
        for (std::size_t i = 0; i < bars.size(); ++i) {
            const auto words = words_of(bars[i]);
            if (words.size() != 1 || words[0][0] != '%') continue;
            const std::size_t back = words[0].size() > 1 ? words[0][1] - '0' : 1;
            if (back > i) return fault(s.name + " " + l.seat + ": nothing before %");
            bars[i] = bars[i - back];
        }
        if (bars.empty() || chords_.size() % bars.size() != 0)
            fault(s.name + " " + l.seat + ": " + std::to_string(bars.size()) + " bars for " +
                  std::to_string(chords_.size()));
        held_.clear();
        last_ = ".";
        const int count = static_cast<int>(chords_.size());
        for (bar_ = 0; bar_ < count; ++bar_) {  // a short line repeats
            const double done = count > 1 ? static_cast<double>(bar_) / (count - 1) : 0;
            bright_ = s.mood.brighter < 0 ? s.mood.bright : mix(s.mood.bright, s.mood.brighter, done);
            force_ = s.mood.force;
            const std::string& bar = bars[bar_ % bars.size()];
            if (seat->is(drum)) {
                drum_bar(bar);
            } else {
                const auto words = words_of(bar);
                pushed_ = words_of(bars[(bar_ + 1) % bars.size()])[0] == "-";
                if (48 % words.size() != 0) fault(s.name + " " + l.seat + ": odd bar" + bar);
                share(words, bar_ * piece_.beats, piece_.beats);
            }
        }
    }

    void drum_bar(const std::string& bar) {
        std::string row;
        for (char c : bar)
            if (c != ' ' && c != '\n') row += c;
        const double step = static_cast<double>(piece_.beats) / row.size();
        for (std::size_t i = 0; i < row.size(); ++i) {
            const bool now = row[i] == 'o' || (row[i] == 'm' && mood_() > 0);
            const double force = row[i] == 'X' ? 1.2 : row[i] == 'x' ? 0.95 : now ? 0.5 : 0;
            if (force > 0) put(60, bar_ * piece_.beats + i * step, step, force, true);
        }
    }

    void share(const std::vector<std::string>& words, double start, double length) {
        const double step = length / words.size();
        for (std::size_t i = 0; i < words.size(); ++i) {
            const double at = start + i * step;
            const std::string& w = words[i];
            if (w[0] == '(') {
                share(words_of(w.substr(1, w.size() - 2)), at, step);
            } else if (w == "-" && !(follows(last_) && key(chord_at(at)) != last_chord_)) {
                for (std::size_t e : held_) out_.events[e].length += step;
            } else {
                held_.clear();
                if (w != "-") last_ = w;
                last_chord_ = key(chord_at(at));
                if (last_ != ".") word(last_, at, step);
            }
        }
    }

    static bool follows(const std::string& word) {
        return !word.empty() && std::string("*rfo").find(word[0]) != std::string::npos;
    }
    static std::vector<int> key(const Chord& c) {
        std::vector<int> all = c.tones;
        all.push_back(c.root), all.push_back(c.bass);
        return all;
    }

    const Chord& chord_at(double beat) const {
        if (pushed_ && beat >= (bar_ + 1) * piece_.beats - 0.6) return chords_[(bar_ + 1) % chords_.size()][0];
        const auto& bar = chords_[bar_];
        const double within = beat - bar_ * piece_.beats + 1e-6;
        const Chord* c = &bar[0];
        for (const Chord& x : bar)
            if (x.start <= within) c = &x;
        return *c;
    }

    void word(std::string w, double at, double step) {
        double force = 1;
        while (!w.empty() && (w.back() == '!' || w.back() == '?')) {
            force *= w.back() == '!' ? 1.25 : 0.7;
            w.pop_back();
        }
        const Seat& seat = piece_.band[seat_];
        const Chord& c = chord_at(at);
        if (const std::size_t tilde = w.find('~'); tilde != std::string::npos) {
            const double touch = std::min(step / 3, 0.11);
            word(w.substr(0, tilde) + "?", at, touch);
            held_.clear();
            return word(w.substr(tilde + 1) + (force > 1 ? "!" : force < 1 ? "?" : ""), at + touch, step - touch);
        }
        if (w == "r" || w == "f" || w == "o" || w == "a") {
            int n = seat.low + ((c.bass - seat.low) % 12 + 12) % 12;
            if (w == "f") {  // the fifth above, or below if that is nearer to the middle of the range
                const bool flat = std::find(c.tones.begin(), c.tones.end(), 6) != c.tones.end();
                n = seat.low + ((c.root + (flat ? 6 : 7) - seat.low) % 12 + 12) % 12;
            }
            if (w == "o") n += 12;
            if (w == "a") {
                const auto& next = chords_[(bar_ + 1) % chords_.size()][0];
                const int goal = seat.low + ((next.bass - seat.low) % 12 + 12) % 12;
                if (goal == n) {
                    n += 7;
                } else {  // from the side it comes from, by a semitone if that is in the chord
                    const int side = goal > n ? -1 : 1;
                    bool near = false;
                    for (int t : c.tones) near = near || (goal + side) % 12 == (c.root + t) % 12;
                    n = goal + side * (near ? 1 : 2);
                }
            }
            return hold(n, at, step, force);
        }
        if (w == "*" || (w[0] >= '1' && w[0] <= '9')) {
            const std::vector<int>& v = voices_at(c);
            if (w == "*") {
                for (int n : v) hold(n, at, step, force);
            } else {
                const int i = w[0] - '1', size = static_cast<int>(v.size());
                hold(v[i % size] + 12 * (i / size), at, step, force);
            }
            return;
        }
        for (std::size_t i = 0; i < w.size(); i += 2) {  // F#4+A4
            const int n = pitch(w, i);
            if (n < 0 || i >= w.size() || w[i] < '0' || w[i] > '8' || (i + 1 < w.size() && w[i + 1] != '+'))
                return fault("word \"" + w + "\" in bar " + std::to_string(bar_ + 1) + " of " + seat.name);
            hold(n + 12 * (w[i] - '0' + 1), at, step, force);
        }
    }

    const std::vector<int>& voices_at(const Chord& c) {
        auto& [chord, v] = last_voices_[seat_];
        if (chord != key(c)) v = voiced(c, piece_.band[seat_].low, v), chord = key(c);
        return v;
    }

    void hold(int note, double at, double step, double force) {
        held_.push_back(out_.events.size());
        const Chord& c = chord_at(at);
        bool fits = note % 12 == c.bass;
        for (int t : c.tones) fits = fits || note % 12 == (c.root + t) % 12;
        put(note + shift_, at, step, force, fits);
    }

    // Strong beats weigh more, and each four bars swell a little toward their third.
    void put(int note, double at, double length, double force, bool fits) {
        const double beat = at - piece_.beats * std::floor(at / piece_.beats + 1e-9);
        const bool whole = std::abs(beat - std::floor(beat + 0.5)) < 1e-6;
        const double weight = beat < 1e-6 ? 1.0 : whole ? 0.94 : 0.87;
        const double arch = 0.95 + 0.07 * sine(std::min(0.5, (bar_ % 4 + beat / piece_.beats) / 7.0));
        out_.events.push_back({seat_, note, first_beat_ + at, length, force * force_ * weight * arch, bright_, fits});
    }

    const Piece& piece_;
    Notes out_;
    std::vector<std::vector<Chord>> chords_;
    std::map<int, std::pair<std::vector<int>, std::vector<int>>> last_voices_;
    std::vector<std::size_t> held_;
    std::set<std::string> played_;
    Chance mood_{3};
    double first_beat_ = 0, force_ = 1, bright_ = 0.5;
    int seat_ = 0, bar_ = 0, shift_ = 0;
    bool pushed_ = false;  // the next bar begins by holding on
    std::string last_;
    std::vector<int> last_chord_;
};

}  // namespace

Notes read(const Piece& piece, bool loops) { return Reader(piece).read(loops); }

}  // namespace sound
