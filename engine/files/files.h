#pragma once
// The files that ship with the game, and the player's own.
#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/bytes.h"
#include "engine/base/json.h"
#include "engine/base/result.h"

namespace engine {

// Read only. Paths are relative, with "/", the same on every host.
class Package {
public:
    virtual ~Package() = default;
    virtual Result<Bytes> read(std::string_view path) const = 0;  // the error names the file
    virtual bool has(std::string_view path) const = 0;

    Result<Json> read_json(std::string_view path) const;
};

// Turns one of our own documents into what `read(json)` makes of it. The error names the file and what is wrong.
template <class Read>
auto read_document(const Package& package, std::string_view path, Read read)
    -> Result<std::invoke_result_t<Read, const JsonReader&>> {
    const Result<Json> document = package.read_json(path);
    if (!document) return Error{document.error()};
    const JsonReader json(*document, std::string(path));
    if constexpr (std::is_void_v<std::invoke_result_t<Read, const JsonReader&>>) {
        read(json);
        return json.done();
    } else {
        auto value = read(json);
        return json.done(std::move(value));
    }
}

// Reads our own documents one after the other and keeps the first problem, so that a part made of many needs one test:
//     Documents documents(package);
//     Parts parts{.camera = documents.load<Camera>(), .rules = documents.load<Rules>()};
//     return documents.done(std::move(parts));
// T has load(package). What can't be loaded is a plain T, never to be used.
class Documents {
public:
    explicit Documents(const Package& package) : package_(package) {}

    template <class T>
    T load() {
        auto loaded = T::load(package_);
        if (loaded) return std::move(*loaded);
        refuse(loaded.error());
        return T();
    }
    template <class Read>
    auto read(std::string_view path, Read read) {
        using Value = std::invoke_result_t<Read, const JsonReader&>;
        auto value = read_document(package_, path, read);
        if (!value) refuse(value.error());
        if constexpr (!std::is_void_v<Value>) return value ? std::move(*value) : Value();
    }

    const Package& package() const { return package_; }
    void refuse(std::string problem) {
        if (problem_.empty()) problem_ = std::move(problem);
    }
    bool sound() const { return problem_.empty(); }
    template <class T>
    Result<T> done(T value) const {
        if (!sound()) return Error{problem_};
        return value;
    }

private:
    const Package& package_;
    std::string problem_;
};

// Several folders seen as one; the first that has a file gives it.
class FolderPackage final : public Package {
public:
    explicit FolderPackage(std::vector<std::filesystem::path> folders) : folders_(std::move(folders)) {}
    Result<Bytes> read(std::string_view path) const override;
    bool has(std::string_view path) const override;

private:
    std::vector<std::filesystem::path> folders_;
};

class MemoryPackage final : public Package {
public:
    std::map<std::string, Bytes, std::less<>> files;
    Result<Bytes> read(std::string_view path) const override;
    bool has(std::string_view path) const override { return files.contains(path); }
};

// How the write of a player's file went.
class [[nodiscard]] WriteResult : public Result<void> {
public:
    enum class Failure { no_folder, not_begun, unfinished, old_one_stays };

    WriteResult() = default;
    WriteResult(std::string_view name, Failure failure);
    std::optional<Failure> failure() const { return failure_; }

private:
    std::optional<Failure> failure_;
};

// Preferences, drafts and caches of this player. A write either replaces the whole file or changes nothing.
class UserFiles {
public:
    virtual ~UserFiles() = default;
    virtual bool has(std::string_view name) const = 0;
    virtual Result<Bytes> read(std::string_view name) const = 0;
    virtual WriteResult write(std::string_view name, ByteView content) = 0;
    virtual Result<void> remove(std::string_view name) = 0;                    // a missing file is no failure
    virtual std::vector<std::string> list(std::string_view folder) const = 0;  // names, sorted

    Result<Json> read_json(std::string_view name) const;
    WriteResult write_json(std::string_view name, const Json& content);
};

class FolderUserFiles final : public UserFiles {
public:
    explicit FolderUserFiles(std::filesystem::path folder) : folder_(std::move(folder)) {}
    bool has(std::string_view name) const override;
    Result<Bytes> read(std::string_view name) const override;
    WriteResult write(std::string_view name, ByteView content) override;
    Result<void> remove(std::string_view name) override;
    std::vector<std::string> list(std::string_view folder) const override;

private:
    std::filesystem::path folder_;
};

class MemoryUserFiles final : public UserFiles {
public:
    std::map<std::string, Bytes, std::less<>> files;
    bool full = false;  // every write fails, as on a full disk
    bool has(std::string_view name) const override { return files.contains(name); }
    Result<Bytes> read(std::string_view name) const override;
    WriteResult write(std::string_view name, ByteView content) override;
    Result<void> remove(std::string_view name) override;
    std::vector<std::string> list(std::string_view folder) const override;
};

}  // namespace engine
