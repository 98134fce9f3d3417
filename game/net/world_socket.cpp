#include "game/net/world_socket.h"

#include <algorithm>

namespace game {

using engine::Error;
using engine::Result;

WorldSocket::WorldSocket(engine::WebSockets& web_sockets, const Protocol& protocol)
    : web_sockets_(web_sockets), protocol_(protocol) {
    calls_.reserve(most_calls);
}

Result<void> WorldSocket::open(const std::string& url) {
    auto socket = web_sockets_.open({.url = url, .protocols = {"v2.bsatn.spacetimedb"}});
    if (!socket) return Error{"Unable to connect world socket"};
    socket_ = std::move(*socket);
    cut_ = false;
    return {};
}

void WorldSocket::close() {
    if (socket_) socket_->close();
    calls_.clear();
}

std::optional<Result<WireValue>> WorldSocket::next_message() {
    auto message = socket_->receive();
    if (!message) return {};
    incoming_ = std::move(*message);
    const engine::ByteView frame = incoming_.content;
    if (frame.size() < 2 || frame[0] != 0) return Error{"Unsupported server compression"};
    auto value = decode(frame.subspan(1), protocol_.server);
    if (!value) return Error{"Protocol error: " + value.error()};
    return value;
}

Result<void> WorldSocket::prepare_call(std::string_view reducer, WireFields arguments) {
    if (calls_.size() >= most_calls) return Error{"World connection is busy"};
    const auto described = protocol_.reducers.find(reducer);
    if (described == protocol_.reducers.end()) return Error{"Unknown command " + std::string(reducer)};
    WireWriter writer(arguments_);
    writer.write(described->second, arguments);
    prepared_ = &described->first;
    return writer.done();
}

Result<int> WorldSocket::send_call(std::int64_t now_ms) {
    ++request_id_;
    WireWriter writer(outgoing_);
    writer.write_variant(protocol_.client, "CallReducer",
                         {{"requestId", std::int64_t{request_id_}},
                          {"flags", std::int64_t{0}},
                          {"reducer", *prepared_},
                          {"args", engine::ByteView(arguments_)}});
    if (auto sent = send(writer); !sent) return Error{sent.error()};
    calls_.push_back({request_id_, prepared_, now_ms});
    return request_id_;
}

Result<void> WorldSocket::subscribe(const QuerySet& set) {
    engine::Json queries = engine::Json::array();
    for (const std::string& table : set.tables)
        if (protocol_.tables.contains(table)) queries.push_back("SELECT * FROM " + table);
    engine::Json id = engine::Json::object();
    id["id"] = set.id;
    ++request_id_;
    WireWriter writer(outgoing_);
    writer.write_variant(protocol_.client, "Subscribe",
                         {{"requestId", std::int64_t{request_id_}}, {"querySetId", &id}, {"queryStrings", &queries}});
    return send(writer);
}

Result<void> WorldSocket::send(const WireWriter& writer) {
    if (!writer.valid()) return writer.done();
    cut_ = !socket_ || !socket_->send(outgoing_);
    if (cut_) return Error{"World send failed"};
    return {};
}

bool WorldSocket::in_flight(int request) const {
    return std::any_of(calls_.begin(), calls_.end(), [&](const Call& call) { return call.request == request; });
}

std::string WorldSocket::finish_call(int request) {
    const auto call =
        std::find_if(calls_.begin(), calls_.end(), [&](const Call& sent) { return sent.request == request; });
    if (call == calls_.end()) return "";
    std::string reducer = *call->reducer;
    calls_.erase(call);
    return reducer;
}

bool WorldSocket::overdue(std::int64_t now_ms) const {  // ids grow, so the oldest call is the first
    return !calls_.empty() && now_ms - calls_.front().sent_at > longest_reply_ms;
}

}  // namespace game
