#pragma once
// A wallet app that a test plays.
#include "game/net/wallet_sign_in.h"

namespace game {

struct ScriptedWallet final : WalletPlugin {
    int id = 7;
    bool ready = false;
    std::string stage = R"({"status":"authorizing"})", result;
    std::vector<int> cancelled;

    int wallet_login_start(const std::string&) override { return id; }
    bool wallet_operation_ready(int) override { return ready; }
    std::string wallet_metadata() override { return stage; }
    std::string wallet_take_result(int) override { return result; }
    void wallet_cancel(int operation) override { cancelled.push_back(operation); }
};

}  // namespace game
