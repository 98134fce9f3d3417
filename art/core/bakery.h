#pragma once
// Runs the jobs that make the game's baked files: in parallel, and again only when something they read or their own
// code changed. A job that comes after others can pin their files, so digests are written from the bottom up.
#include <condition_variable>
#include <filesystem>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/json.h"

namespace art {

class Bakery;

// What one job has before it. Paths are those of the game's package, "ports/…". Everything read is remembered, so that
// the job runs again when it changes.
class Tray {
public:
    // A file of one of the jobs this one comes after, else of the folders that Bakery::Place names.
    std::string read(const std::string& path);
    engine::Json json(const std::string& path);
    std::string digest(const std::string& path) { return read(path), read_.at(path); }
    engine::Json pin(const std::string& path) { return {{"path", path}, {"sha256", digest(path)}}; }

    void write(const std::string& path, std::string_view bytes);
    void write_json(const std::string& path, const engine::Json& document);
    // The digest of what this job wrote itself.
    const std::string& written(const std::string& path) const { return wrote_.at(path); }

    // A rule is broken: the job and the whole bake fail, and say so.
    void fail(const std::string& what) { problems_.push_back(what); }

private:
    friend class Bakery;
    using Digests = std::map<std::string, std::string>;

    const Bakery* bakery_ = nullptr;
    std::size_t job_ = 0;
    Digests read_, wrote_;
    std::vector<std::string> problems_;
};

struct Job {
    std::string name;                // "figures/unarmed": the folder of art/ that owns it, then what it makes
    std::vector<std::string> after;  // jobs added earlier whose files this one reads; "figures/body-*" names many
    std::function<void(Tray&)> bake;
};

class Bakery {
public:
    struct Place {
        std::vector<std::filesystem::path> from;  // folders of shipped data
        std::filesystem::path to;                 // what was made is noted beside it, in <to>.json
        std::map<std::string, std::string> code;  // folder of art/ → digest of its compiled code
        unsigned threads = 1;
    };
    struct Outcome {
        std::size_t baked = 0, unchanged = 0;
        std::vector<std::string> problems;
    };

    void add(Job job);
    Outcome bake(const Place& place);

private:
    friend class Tray;
    enum class State { waiting, running, done, failed };
    struct Entry {
        Job job;
        std::vector<std::size_t> after;
        State state = State::waiting;
        Tray tray;
    };

    const std::string* made_by(std::size_t job, const std::string& path) const;
    bool unchanged(const Entry& entry, const engine::Json& note) const;
    void run(Entry& entry);
    void work(std::unique_lock<std::mutex>& lock, const engine::Json& notes, Outcome& outcome);
    const std::string& code_of(const Entry& entry) const;
    void sweep(const engine::Json& notes) const;

    std::vector<Entry> entries_;
    Place place_;
    std::condition_variable finished_;
};

}  // namespace art
