#include "game/masters/gate.h"

namespace game {

MasterGate::MasterGate(WorldConnection& connection)
    : connection_(connection), account_(connection.account_changed.connect([this](const SessionProfile&) {
          if (open()) return;
          closings_.advance();
          closed.emit();
      })) {}

}  // namespace game
