/*
 * Bakes jobs on several threads and skips those whose code, inputs and outputs still match the
 * digests noted by the last bake. Adding a job turns the names it comes after into indices of
 * earlier entries, so there can be no cycle. A bake resets the trays, lets the crew work through
 * the entries, then writes new notes. One mutex guards the states and the outcome; jobs run
 * outside it, and others look into a tray's list of written files only once its job is done.
 */
#include "art/core/bakery.h"

#include <fstream>
#include <sstream>
#include <thread>

#include "engine/base/check.h"
#include "engine/base/digest.h"

namespace art {
namespace fs = std::filesystem;
namespace {

std::optional<std::string> load(const fs::path& path) {
    std::ifstream in(path, std::ios::binary);
    // On some platforms a stream opens a folder without complaint, so that is asked separately.
    if (!in || fs::is_directory(path)) return std::nullopt;
    std::ostringstream out;
    out << in.rdbuf();
    return std::move(out).str();
}

// Whoever reads the file meanwhile sees the old or the new one, never half of it.
bool store(const fs::path& path, std::string_view bytes) {
    std::error_code error;
    fs::create_directories(path.parent_path(), error);
    fs::path part = path;
    part += ".part";
    std::ofstream out(part, std::ios::binary);
    out << bytes;
    // Closing flushes, so a full disk shows here at the latest, before the rename puts the new
    // file in place of the old.
    out.close();
    if (out) fs::rename(part, path, error);
    return out && !error;
}

fs::path notes_path(const Bakery::Place& place) { return place.to.string() + ".json"; }

}  // namespace

std::string Tray::read(const std::string& path) {
    std::optional<std::string> bytes;
    // Files of earlier jobs come first, then the folders in their order. A missing file is noted
    // as a problem and read as empty, so the job goes on and can report more than one.
    if (bakery_->made_by(job_, path)) bytes = load(bakery_->place_.to / path);
    for (const fs::path& folder : bakery_->place_.from)
        if (!bytes) bytes = load(folder / path);
    if (!bytes) fail("there is no " + path);
    read_[path] = bytes ? engine::sha256_hex(*bytes) : "";
    return bytes.value_or("");
}

engine::Json Tray::json(const std::string& path) {
    engine::Result<engine::Json> document = engine::parse_json(read(path));
    if (!document) fail(path + ": " + document.error());
    return document ? *document : engine::Json::object();
}

void Tray::write(const std::string& path, std::string_view bytes) {
    if (!store(bakery_->place_.to / path, bytes)) fail("cannot write " + path);
    wrote_[path] = engine::sha256_hex(bytes);
}

void Tray::write_json(const std::string& path, const engine::Json& document) {
    write(path, engine::write_json(document));
}

void Bakery::add(Job job) {
    Entry entry;
    entry.job = std::move(job);
    for (const std::string& wanted : entry.job.after) {
        const bool many = wanted.ends_with('*');
        // many counts as 1 and cuts off the star: "figures/body-*" looks for names that start with
        // "figures/body-".
        const std::string start = wanted.substr(0, wanted.size() - many);
        const std::size_t before = entry.after.size();
        for (std::size_t i = 0; i < entries_.size(); i++)
            if (many ? entries_[i].job.name.starts_with(start) : entries_[i].job.name == start)
                entry.after.push_back(i);
        engine::check(entry.after.size() > before, entry.job.name + " comes after the unknown job " + wanted);
    }
    entries_.push_back(std::move(entry));
}

// Looks only at the jobs named directly, not at those they come after in turn, so a job must name
// each one whose files it reads.
const std::string* Bakery::made_by(std::size_t job, const std::string& path) const {
    for (const std::size_t earlier : entries_[job].after)
        if (auto it = entries_[earlier].tray.wrote_.find(path); it != entries_[earlier].tray.wrote_.end())
            return &it->second;
    return nullptr;
}

const std::string& Bakery::code_of(const Entry& entry) const {
    return place_.code.at(entry.job.name.substr(0, entry.job.name.find('/')));
}

bool Bakery::unchanged(const Entry& entry, const engine::Json& note) const {
    if (engine::text_or(note, "code") != code_of(entry)) return false;
    // The index comes from the address, so entry must be the element of entries_ itself and never
    // a copy.
    const std::size_t job = static_cast<std::size_t>(&entry - entries_.data());
    for (const auto& [path, digest] : note.at("read").items()) {
        std::optional<std::string> now;
        // Follows the same order as Tray::read. An earlier job that ran again but wrote the same
        // bytes has the same digest and causes no further work.
        if (const std::string* made = made_by(job, path)) now = *made;
        for (const fs::path& folder : place_.from)
            if (!now)
                if (const auto bytes = load(folder / path)) now = engine::sha256_hex(*bytes);
        // A file that is gone leaves now empty, which equals no digest and so counts as a change.
        if (now != digest.get<std::string>()) return false;
    }
    for (const auto& [path, digest] : note.at("wrote").items()) {
        const auto bytes = load(place_.to / path);
        if (!bytes || engine::sha256_hex(*bytes) != digest.get<std::string>()) return false;
    }
    return true;
}

void Bakery::run(Entry& entry) {
    // An exception that left the thread would end the whole program.
    try {
        entry.job.bake(entry.tray);
    } catch (const std::exception& e) {  // the JSON library throws when a document lacks what a job asks it for
        entry.tray.fail(e.what());
    }
}

// One thread of the crew: takes the next job whose predecessors are done, until none is left.
void Bakery::work(std::unique_lock<std::mutex>& lock, const engine::Json& notes, Outcome& outcome) {
    auto in_state = [&](State state) { return [this, state](std::size_t i) { return entries_[i].state == state; }; };
    for (;;) {
        Entry* next = nullptr;
        bool waiting = false;
        // Entries come after lower indices only, so one pass carries a failure down a whole chain:
        // if A failed, B after A and C after B fail in the same pass, without running.
        for (Entry& e : entries_) {
            if (e.state != State::waiting) continue;
            if (std::any_of(e.after.begin(), e.after.end(), in_state(State::failed)))
                e.state = State::failed;
            else if (waiting = true; !next && std::all_of(e.after.begin(), e.after.end(), in_state(State::done)))
                next = &e;
        }
        if (!waiting) return finished_.notify_all();
        if (!next) {
            // The first job still waiting has a predecessor that is running, and its end wakes
            // this thread to look again.
            finished_.wait(lock);
            continue;
        }
        next->state = State::running;
        lock.unlock();
        const engine::Json* note = engine::find(notes, next->job.name);
        const bool keep = note && unchanged(*next, *note);
        if (keep) {
            // A skipped job gets its digests from the notes, because later jobs and the sweep look
            // for its files in the tray.
            next->tray.read_ = note->at("read").get<Tray::Digests>();
            next->tray.wrote_ = note->at("wrote").get<Tray::Digests>();
        } else {
            run(*next);
        }
        lock.lock();
        ++(keep ? outcome.unchanged : outcome.baked);
        next->state = next->tray.problems_.empty() ? State::done : State::failed;
        for (const std::string& problem : next->tray.problems_)
            outcome.problems.push_back(next->job.name + ": " + problem);
        finished_.notify_all();
    }
}

// Files that an earlier bake wrote and nobody writes any more.
void Bakery::sweep(const engine::Json& notes) const {
    for (const auto& note : notes.items())
        for (const auto& file : note.value().at("wrote").items()) {
            const bool wanted = std::any_of(entries_.begin(), entries_.end(),
                                            [&](const Entry& e) { return e.tray.wrote_.contains(file.key()); });
            if (!wanted) fs::remove(place_.to / file.key());
        }
}

Bakery::Outcome Bakery::bake(const Place& place) {
    place_ = place;
    for (std::size_t i = 0; i < entries_.size(); i++) {
        entries_[i].state = State::waiting;
        entries_[i].tray = {};
        entries_[i].tray.bakery_ = this;
        entries_[i].tray.job_ = i;
    }
    const auto parsed = engine::parse_json(load(notes_path(place)).value_or("{}"));
    const engine::Json notes = parsed ? *parsed : engine::Json::object();

    Outcome outcome;
    std::mutex mutex;
    std::vector<std::thread> crew;
    for (unsigned i = 0; i < std::max(1u, place.threads); i++)
        crew.emplace_back([&] {
            std::unique_lock lock(mutex);
            work(lock, notes, outcome);
        });
    for (std::thread& t : crew) t.join();

    engine::Json now = engine::Json::object();
    // Failed jobs get no note and therefore run again next time.
    for (const Entry& e : entries_)
        if (e.state == State::done)
            now[e.job.name] = {{"code", code_of(e)}, {"read", e.tray.read_}, {"wrote", e.tray.wrote_}};
    // After a failure some jobs have not written their files, and the sweep would take those of
    // the last bake for unwanted.
    if (outcome.problems.empty()) sweep(notes);
    store(notes_path(place), engine::write_json(now, engine::JsonStyle::indented));
    return outcome;
}

}  // namespace art
