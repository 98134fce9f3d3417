#pragma once
// The certificate that this machine's games trust. It is signed once by an authority whose key is thrown away at
// once, so that nobody can ever sign another site in its name.
#include <filesystem>

#include "engine/base/result.h"

namespace local_world {

struct Certificates {
    std::filesystem::path authority;  // ca.pem: what a game is told to trust
    std::filesystem::path chain;      // server.pem
    std::filesystem::path key;        // server-key.pem, readable by its owner only
};

// Those in the folder, made anew where they are missing, broken or soon too old. They are for this machine alone, or
// for an address that it has in a network.
engine::Result<Certificates> prepare_certificates(const std::filesystem::path& folder, std::int64_t now_msec,
                                                  const std::string& address = {});

// The authority's certificate as phones want it to install it; empty where it can't be read.
std::string authority_for_phones(const Certificates& certificates);

}  // namespace local_world
