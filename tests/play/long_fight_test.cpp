// People fight on the meadow for ten minutes, by everyone's rules: tools/adventure plays it.
#ifdef __GLIBC__
#include <malloc.h>
#endif

#include "tests/play/adventurer.h"
#include "tests/play/whole_game.h"

namespace {

using test::Adventurer;

class LongFight : public test::WholeGame {
protected:
    // Skipping in SetUp() keeps the test's body from running at all.
    void SetUp() override {
        if (!whole_run()) GTEST_SKIP() << "takes ten minutes";
    }

    // What the games and their world hold together.
    static double megabytes() {
#ifdef __GLIBC__
        // Counts the bytes in use, in the heap and in mapped blocks, but not freed memory the
        // allocator keeps. Elsewhere 0 is returned and the comparison in fight() always holds.
        const auto held = mallinfo2();
        return static_cast<double>(held.uordblks + held.hblkhd) / 1e6;
#else
        return 0;
#endif
    }
    std::vector<std::string> lines() {
        std::vector<std::string> identities;
        server->inside([&](const auto& workings) {
            // Accounts are numbered from 1 without gaps, so the first one without a visitor ends
            // the list. fight() compares the identities from before and after.
            for (std::int64_t account = 1; const auto* visitor = workings.world.visitor_of(account); ++account)
                identities.push_back(visitor->identity);
        });
        return identities;
    }
    // Rises whenever one is reborn.
    std::uint32_t lives() {
        // Summed over all mobs, so it doesn't matter which of them fell; the difference between
        // two calls is how many were reborn.
        std::uint32_t sum = 0;
        server->inside([&](const auto& workings) {
            workings.world.tables.mobs.each([&](const local_world::MobRow& row) { sum += row.life; });
        });
        return sum;
    }

    void fight(const std::vector<Adventurer*>& group) {
        constexpr double rooms_for_pictures = 60;  // MB that may yet be seen for the first time
        const std::vector<std::string> at_first = lines();
        const double begun = clock.seconds();
        std::array<double, 10> held{};
        for (int minute = 1; minute <= std::ssize(held); ++minute) {
            const std::uint32_t before = lives();
            // Each minute is measured from the beginning, so a long turn at the end of one doesn't
            // push back the rest. The group takes turns on this one thread.
            while (clock.seconds() - begun < 60 * minute)
                for (Adventurer* who : group) who->fight();
            const double now = held[static_cast<std::size_t>(minute - 1)] = megabytes();
            fmt::print("{} minutes: {} slimes, {:.0f} MB\n", minute, lives() - before, now);
            EXPECT_GT(lives(), before) << "nobody falls any more";
        }
        // The club comes and goes with whoever passes its door; a leak would stay.
        const auto settled = held.begin() + 2, late = held.begin() + 6;
        // Minutes 3 to 6 against 7 to 10, the first two being left out as warming up. The lowest
        // values are compared because a passing peak only raises the others: with 350 MB as the
        // earlier low, the later one must stay under 410.
        EXPECT_LT(*std::min_element(late, held.end()), *std::min_element(settled, late) + rooms_for_pictures);
        EXPECT_EQ(lines(), at_first) << "a line was dropped";
        for (Adventurer* who : group) fmt::print("{} falls\n", who->falls());
    }
};

TEST_F(LongFight, Alone) {
    reach_world();
    test::ProgramHands hands(player());
    Adventurer ada(hands, *server, clock, 1);
    fight({&ada});
}

TEST_F(LongFight, OverASlowLine) {
    reach_world();
    // Set once the world is reached, so that the delay weighs on the fight and not on the way in.
    server->inside([](const auto& workings) { workings.faults.delay = std::chrono::milliseconds(150); });
    test::ProgramHands hands(player());
    Adventurer ada(hands, *server, clock, 1);
    fight({&ada});
}

TEST_F(LongFight, BesideAnother) {
    reach_world();
    // Declared before the second program, which uses these files, and so outlives it.
    engine::MemoryUserFiles files;
    const auto second = start_program(files);
    second->reach_world();
    test::ProgramHands hands(player()), other_hands(second->player);
    Adventurer ada(hands, *server, clock, 1), rowan(other_hands, *server, clock, 2);
    fight({&ada, &rowan});
}

}  // namespace
