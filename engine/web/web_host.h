#pragma once
// A browser page as the game's window: one canvas element that fills it.
#include <map>

#include "engine/host/host.h"

namespace engine {

class WebHost final : public Host {
public:
    explicit WebHost(std::string canvas = "#game");  // a selector; a check fails without WebGL 2
    ~WebHost() override;

    const Screen& screen() const override { return screen_; }
    std::vector<HostEvent> take_events() override;
    void present() override {}  // the browser does, after the frame
    bool keeps_picture() const override { return true; }
    void set_cursor(Cursor cursor) override;
    void type_into(TextKind kind, const Rect& field, const Written& text, bool opens) override;
    void end_typing() override;
    std::string printed_on(Key key) const override { return printed_.contains(key) ? printed_.at(key) : ""; }
    std::string clipboard() override;
    void set_clipboard(std::string text) override;
    bool open_link(std::string_view url) override;
    Page* page() override;

    // Called while the page tells of a press or release: browsers open keyboards, windows and the clipboard only then.
    std::function<void()> on_act;
    void act(const InputEvent& event);
    void push(HostEvent event) override { events_.push_back(std::move(event)); }
    Result<void> set_screen(const Screen&) override { return Error{"the browser decides on the size of its window"}; }

private:
    class BrowserPage;

    void measure();
    void read_keys();
    void take_written();  // into the events

    std::string canvas_;
    int context_ = 0;
    Written written_;  // what stands in the page's own field
    Rect typed_into_;
    HeldKeys held_;
    std::map<Key, std::string> printed_;
    Screen screen_{.width = 0, .height = 0};  // until it is measured
    std::vector<HostEvent> events_;
    std::unique_ptr<BrowserPage> page_;
};

}  // namespace engine
