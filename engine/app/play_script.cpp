#include "engine/app/play_script.h"

#include <fmt/format.h>

#include <charconv>
#include <fstream>
#include <sstream>

namespace engine {
namespace {

struct Word {
    std::string text;
    bool quoted = false;
};

using Form = PlayScript::Form;
using Given = PlayScript::Given;

void change_screen(Player& player, const std::function<void(Screen&)>& change) {
    Screen screen = player.screen();
    change(screen);
    player.set_screen(screen);
}

const Form forms[] = {
    {"press KEY", [](Player& p, const Given& g) { p.press(g.key); }},
    {"release KEY", [](Player& p, const Given& g) { p.release(g.key); }},
    {"tap KEY", [](Player& p, const Given& g) { p.tap(g.key); }},
    {"type TEXT", [](Player& p, const Given& g) { p.type(g.texts[0]); }},

    {"click TEXT", [](Player& p, const Given& g) { p.click(g.texts[0]); }},
    {"click # #", [](Player& p, const Given& g) { p.click(g.point()); }},
    {"right click # #", [](Player& p, const Given& g) { p.click(g.point(), 2); }},
    {"point # #", [](Player& p, const Given& g) { p.point(g.point()); }},
    {"drag # # to # #", [](Player& p, const Given& g) { p.drag(g.point(), g.point(2)); }},
    {"drag # # to # # in #", [](Player& p, const Given& g) { p.drag(g.point(), g.point(2), g.numbers[4]); }},
    {"wheel # # by #", [](Player& p, const Given& g) { p.wheel(g.point(), g.numbers[2]); }},

    {"touch TEXT", [](Player& p, const Given& g) { p.touch(g.texts[0]); }},
    {"touch # #", [](Player& p, const Given& g) { p.touch(0, g.point()), p.lift(0); }},
    {"finger # down # #", [](Player& p, const Given& g) { p.touch(int(g.numbers[0]), g.point(1)); }},
    {"finger # to # #", [](Player& p, const Given& g) { p.slide(int(g.numbers[0]), g.point(1)); }},
    {"finger # to # # in #", [](Player& p, const Given& g) { p.slide(int(g.numbers[0]), g.point(1), g.numbers[3]); }},
    {"finger # up", [](Player& p, const Given& g) { p.lift(int(g.numbers[0])); }},

    {"wait #", [](Player& p, const Given& g) { p.wait(g.numbers[0]); }},
    {"wait for TEXT", [](Player& p, const Given& g) { p.wait_for(g.texts[0]); }},
    {"wait for TEXT within #", [](Player& p, const Given& g) { p.wait_for(g.texts[0], g.numbers[0]); }},
    {"wait for line TEXT", [](Player& p, const Given& g) { p.wait_for_line(g.texts[0]); }},
    {"wait for line TEXT within #", [](Player& p, const Given& g) { p.wait_for_line(g.texts[0], g.numbers[0]); }},
    {"expect TEXT", [](Player& p, const Given& g) { p.wait_for(g.texts[0], 0); }},
    {"expect no TEXT",
     [](Player& p, const Given& g) {
         if (p.sees(g.texts[0])) p.complain(fmt::format("\"{}\" is on the screen", g.texts[0]));
     }},
    {"choose file FILE", [](Player& p, const Given& g) { p.choose_next_file(g.texts[0]); }},
    {"picture FILE", [](Player& p, const Given& g) { p.picture(g.pictures / g.texts[0]); }},

    {"close window", [](Player& p, const Given&) { p.close_window(); }},
    {"window # #", [](Player& p, const Given& g) { p.resize(int(g.numbers[0]), int(g.numbers[1])); }},
    {"density #",
     [](Player& p, const Given& g) { change_screen(p, [&](Screen& s) { s.dots_per_inch = g.numbers[0]; }); }},
    {"touch screen", [](Player& p, const Given&) { change_screen(p, [](Screen& s) { s.touch = true; }); }},
    {"safe area # # # #",
     [](Player& p, const Given& g) {
         change_screen(p, [&](Screen& s) { s.safe_area = {g.numbers[0], g.numbers[1], g.numbers[2], g.numbers[3]}; });
     }},
    {"keyboard height #",
     [](Player& p, const Given& g) { change_screen(p, [&](Screen& s) { s.keyboard_height = g.numbers[0]; }); }},
};

// Words between blanks, texts between quotes; "#" begins a remark.
Result<std::vector<Word>> split(std::string_view line) {
    std::vector<Word> words;
    for (std::size_t i = 0; i < line.size();) {
        if (line[i] == '#') break;
        if (std::string_view(" \t\r").find(line[i]) != std::string_view::npos) {
            ++i;
        } else if (line[i] == '"') {
            const std::size_t end = line.find('"', i + 1);
            if (end == std::string_view::npos) return Error{"a text without its closing quote"};
            words.push_back({std::string(line.substr(i + 1, end - i - 1)), true});
            i = end + 1;
        } else {
            const std::size_t end = std::min(line.find_first_of(" \t\r\"", i), line.size());
            words.push_back({std::string(line.substr(i, end - i)), false});
            i = end;
        }
    }
    return words;
}

std::optional<double> number(const std::string& text) {
    std::istringstream in(text);
    in.imbue(std::locale::classic());
    double value = 0;
    if (!(in >> value) || !in.eof()) return {};
    return value;
}

std::vector<std::string> pattern_words(std::string_view pattern) {
    std::istringstream in{std::string(pattern)};
    return {std::istream_iterator<std::string>(in), {}};
}

std::optional<Given> match(const Form& form, const std::vector<Word>& words) {
    const auto pattern = pattern_words(form.pattern);
    if (pattern.size() != words.size()) return {};
    Given given;
    for (std::size_t i = 0; i < words.size(); ++i) {
        const Word& word = words[i];
        if (pattern[i] == "TEXT" && word.quoted) {
            given.texts.push_back(word.text);
        } else if (pattern[i] == "FILE") {
            given.texts.push_back(word.text);
        } else if (const auto value = number(word.text); pattern[i] == "#" && value && !word.quoted) {
            given.numbers.push_back(*value);
        } else if (pattern[i] == "KEY" && key_by_name(word.text) != Key::none) {
            given.key = key_by_name(word.text);
        } else if (pattern[i] != word.text || word.quoted) {
            return {};
        }
    }
    return given;
}

std::string unknown_step(const std::vector<Word>& words, std::span<const Form> known) {
    std::string similar;
    for (const Form& form : known)
        if (pattern_words(form.pattern)[0] == words[0].text) similar += fmt::format("\n    {}", form.pattern);
    return similar.empty() ? fmt::format("no step begins with \"{}\"", words[0].text)
                           : fmt::format("a step of \"{}\" looks like one of these:{}", words[0].text, similar);
}

}  // namespace

Result<PlayScript> PlayScript::parse(std::string name, std::string_view text, std::span<const Form> more) {
    std::vector<Form> known(std::begin(forms), std::end(forms));
    known.insert(known.end(), more.begin(), more.end());
    PlayScript script;
    script.name_ = std::move(name);
    int line = 0;
    for (std::size_t start = 0; start < text.size();) {
        const std::size_t end = std::min(text.find('\n', start), text.size());
        const Result<std::vector<Word>> words = split(text.substr(start, end - start));
        start = end + 1;
        ++line;
        const auto refuse = [&](const std::string& why) {
            return Error{fmt::format("{}:{}: {}", script.name_, line, why)};
        };
        if (!words) return refuse(words.error());
        if (words->empty()) continue;

        std::optional<Given> given;
        const auto form = std::find_if(known.begin(), known.end(),
                                       [&](const Form& f) { return (given = match(f, *words)).has_value(); });
        if (!given) return refuse(unknown_step(*words, known));
        script.steps_.push_back(
            {line, [act = form->act, given = *given](Player& player, const std::filesystem::path& pictures) mutable {
                 given.pictures = pictures;
                 act(player, given);
             }});
    }
    return script;
}

Result<PlayScript> PlayScript::load(const std::filesystem::path& file, std::span<const Form> more) {
    std::ifstream in(file, std::ios::binary);
    if (!in) return Error{fmt::format("the play script {} can't be read", file.string())};
    return parse(file.string(), std::string(std::istreambuf_iterator<char>(in), {}), more);
}

Result<void> PlayScript::play(Player& player, const std::filesystem::path& pictures) const {
    std::optional<std::string> problem;
    const auto complain =
        std::exchange(player.complain, [&](const std::string& text) { problem = problem.value_or(text); });
    for (const Step& step : steps_) {
        step.act(player, pictures);
        if (player.game_ended() && !problem) problem = "the game has ended";
        if (problem) {
            problem = fmt::format("{}:{}: {}", name_, step.line, *problem);
            break;
        }
    }
    player.complain = complain;
    if (problem) return Error{*problem};
    return {};
}

}  // namespace engine
