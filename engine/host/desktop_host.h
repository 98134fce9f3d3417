#pragma once
// A window on the player's desktop, with mouse, keyboard and touch screen.
#include <array>
#include <memory>

#include "engine/base/result.h"
#include "engine/files/files.h"
#include "engine/host/host.h"
#include "engine/host/window_place.h"

struct SDL_Cursor;
struct SDL_Window;
union SDL_Event;

namespace engine {

class DesktopHost final : public Host {
public:
    // `kept`: where the window's place is remembered, and outlives it. Null: each time the same size.
    static Result<std::unique_ptr<DesktopHost>> open(const std::string& title, UserFiles* kept = nullptr);
    ~DesktopHost() override;

    const Screen& screen() const override { return screen_; }
    std::vector<HostEvent> take_events() override;
    void present() override;
    bool keeps_picture() const override { return true; }
    bool is_seen() const override;

    void set_cursor(Cursor cursor) override;
    void type_into(TextKind kind, const Rect& field, const Written& text, bool opens) override;
    void end_typing() override;
    std::string printed_on(Key key) const override;
    std::string clipboard() override;
    void set_clipboard(std::string text) override;
    bool open_link(std::string_view url) override;
    std::string platform() const override;

    void push(HostEvent event) override { events_.push_back(std::move(event)); }
    Result<void> set_screen(const Screen& screen) override;

private:
    std::unique_ptr<FileChoice> open_file_dialog(const FileWish& wish) override;
    DesktopHost() = default;
    void take(const SDL_Event& event);
    void take_window_event(int what);
    void take_finger(const SDL_Event& event);
    void push_composed(const char* text);
    void measure();
    void keep_place();
    void toggle_full_screen();
    double pixels_per_point() const;  // of a window on a dense screen
    int finger_index(std::int64_t id, bool lifted);

    SDL_Window* window_ = nullptr;
    void* context_ = nullptr;
    std::array<SDL_Cursor*, 3> cursors_{};
    UserFiles* kept_ = nullptr;
    WindowPlace place_;
    std::optional<std::uint64_t> moved_at_;  // ms; while it moves, the system tells half of it
    Screen screen_;
    std::vector<HostEvent> events_;
    Rect typed_into_;
    bool composing_ = false;                            // an input method is
    std::vector<std::optional<std::int64_t>> fingers_;  // on the screen, by their index
};

}  // namespace engine
