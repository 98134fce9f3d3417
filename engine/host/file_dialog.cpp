#include "engine/host/file_dialog.h"

#include <fcntl.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/base/utf8.h"

extern char** environ;

namespace engine {
namespace {

// Its number, or 0 where there is no such program. What it says goes to `output`.
pid_t start(std::vector<std::string> words, int output) {
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, output, STDOUT_FILENO);
    pid_t program = 0;
    const int problem = posix_spawnp(&program, arguments[0], &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    return problem == 0 ? program : 0;
}

}  // namespace

std::unique_ptr<FileDialog> FileDialog::open(const FileWish& wish) {
    std::string kinds;
    for (const std::string& ending : wish.endings)  // which some recorders write in capitals
        for (const std::string& written : {ending, upper_case(ending)})
            kinds += (kinds.empty() ? "*." : " *.") + written;
    int ends[2];
    if (pipe2(ends, O_CLOEXEC | O_NONBLOCK) != 0) return nullptr;
    pid_t program = start({"zenity", "--file-selection", "--title=" + wish.title, "--file-filter=" + kinds}, ends[1]);
    if (!program) program = start({"kdialog", "--title", wish.title, "--getopenfilename", ".", kinds}, ends[1]);
    close(ends[1]);
    if (program) return std::unique_ptr<FileDialog>(new FileDialog(program, ends[0]));
    close(ends[0]);
    return nullptr;
}

FileDialog::~FileDialog() {
    close(output_);
    if (ended_) return;
    kill(program_, SIGTERM);
    waitpid(program_, nullptr, 0);
}

std::optional<std::filesystem::path> FileDialog::result() {
    char part[4096];
    ssize_t count = 0;
    while (!ended_ && (count = read(output_, part, sizeof part)) > 0)
        said_.append(part, static_cast<std::size_t>(count));
    if (!ended_) {
        int status = 0;
        if (count < 0 || waitpid(program_, &status, WNOHANG) == 0) return {};
        ended_ = true;
        if (!WIFEXITED(status) || WEXITSTATUS(status) != 0) said_.clear();
        if (said_.ends_with('\n')) said_.pop_back();
    }
    return said_;
}

}  // namespace engine
