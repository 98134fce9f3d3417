#include "local_world/requests.h"

#include "local_world/report.h"

namespace local_world {

ApiReply refusal(int status, std::string_view text) { return {status, {{"error", text}}, {}}; }

ApiReply broken(std::string_view problem) {
    report(problem);
    return refusal(500, "Service unavailable");
}

}  // namespace local_world
