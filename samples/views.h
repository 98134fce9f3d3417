#pragma once
// Pages that need the game's baked files, or those of the models. None where they are missing.
#include "engine/files/files.h"
#include "samples/pages.h"

namespace samples {

std::vector<Page> figure_pages(const engine::Package& package);   // characters as dialogs and the portrait show them
std::vector<Page> model_pages(const engine::Package& package);    // figures and places in three dimensions
std::vector<Page> earlier_pages(const engine::Package& package);  // what the game once looked like

inline std::vector<Page> views(const engine::Package& package) {
    std::vector<Page> all;
    for (const auto& load : {figure_pages, model_pages, earlier_pages})
        for (Page& page : load(package)) all.push_back(std::move(page));
    return all;
}

}  // namespace samples
