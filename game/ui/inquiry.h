#pragma once
// A question to the server for which a dialog waits. Meanwhile its controls rest and a line says what happens. A
// failure is said there too; an answer that comes after the player has left, or asked again, is dropped. When the line
// breaks, a question that only reads is asked again once the world is back.
//     Task<> PartyDialog::invite(std::string id) {
//         const auto answer = co_await inquiry_.ask("/api/party/invite", {{"id", id}}, "Inviting…");
//         if (answer) show(*answer);
//     }
#include "engine/ui/label.h"
#include "game/net/world_link.h"
#include "game/ui/state_line.h"

namespace game {

class Inquiry {
public:
    // What rests are the buttons and fields inside a control, but never what closes it, nor what is marked "awake"
    // because it only shows what is known.
    Inquiry(WorldLink world, engine::Control& resting, engine::Label& line);
    Inquiry(WorldLink world, engine::Control& resting, StateLine& line);

    engine::Task<std::optional<engine::Json>> ask(std::string path, engine::Json body, std::string_view meanwhile,
                                                  std::string method = "POST");
    // The same, but a refusal is the asker's business. Nothing: the answer came too late.
    engine::Task<std::optional<ApiResult>> ask_plainly(std::string path, engine::Json body, std::string_view meanwhile,
                                                       std::string method = "POST");
    bool busy() const { return busy_; }
    void forget();  // the player has left: its controls can be used again, and no answer counts

private:
    void rest();
    void wake();

    const WorldLink world_;
    engine::Handle<engine::Control> resting_;
    const std::function<void(std::string, Tone)> tell_;
    std::vector<engine::Handle<engine::Control>> asleep_;
    engine::Epoch question_;
    bool busy_ = false;
};

}  // namespace game
