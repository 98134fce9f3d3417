/*
 * Gives sound tests a headless game with a package in memory: they write files into it, let the
 * player run and record what reaches the speaker. The game is built before a derived fixture ships
 * its files, so whatever reads them has to be made after that.
 */
#pragma once
// A game whose shipped sounds a test makes itself, and hears.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/digest.h"
#include "tests/support/headless_game.h"

namespace game {

struct ShippedSounds : testing::Test {
    using Json = engine::Json;

    // A square wave, in the format of the game's sounds.
    static std::string wav(double seconds, unsigned channels = 1, unsigned bits = 16) {
        std::string file = "RIFF....WAVEfmt ";
        const auto put = [&](unsigned number, int bytes) {
            // Lowest byte first, as WAV wants its numbers.
            for (; bytes > 0; --bytes, number >>= 8) file += static_cast<char>(number);
        };
        const unsigned samples = static_cast<unsigned>(seconds * 48000) * channels;
        put(16, 4), put(1, 2), put(channels, 2), put(48000, 4), put(48000 * channels * 2, 4), put(2 * channels, 2);
        // bits changes this field alone; the samples below stay 2 bytes wide.
        put(bits, 2), file += "data", put(2 * samples, 4);
        // 48 samples up and 48 down make 500 Hz on one channel; 0x10000 - 8000 is -8000 in 16
        // bits.
        for (unsigned i = 0; i < samples; ++i) put(i % 96 < 48 ? 8000 : 0x10000 - 8000, 2);
        return file;
    }
    void ship(const std::string& path, const std::string& file) {
        package.files[path] = engine::Bytes(file.begin(), file.end());
    }
    std::string digest(const std::string& path) const {
        const auto file = package.files.find(path);
        // A missing file still gets a text of the right length, so a catalog can name it.
        return file == package.files.end() ? std::string(64, '0') : engine::sha256_hex(file->second);
    }

    // The loudest of what is heard meanwhile.
    double level(double seconds = 0.05) {
        std::vector<float> heard;
        machine.speaker.record_into(&heard);
        player.wait(seconds);
        machine.speaker.record_into(nullptr);
        return *std::max_element(heard.begin(), heard.end());
    }

    engine::MemoryPackage package;
    test::Machine machine;
    std::unique_ptr<engine::HeadlessHost> host = *engine::HeadlessHost::create();
    engine::Application application{{machine.clock, machine.random, machine.scheduler, package, machine.user_files,
                                     machine.http, machine.sockets, *host, machine.speaker},
                                    std::make_shared<const engine::Theme>(engine::plain_theme(test::test_font()))};
    engine::Player player{application, machine.clock};
    engine::Services& services = application.services();
};

}  // namespace game
