#include "game/entry/scene_hand_over.h"

#include "engine/ui/button.h"
#include "engine/ui/ui.h"
#include "game/view/draw_order.h"

namespace game {

SceneHandOver::SceneHandOver(engine::Services& services, const Interface& interface, std::string scene,
                             std::unique_ptr<WorldConnection> connection, EntryFlow& entry_flow)
    : services_(services),
      interface_(interface),
      scene_(std::move(scene)),
      connection_(std::move(connection)),
      entry_flow_(entry_flow) {}

void SceneHandOver::enter() {
    layer_ = services_.ui.add<engine::Layer>(layer::start);
    const auto& pictures = LoginGallery::scene_keys;
    const auto picture = services_.random.integer(0, static_cast<std::int64_t>(pictures.size()) - 1);
    gallery_ = &layer_->add<LoginGallery>(services_.package, "ports/slice-of-life-art-v1/",
                                          pictures[static_cast<std::size_t>(picture)]);
    tips_ = &layer_->add<LoadingTips>("Loading Brackenfold…", LoadingTips::any_tip(services_.random), interface_.theme);
    load_ = services_.stage.load(scene_);
    if (!load_) fail();
}

void SceneHandOver::leave() {
    if (!connection_) return;
    connection_->stop_world("Scene handoff closed");
    connection_->leave_scene();
}

void SceneHandOver::update(double dt) {
    if (connection_) connection_->update();
    gallery_->update(dt);
    tips_->update(dt);
    if (!std::exchange(seen_, true) || failed_ || load_->status() == engine::SceneLoad::Status::loading) return;
    if (load_->status() == engine::SceneLoad::Status::failed) return fail();
    services_.stage.at_frame_end([this] { open(); });
}

void SceneHandOver::notice(engine::HostNotice notice) {
    if (connection_) connection_->notice(notice);
}

void SceneHandOver::open() {
    if (!load_ || services_.stage.current() != this) return;
    std::unique_ptr<engine::Scene> scene = std::exchange(load_, nullptr)->take();
    auto* next = dynamic_cast<ConnectedScene*>(scene.get());
    if (!next) return fail();
    next->startup_connection = std::move(connection_);
    services_.stage.show(std::move(scene));
    entry_flow_.keep(std::move(layer_));
}

void SceneHandOver::fail() {
    failed_ = true;
    tips_->set_phase("Room unavailable. Return to welcome to retry.");
    auto& back = layer_->add<engine::Button>("Welcome", [this] {
        services_.stage.at_frame_end([&flow = entry_flow_] { flow.return_to_login(EntryFlow::Opening::welcome); });
    });
    back.place({24, 24, 200, 52});
}

}  // namespace game
