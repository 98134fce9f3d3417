#pragma once
// A window made of memory: pictures are drawn by software where there is no graphics card, and events are
// what somebody pushes. Needs no display server.
#include <map>

#include "engine/host/egl_context.h"
#include "engine/host/host.h"

namespace engine {

class HeadlessHost final : public Host {
public:
    static Result<std::unique_ptr<HeadlessHost>> create(const Screen& screen = {});

    const Screen& screen() const override { return screen_; }
    Result<void> set_screen(const Screen& screen) override;
    std::vector<HostEvent> take_events() override;
    void push(HostEvent event) override { events_.push_back(std::move(event)); }
    void present() override { ++pictures_; }
    bool keeps_picture() const override { return true; }
    bool is_seen() const override { return seen; }

    void set_cursor(Cursor wanted) override { cursor = wanted; }
    void type_into(TextKind kind, const Rect&, const Written&, bool) override { typing = kind; }
    void end_typing() override { typing = TextKind::none; }
    std::string printed_on(Key key) const override { return printed.contains(key) ? printed.at(key) : ""; }
    std::string clipboard() override { return clip_; }
    void set_clipboard(std::string text) override { clip_ = std::move(text); }
    bool open_link(std::string_view url) override;
    std::string platform() const override { return platform_name; }

    int pictures() const { return pictures_; }  // shown so far
    bool seen = true;
    Cursor cursor = Cursor::arrow;
    TextKind typing = TextKind::none;
    std::vector<std::string> opened_links;
    bool opens_links = true;
    std::string platform_name;
    std::map<Key, std::string> printed;

private:
    HeadlessHost() = default;

    std::unique_ptr<EglContext> graphics_;
    Screen screen_;
    std::vector<HostEvent> events_;
    std::string clip_;
    int pictures_ = 0;
};

}  // namespace engine
