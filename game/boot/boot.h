#pragma once
// The first scene: from the start screen through the sign-in into the world. It owns the connection until it hands it
// over. In a browser the page around the game signs the player in, and the boot waits for it to ask for entry.
#include "engine/app/stage.h"
#include "game/boot/build.h"
#include "game/boot/entry_timing.h"
#include "game/boot/name_sign.h"
#include "game/boot/sparkles.h"
#include "game/boot/startup_policy.h"
#include "game/entry/entry_flow.h"
#include "game/entry/loading_tips.h"
#include "game/entry/login_gallery.h"
#include "game/entry/sign_in_dialog.h"
#include "game/sound/sounds.h"

namespace game {

class Boot final : public engine::Scene, private SignInHost {
public:
    // What outlives every scene. `tasks` run on after the boot is gone.
    struct Surroundings {
        engine::Services& services;
        const Interface& interface;
        EntryFlow& entry_flow;
        Sounds& sounds;
        engine::Tasks& tasks;
        std::string server;
        Build build;
        WalletPlugin* wallet = nullptr;  // where the device has one
        SecureSessionPlugin* kept_session = nullptr;
    };

    explicit Boot(const Surroundings& surroundings);

    void enter() override;
    void leave() override;
    void update(double seconds) override;
    void notice(engine::HostNotice notice) override;

private:
    enum class Phase { intro, login, loading, game };

    void refuse(const std::string& problem);

    // The start screen.
    void build_screen();
    void add_sound_buttons();
    void place_sound_buttons();
    void place_name();
    void lay_out();
    void show_login();
    void load_failed();

    // SignInHost
    WorldConnection& connection() override { return *connection_; }
    bool offers_sign_in() const override { return phase_ == Phase::login; }
    const std::string& guest() const override { return around_.entry_flow.farewell.guest(); }
    engine::Task<bool> may_lose_guest() override { return around_.entry_flow.farewell.agrees("Sign in"); }
    void enter_game() override;
    void dismiss_login() override;

    // Into the world.
    void request_scene();
    engine::Task<> load_world();
    engine::Task<> load_world_for_page();
    engine::Task<bool> scene_loaded(double from, double to);  // moves the bar meanwhile
    engine::Task<std::unique_ptr<ConnectedScene>> open_scene(double percent);
    void hand_over(std::unique_ptr<ConnectedScene> world);

    // The page around the game.
    void start_for_page();
    void poll_page();
    void fail_for_page(const std::string& message);

    const Surroundings around_;
    engine::Services& services_;
    engine::Page* const page_;
    StartupPolicy policy_;
    std::unique_ptr<WorldConnection> connection_;

    Phase phase_ = Phase::intro;
    double elapsed_ = 0;  // seconds of the intro
    bool wait_for_continue_ = false, paused_ = false;
    bool page_attempt_ = false;

    engine::Owned<engine::Layer> layer_;
    LoginGallery* gallery_ = nullptr;
    Sparkles* sparkles_ = nullptr;
    NameSign* name_ = nullptr;
    engine::Button* continue_ = nullptr;
    engine::Owned<engine::Layer> sound_layer_;  // above the dialog: one may want silence while signing in
    engine::Box* sound_buttons_ = nullptr;
    engine::Button *music_ = nullptr, *ui_sounds_ = nullptr;  // the first: only where there is some
    bool sounds_in_row_ = false;
    engine::Connections mutes_shown_;
    engine::Owned<engine::Layer> tips_layer_;  // above the overlay, or nobody could read them
    LoadingTips* tips_ = nullptr;
    std::optional<SignInDialog> dialog_;
    engine::Connection resized_;

    std::shared_ptr<engine::SceneLoad> load_;
    EntryTiming timing_;
    engine::Tasks tasks_;
};

}  // namespace game
