#include "game/first_scene.h"

#include "engine/ui/ui.h"

namespace game {
namespace {

constexpr std::string_view fonts = "ports/synchronization-v1/cyber-ui-v1/fonts/";

class TitleScene final : public engine::Scene {
public:
    TitleScene(engine::Services& services, const StartOptions& options) : layer_(services.ui.add<engine::Layer>(0)) {
        auto& column = layer_->add<engine::Column>(12);
        column.attach({0.5, 0.5});
        auto& title = column.add<engine::Label>("Brackenfold");
        title.restyle().font_size = 64;
        title.align(engine::Align::center, engine::Align::center);
        column.add<engine::Label>(options.server.empty() ? "No server" : options.server)
            .align(engine::Align::center, engine::Align::center);
    }

private:
    engine::Owned<engine::Layer> layer_;
};

}  // namespace

engine::Result<engine::ThemeRef> make_theme(const engine::Package& package) {
    const auto load = [&](std::string_view file) -> engine::Result<std::shared_ptr<engine::Font>> {
        engine::Result<engine::Bytes> bytes = package.read(std::string(fonts).append(file));
        if (!bytes) return engine::Error{bytes.error()};
        return engine::Font::load(std::move(*bytes));
    };
    auto font = load("BrackenfoldPixelReadable-v2.ttf");
    if (!font) return engine::Error{font.error()};
    return std::make_shared<const engine::Theme>(engine::plain_theme(*font));
}

std::unique_ptr<engine::Scene> make_first_scene(engine::Services& services, const StartOptions& options) {
    return std::make_unique<TitleScene>(services, options);
}

}  // namespace game
