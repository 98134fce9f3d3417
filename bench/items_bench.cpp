// The bag with as many cards as it may hold: the frame that opens it, and the one that takes the world's answer.
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include "bench/data.h"
#include "engine/app/application.h"
#include "engine/host/headless_host.h"
#include "engine/net/scripted.h"
#include "game/items/bag_dialog.h"
#include "game/net/world_connection.h"

namespace {

using namespace game;
using bench::sound;

// Every card differs from the others, so each has a stack of its own.
std::string full_bag() {
    constexpr const char* kinds[] = {"tamrik", "verdant_hat", "verdant_boots", "hp_potion", "lightsaber"};
    constexpr const char* rarities[] = {"common", "uncommon", "rare", "epic", "legendary", "mythic"};
    std::string items = R"({"id":"coat","kind":"verdant_coat","equipped":true})";
    // With the coat that makes 500. Kind and rarity alone repeat after 30 cards: 0 and 30 are both
    // a common tamrik, and it is the power, 0 against 30, that tells their stats apart.
    for (int i = 0; i < 499; ++i)
        items += fmt::format(
            R"(,{{"id":"i{}","kind":"{}","rarity":"{}","quantity":1,"createdAt":{},"stats":{{"power":{},"reach":2.5}}}})",
            i, kinds[i % 5], rarities[i % 6], i, i);
    return R"({"items":[)" + items + R"(],"mount":null,"progress":{"level":3,"totalExp":250}})";
}

// A base of Game and not a member, so that all of this exists before Game's own members, whose
// initialisers already use the application, the scheduler and the scripted network. The
// application refers to the others and so comes last.
struct Machine {
    engine::SystemClock clock;
    engine::Random random{1};
    engine::Scheduler scheduler{clock};
    const engine::Package& package = bench::package();
    engine::MemoryUserFiles user_files;
    engine::ScriptedHttp http{scheduler};
    engine::ScriptedWebSockets sockets;
    engine::SilentSpeaker speaker;
    std::unique_ptr<engine::HeadlessHost> host = *engine::HeadlessHost::create();
    engine::Application application{
        engine::Machine{clock, random, scheduler, package, user_files, http, sockets, *host, speaker}};
};

struct Game : Machine {
    Game() {
        connection.enter_scene();
        // Loading is a coroutine, so the scheduler is run by hand until it has finished. The items
        // and the bag need the wardrobe, which is why the bag is an optional that is filled
        // afterwards.
        tasks.start(read_wardrobe());
        while (!tasks.empty()) scheduler.run();
        engine::Documents documents(package);
        items = ItemParts::read(documents, wardrobe->view_sha256());
        bag.emplace(application.services(), *interface, connection, items, wardrobe);
        // One whole opening before anything is timed. It also leaves the bag open, which the
        // benchmarks rely on, as their loops begin by closing it.
        open();
        application.frame();
        take();
        settle();
    }
    engine::Task<> read_wardrobe() { wardrobe = sound(co_await Wardrobe::load(package, scheduler)); }

    void open() { bag->open(); }
    void take() {  // what was asked for
        // The size is read anew each time, so a request that is made while another is being
        // answered gets its answer too.
        for (; answered < http.calls.size(); ++answered) http.calls[answered].reply.resolve(answer);
        application.frame();
    }
    void settle() {
        for (int i = 0; i < 10; ++i) application.frame();
    }
    void close() {
        // Answers what is still open first, so that no request of this round is left for the next
        // one. The bag has to be the top window here.
        take();
        application.services().ui.top_window()->request_close();
        settle();
    }

    std::unique_ptr<Interface> interface = sound(Interface::open(application.services()));
    WorldConnection connection{
        scheduler, random, http, sockets, sound(ConnectionData::load(package)), {.origin = "https://game.test"}};
    const engine::HttpReply answer = engine::ScriptedHttp::answer(200, full_bag());
    // Index of the first call without an answer. It is never reset, since the list of calls is
    // only read here, and so no call is resolved twice.
    std::size_t answered = 0;
    std::shared_ptr<Wardrobe> wardrobe;
    engine::Tasks tasks;
    ItemParts items;
    std::optional<BagDialog> bag;
};

void open_with_500_cards(benchmark::State& state) {
    Game game;
    for (auto _ : state) {
        state.PauseTiming();
        game.close();
        state.ResumeTiming();
        // Just the opening and its first frame are timed. The answer is held back until close()
        // gives it, untimed, in the next round.
        game.open();
        game.application.frame();
    }
}
BENCHMARK(open_with_500_cards)->Unit(benchmark::kMillisecond);

void take_500_cards(benchmark::State& state) {
    Game game;
    for (auto _ : state) {
        state.PauseTiming();
        game.close();
        game.open();
        game.application.frame();
        state.ResumeTiming();
        // The bag is already open and drawn, so this times the reply with all cards and the one
        // frame that follows it.
        game.take();
    }
}
BENCHMARK(take_500_cards)->Unit(benchmark::kMillisecond);

}  // namespace
