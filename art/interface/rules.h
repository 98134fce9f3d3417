#pragma once
// Rules that hand-written data must keep, or the bake fails with the place that breaks one.
#include "art/core/bakery.h"

namespace art {

// Reads a document, lets `rules` look at it, and returns it.
template <class Rules>
engine::Json checked(Tray& tray, const std::string& path, Rules rules) {
    engine::Json document = tray.json(path);
    const engine::JsonReader reader(document, path);
    rules(reader);
    if (const auto good = reader.done(); !good) tray.fail(good.error());
    return document;
}

}  // namespace art
