#pragma once
// One of the player's files, chosen in the system's own dialog. It takes as long as the player likes.
//     choice_ = host.choose_file({"Choose a song", {"mp3", "ogg"}});
//     …
//     if (const auto file = choice_->result()) …                      // in each frame
#include <filesystem>
#include <optional>
#include <string>
#include <vector>

namespace engine {

struct FileWish {
    std::string title;
    std::vector<std::string> endings;  // without a dot
};

class FileChoice {
public:
    virtual ~FileChoice() = default;                            // the dialog goes with it
    virtual std::optional<std::filesystem::path> result() = 0;  // nothing yet; an empty path: the player wants none
};

// Chosen beforehand, by a test or a play script.
class GivenFile final : public FileChoice {
public:
    explicit GivenFile(std::filesystem::path file) : file_(std::move(file)) {}
    std::optional<std::filesystem::path> result() override { return file_; }

private:
    const std::filesystem::path file_;
};

}  // namespace engine
