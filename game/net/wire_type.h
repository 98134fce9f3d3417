#pragma once
// The type of a value on the wire, read once from its description in data/protocol.json.
#include <string>
#include <vector>

#include "engine/base/json.h"

namespace game {

struct WireType {
    enum class Kind {
        boolean,
        u8,
        i8,
        u16,
        i16,
        u32,
        i32,
        u64,
        i64,
        f32,
        f64,
        wide16,
        wide32,
        text,
        bytes,    // a list of U8
        list,     // members[0] is its element
        product,  // members are its fields, in order
        sum,      // members are its variants
        unknown
    };
    struct Member;

    Kind kind = Kind::unknown;
    std::string tag;  // as described; failures name it
    std::vector<Member> members;

    static WireType read(const engine::Json& description);
    int index_of(std::string_view member) const;  // -1: none of that name
};

struct WireType::Member {
    std::string name;
    WireType type;
};

}  // namespace game
