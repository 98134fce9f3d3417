#pragma once
// The player's own files in the browser's local storage. One item is one file, so a write is whole or nothing.
#include "engine/files/files.h"

namespace engine {

class BrowserUserFiles final : public UserFiles {
public:
    bool has(std::string_view name) const override;
    Result<Bytes> read(std::string_view name) const override;
    WriteResult write(std::string_view name, ByteView content) override;
    Result<void> remove(std::string_view name) override;
    std::vector<std::string> list(std::string_view folder) const override;
};

}  // namespace engine
