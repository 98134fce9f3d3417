#include "local_world/requests.h"

#include "local_world/report.h"

namespace local_world {

ApiReply refusal(int status, std::string_view text) { return {status, {{"error", text}}, {}}; }

ApiReply masters_only() { return refusal(403, "Only game masters can do this"); }

ApiReply broken(std::string_view problem) {
    report(problem);
    return refusal(500, "Service unavailable");
}

void Requests::for_masters(std::string path, Answer answer, std::string method) {
    on(
        std::move(path),
        [answer = std::move(answer)](const Account& account, const engine::Json& body) {
            return account.game_master() ? answer(account, body) : masters_only();
        },
        std::move(method));
}

}  // namespace local_world
