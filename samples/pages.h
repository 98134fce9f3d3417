#pragma once
// Pages that show every control in every state and what the canvas can do: for the eye, and as scenes for tests and
// benchmarks.
#include "engine/ui/ui.h"

namespace samples {

engine::FontRef font();  // the game's text font, straight from its drawings
engine::ThemeRef theme();

struct Page {
    std::string name;
    std::function<void(engine::Margin& into)> build;
};
const std::vector<Page>& pages();

// A layer with a button for each page above the page that was chosen. `more` pages have to outlive it.
engine::Layer& show_gallery(engine::Ui& ui, const std::vector<Page>& more = {});

// As a large dialog has them: rows of labels, buttons, fields and bars.
engine::Control& add_many_controls(engine::Control& into, int count);

}  // namespace samples
