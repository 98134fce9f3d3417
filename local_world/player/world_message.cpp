#include "local_world/player/world_message.h"

namespace local_world {
namespace {

using Kind = WorldMessage::Kind;

Bytes copy(ByteView bytes) { return Bytes(bytes.begin(), bytes.end()); }

void read_update(WireReader& in, std::vector<WorldMessage::Rows>& rows) {
    for (std::uint32_t sets = in.u32(); sets > 0 && in.ok(); --sets) {
        for (std::uint32_t tables = in.u32(); tables > 0 && in.ok(); --tables) {
            const std::string name = in.text();
            for (std::uint32_t groups = in.u32(); groups > 0 && in.ok(); --groups) {
                const bool events = in.u8() == 1;
                WorldMessage::Rows group{name, copy(in.bytes()), {}};
                if (!events) group.deletes = copy(in.bytes());
                rows.push_back(std::move(group));
            }
        }
    }
}

void read(WireReader& in, Point& place) {
    place.x = in.f32();
    place.y = in.f32();
    place.z = in.f32();
}

void read(WireReader& in, PlayerRow& row) {
    row.actor = in.text();
    row.name = in.text();
    row.robot = in.text();
    read(in, row.place);
    row.rotation = in.f32();
    row.speed = in.f32();
    row.clip = in.text();
    row.clip_time = in.f32();
    row.clip_paused = in.boolean();
    row.motion_revision = in.u32();
    row.updated_at = in.i64();
}

void read(WireReader& in, CorrectionRow& row) {
    row.actor = in.text();
    read(in, row.place);
    row.reason = in.text();
    row.updated_at = in.i64();
}

void read(WireReader& in, StateRow& row) {
    row.actor = in.text();
    row.state = in.text();
}

void read(WireReader& in, ArmorRow& row) {
    row.actor = in.text();
    row.mask = in.u32();
}

void read(WireReader& in, ChatRow& row) {
    row.id = in.u64();
    row.name = in.text();
    row.text = in.text();
}

template <class Row, class Use>
void each_row(const Bytes& bytes, Use use) {
    WireReader in(bytes);
    while (in.ok() && !in.done()) {
        Row row;
        read(in, row);
        use(std::move(row));
    }
}

template <class Row>
void change(PlayerTables::Rows<Row>& table, const WorldMessage::Rows& rows) {
    each_row<Row>(rows.deletes, [&](Row row) { table.erase(row.key()); });
    each_row<Row>(rows.inserts, [&](Row row) {
        const auto key = row.key();
        table.insert_or_assign(key, std::move(row));
    });
}

}  // namespace

std::optional<WorldMessage> read_world_message(ByteView bytes) {
    WireReader in(bytes);
    if (in.u8() != 0) return {};
    WorldMessage message;
    switch (in.u8()) {
        case 0:
            message.kind = Kind::connected;
            message.identity = wide_text(in.raw(32));
            message.connection = wide_text(in.raw(16));
            break;
        case 1: {
            message.kind = Kind::result;
            message.request = in.u32();
            const std::uint8_t outcome = in.u8();
            if (outcome == 0) read_update(in, message.rows);
            if (outcome == 2) message.error = WireReader(in.bytes()).text();
            if (outcome == 3) message.error = in.text();
            break;
        }
        case 2:
            message.kind = Kind::subscribed;
            message.query_set = in.u32();
            for (std::uint32_t tables = in.u32(); tables > 0 && in.ok(); --tables) {
                const std::string name = in.text();
                message.rows.push_back({name, copy(in.bytes()), {}});
            }
            break;
        case 3:
            read_update(in, message.rows);
            break;
        case 4:
            message.kind = Kind::refused;
            message.query_set = in.u32();
            message.error = in.text();
            break;
        default:
            return {};
    }
    if (!in.done()) return {};
    return message;
}

std::optional<PlayerRow> find_player(const WorldMessage& message, std::string_view actor) {
    constexpr std::size_t length = sizeof(std::uint32_t);  // is written before the actor, which begins a row
    for (const WorldMessage::Rows& rows : message.rows) {
        if (rows.table != "world_players") continue;
        const ByteView inserts = rows.inserts;
        const std::size_t at = engine::text_view(inserts).find(actor);
        if (at == std::string_view::npos || at < length) continue;
        WireReader in(inserts.subspan(at - length));
        PlayerRow row;
        read(in, row);
        return row;
    }
    return {};
}

void PlayerTables::apply(const WorldMessage& message) {
    for (const WorldMessage::Rows& rows : message.rows) {
        if (rows.table == "world_players") change(players, rows);
        if (rows.table == "world_correction") change(corrections, rows);
        if (rows.table == "world_combat_actors_v1") change(combat_actors, rows);
        if (rows.table == "world_party_v1") change(parties, rows);
        if (rows.table == "world_social_v1") change(social, rows);
        if (rows.table == "world_king_slime_v1") change(kings, rows);
        if (rows.table == "world_armor_v1") change(armor, rows);
        if (rows.table == "general_chat_v1") change(general_chat, rows);
        if (rows.table == "party_chat_v1") change(party_chat, rows);
    }
}

}  // namespace local_world
