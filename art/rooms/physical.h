#pragma once
// What one stands on and runs against inside the tower, from the same plans as its pictures.
#include "art/rooms/plan.h"

namespace art::rooms {

class Solids {
public:
    explicit Solids(const engine::Json& center);

    void add(const engine::Json& floor, const Plan& plan);  // a floor with its id and height
    const engine::Json& document() const { return document_; }

private:
    void box(const char* group, const std::string& id, Vec3 low, Vec3 high);

    engine::Json document_;
};

}  // namespace art::rooms
