#pragma once
// The shared world: its tables, the games connected to it, and the calls they make. It knows nothing of sockets,
// and its rules (rules/) know nothing of the wire: a rule registers functions over the tables.
#include <functional>
#include <memory>
#include <set>
#include <unordered_map>

#include "engine/base/clock.h"
#include "engine/base/result.h"
#include "engine/base/signal.h"
#include "local_world/line.h"
#include "local_world/messages.h"
#include "local_world/rows.h"

namespace local_world {

using engine::Error;
using engine::Result;

constexpr std::int64_t beat_msec = 50;

// One connected game. It gets an account with the ticket it joins with.
struct Visitor : Viewer {
    std::string identity;      // 64 hexadecimal digits; the ticket is made out to it
    std::int64_t account = 0;  // 0 until it has joined

private:
    friend class World;
    Line* line = nullptr;
    std::int64_t joins_until = 0;
    std::size_t turn = 0;         // counts its beats
    std::shared_ptr<Bytes> told;  // by the last beat; its memory serves the next one, once it has been sent
    std::map<std::uint32_t, std::vector<AnyTable*>> query_sets;
};

class World {
public:
    explicit World(const engine::Clock& clock) : clock_(clock) {}

    std::unique_ptr<Listener> meet(Line& line);  // a game that has just connected, until its line ends
    Visitor& connect(Line& line, const WideNumber<32>& identity, const WideNumber<16>& connection);
    void receive(Visitor& visitor, const std::optional<GameMessage>& message);  // nothing: one that nobody can read
    void disconnect(Visitor& visitor);
    void beat();  // each beat_msec: time goes on, and everyone hears what is new

    // For the rules.
    WorldTables tables;
    engine::Signal<Visitor&> joined, left;  // both within a transaction
    engine::Signal<> beating;
    std::int64_t now() const { return clock_.unix_msec(); }
    // Seconds since the last beat, for who walks by himself. After a pause of the program nobody leaps.
    float step() const { return step_; }

    // handler: Result<void>(Visitor&, arguments…). It runs only with all arguments read and none left over; when it
    // refuses, the tables are as they were.
    template <class Handler>
    void on_call(std::string name, Handler handler) {
        add(std::move(name), std::function(std::move(handler)), false);
    }
    template <class Handler>
    void on_call_before_joining(std::string name, Handler handler) {
        add(std::move(name), std::function(std::move(handler)), true);
    }

    // Changes made outside a call, as one transaction.
    template <class Body>
    void transact(Body body) {
        body();
        end_transaction();
    }

    Visitor* visitor_of(std::int64_t account) const;  // null while it isn't here
    void hang_up(Visitor& visitor, Goodbye why, std::string_view reason) { visitor.line->hang_up(why, reason); }
    std::int64_t round_trip_msec(std::int64_t account) const {
        const Visitor* visitor = visitor_of(account);
        return visitor ? visitor->line->round_trip().count() : 0;
    }

    std::set<std::uint32_t> refused_query_sets;  // so that tests see what a game does without them

private:
    enum class Outcome { done, malformed };
    struct Call {
        std::function<Result<Outcome>(Visitor&, WireReader&)> run;
        bool before_joining = false;
    };

    static void read(WireReader& in, std::string& value) { value = in.text(); }
    static void read(WireReader& in, Bytes& value) {
        const ByteView bytes = in.bytes();
        value.assign(bytes.begin(), bytes.end());
    }
    static void read(WireReader& in, std::uint32_t& value) { value = in.u32(); }
    static void read(WireReader& in, double& value) { value = in.f64(); }

    template <class... Arguments>
    void add(std::string name, std::function<Result<void>(Visitor&, Arguments...)> handler, bool before_joining) {
        calls_[std::move(name)] = {
            [handler](Visitor& visitor, WireReader& in) -> Result<Outcome> {
                std::tuple<std::decay_t<Arguments>...> values;
                std::apply([&in](auto&... value) { (read(in, value), ...); }, values);
                if (!in.done()) return Outcome::malformed;
                const Result<void> result =
                    std::apply([&](auto&... value) { return handler(visitor, std::move(value)...); }, values);
                if (!result) return Error{result.error()};
                return Outcome::done;
            },
            before_joining};
    }

    void call(Visitor& visitor, const CallReducer& message);
    void subscribe(Visitor& visitor, const Subscribe& message);
    void send_off_idlers();
    bool end_transaction();  // true: it has changed something
    void undo();
    void write_news(Visitor& visitor, const Passage& passage, UpdateWriter& out);
    void tell(Visitor& visitor, bool looks_around);

    const engine::Clock& clock_;
    std::unordered_map<std::string, Call> calls_;
    std::vector<std::unique_ptr<Visitor>> visitors_;
    std::int64_t beat_at_ = 0;
    float step_ = 0;
    std::uint64_t transactions_ = 0, told_ = 0;  // told: those that the last beat ended with
    RowGroup rows_;                              // for whoever is being told; kept for its memory
};

}  // namespace local_world
