/*
 * Puts files into one folder, making the folders between as needed. Both ways of writing go
 * through write(), which keeps one flag for the whole run, and done() turns it into an exit code.
 */
#pragma once
// The folder that a program of ours fills with data.
#include <fmt/core.h>

#include <filesystem>
#include <fstream>

#include "engine/base/bytes.h"
#include "engine/base/json.h"

namespace models {

class Output {
public:
    explicit Output(std::filesystem::path folder) : folder_(std::move(folder)) {}

    void write(const std::filesystem::path& name, engine::ByteView content) {
        std::filesystem::create_directories((folder_ / name).parent_path());
        // An existing file is replaced. Binary mode keeps bytes that look like line ends as they
        // are.
        std::ofstream file(folder_ / name, std::ios::binary);
        file.write(reinterpret_cast<const char*>(content.data()), std::streamsize(content.size()));
        // Once false, this stays false, whatever later files do.
        written_ = written_ && file.good();
    }
    void write_json(const std::filesystem::path& name, const engine::Json& document) {
        write(name, engine::as_bytes(document.dump()));
    }
    int done() const {  // for main to return
        if (!written_) fmt::print(stderr, "nothing can be written to {}\n", folder_.string());
        return written_ ? 0 : 1;
    }

private:
    const std::filesystem::path folder_;
    bool written_ = true;
};

}  // namespace models
