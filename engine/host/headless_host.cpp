#include "engine/host/headless_host.h"

#include "engine/host/safe_link.h"

namespace engine {

Result<std::unique_ptr<HeadlessHost>> HeadlessHost::create(const Screen& screen) {
    std::unique_ptr<HeadlessHost> host(new HeadlessHost);
    Result<std::unique_ptr<EglContext>> graphics = EglContext::create(screen.width, screen.height);
    if (!graphics) return Error{graphics.error()};
    host->graphics_ = std::move(*graphics);
    host->screen_ = screen;
    return host;
}

Result<void> HeadlessHost::set_screen(const Screen& screen) {
    if (screen.width != screen_.width || screen.height != screen_.height)
        if (Result<void> resized = graphics_->resize(screen.width, screen.height); !resized) return resized;
    screen_ = screen;
    push(HostNotice::resized);
    return {};
}

std::vector<HostEvent> HeadlessHost::take_events() {
    graphics_->resume();  // several games may take turns in one test
    return std::exchange(events_, {});
}

bool HeadlessHost::open_link(std::string_view url) {
    if (!opens_links || !is_safe_link(url)) return false;
    opened_links.emplace_back(url);
    return true;
}

}  // namespace engine
