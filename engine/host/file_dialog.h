#pragma once
// The file dialog of the player's desktop: a small program that most desktops have, started directly with its
// arguments, never through a shell.
#include <sys/types.h>

#include <memory>

#include "engine/host/file_choice.h"

namespace engine {

class FileDialog final : public FileChoice {
public:
    static std::unique_ptr<FileDialog> open(const FileWish& wish);  // null: there is no such program
    ~FileDialog() override;
    std::optional<std::filesystem::path> result() override;

private:
    FileDialog(pid_t program, int output) : program_(program), output_(output) {}
    const pid_t program_;
    const int output_;
    std::string said_;
    bool ended_ = false;
};

}  // namespace engine
