/*
 * Reads a packaged sound and decodes it only if its SHA-256 matches the expected one; each failure
 * comes back as an error.
 */
#include "game/sound/cue_file.h"

#include "engine/base/digest.h"

namespace game {

engine::Result<engine::ClipRef> load_cue_file(const engine::Package& package, const std::string& path,
                                              const std::string& sha256) {
    auto file = package.read(path);
    if (!file) return engine::Error{file.error()};
    // Compared as text, so the case of the hex digits counts.
    if (engine::sha256_hex(*file) != sha256) return engine::Error{path + ": not the file that was shipped"};
    auto clip = engine::Clip::decode(*std::move(file));
    if (!clip) return engine::Error{path + ": " + clip.error()};
    return clip;
}

}  // namespace game
