#include "game/net/wire_type.h"

#include <map>

namespace game {

using engine::Json;

WireType WireType::read(const Json& description) {
    static const std::map<std::string, Kind, std::less<>> kinds = {
        {"Bool", Kind::boolean}, {"U8", Kind::u8},           {"I8", Kind::i8},       {"U16", Kind::u16},
        {"I16", Kind::i16},      {"U32", Kind::u32},         {"I32", Kind::i32},     {"U64", Kind::u64},
        {"I64", Kind::i64},      {"F32", Kind::f32},         {"F64", Kind::f64},     {"U128", Kind::wide16},
        {"I128", Kind::wide16},  {"U256", Kind::wide32},     {"I256", Kind::wide32}, {"String", Kind::text},
        {"Array", Kind::list},   {"Product", Kind::product}, {"Sum", Kind::sum},
    };
    WireType type;
    type.tag = engine::text_or(description, "tag");
    if (const auto kind = kinds.find(type.tag); kind != kinds.end()) type.kind = kind->second;

    const Json* value = engine::find(description, "value");
    if (type.kind == Kind::list) {
        type.members.push_back({"", value ? read(*value) : WireType{}});
        if (type.members[0].type.kind == Kind::u8) type.kind = Kind::bytes;
    } else if (type.kind == Kind::product || type.kind == Kind::sum) {
        const Json* members = value ? engine::find(*value, type.kind == Kind::sum ? "variants" : "elements") : nullptr;
        if (members && members->is_array())
            for (const Json& member : *members) {
                const Json* inner = engine::find(member, "algebraicType");
                type.members.push_back({engine::text_or(member, "name"), inner ? read(*inner) : WireType{}});
            }
    }
    return type;
}

int WireType::index_of(std::string_view member) const {
    for (std::size_t i = 0; i < members.size(); ++i)
        if (members[i].name == member) return static_cast<int>(i);
    return -1;
}

}  // namespace game
