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
    // The whole text is read before anything is played. `name` stands in the messages: "first-steps.txt:12: …".
    static Result<PlayScript> parse(std::string name, std::string_view text);
    static Result<PlayScript> load(const std::filesystem::path& file);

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
