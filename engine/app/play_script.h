#pragma once
// Steps for a Player in a text file, one a line; docs/play-scripts.md tells which there are.
#include <filesystem>
#include <string>
#include <vector>

#include "engine/app/player.h"
#include "engine/base/result.h"

namespace engine {

class PlayScript {
public:
    // What stands in a step for the marks of its pattern.
    struct Given {
        std::vector<double> numbers;
        std::vector<std::string> texts;
        Key key = Key::none;
        std::filesystem::path pictures;

        Vec2 point(std::size_t first = 0) const { return {numbers[first], numbers[first + 1]}; }
    };
    struct Form {
        std::string_view pattern;  // # a number, KEY a key's name, TEXT in quotes, FILE a name; the rest as it stands
        std::function<void(Player&, const Given&)> act;
    };

    // The whole text is read before anything is played. `name` stands in the messages: "first-steps.txt:12: …". `more`
    // are steps that only this reader knows.
    static Result<PlayScript> parse(std::string name, std::string_view text, std::span<const Form> more = {});
    static Result<PlayScript> load(const std::filesystem::path& file, std::span<const Form> more = {});

    Result<void> play(Player& player, const std::filesystem::path& pictures) const;  // up to the first failure
    std::size_t size() const { return steps_.size(); }

private:
    struct Step {
        int line;
        std::function<void(Player&, const std::filesystem::path& pictures)> act;
    };
    std::string name_;
    std::vector<Step> steps_;
};

}  // namespace engine
