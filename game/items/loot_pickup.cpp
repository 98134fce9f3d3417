#include "game/items/loot_pickup.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

namespace game {

using engine::JsonReader;
using engine::Vec3;

namespace {

constexpr char policy_file[] = "ports/pickup-routing-v1/policy-v2.json";
constexpr double arm_length = 3;  // metres: how far one reaches by hand

double flat_distance(Vec3 a, Vec3 b) { return std::hypot(a.x - b.x, a.z - b.z); }

std::string remaining(double milliseconds) {
    const int seconds = std::max(1, static_cast<int>(std::ceil(milliseconds / 1000)));
    return seconds >= 60 ? fmt::format("{}m {:02}s", seconds / 60, seconds % 60) : fmt::format("{}s", seconds);
}

}  // namespace

engine::Result<PickupPolicy> PickupPolicy::load(const engine::Package& package) {
    return engine::read_document(package, policy_file, [](const JsonReader& json) {
        const JsonReader authority = json["authority"], contact = json["contact"], notice = json["notice"];
        const auto count = [](const JsonReader& value) {
            return static_cast<std::size_t>(std::max<std::int64_t>(1, value.integer()));
        };
        return PickupPolicy{.radius = authority["pickupRadiusMeters"].number(),
                            .reducer = authority["reducer"].text(),
                            .scan_seconds = contact["scanIntervalMs"].number() / 1000,
                            .retry_seconds = contact["sameDropRetryMs"].number() / 1000,
                            .spacing_seconds = contact["requestSpacingMs"].number() / 1000,
                            .rows_a_scan = count(contact["maxRowsPerScan"]),
                            .most_attempts = count(contact["maxAttemptRecords"]),
                            .notice_seconds = notice["showMs"].number() / 1000,
                            .notice_pause_seconds = notice["repeatIntervalMs"].number() / 1000,
                            .protected_text = notice["protectedText"].text()};
    });
}

void LootPickup::reset() {
    pending_ = -1;
    asked_.clear();
    attempts_.clear();
    cursor_ = 0;
    next_scan_ = next_request_ = next_notice_ = notice_until_ = 0;
}

double LootPickup::last_attempt(std::string_view id) const {
    for (const Attempt& attempt : attempts_)
        if (attempt.id == id) return attempt.at;
    return -1e9;
}

void LootPickup::update(const Moment& now, Vec3 position, const Mirror<LootRow>& rows, bool able) {
    if (generation_ != world_.generation().value()) {
        reset();
        generation_ = world_.generation().value();
    }
    if (pending_ >= 0 && !world_.request_in_flight(pending_)) pending_ = -1;
    if (!able || !world_.ready() || rows.empty()) {
        notice_until_ = 0;
        return;
    }
    if (now.seconds < next_scan_) return;
    next_scan_ = now.seconds + policy_.scan_seconds;
    const LootRow* wanted = scan(now, position, rows);
    if (!wanted || pending_ >= 0 || now.seconds < next_request_) return;

    next_request_ = now.seconds + policy_.spacing_seconds;
    const auto known = std::find_if(attempts_.begin(), attempts_.end(),
                                    [&](const Attempt& attempt) { return attempt.id == wanted->id; });
    if (known != attempts_.end())
        known->at = now.seconds;
    else
        attempts_.push_back({wanted->id, now.seconds});
    if (attempts_.size() > policy_.most_attempts) attempts_.erase(attempts_.begin());
    ask(*wanted);
}

// Looks at a part of the rows, so that any number of them costs the same.
const LootRow* LootPickup::scan(const Moment& now, Vec3 position, const Mirror<LootRow>& rows) {
    const std::size_t count = std::min(rows.size(), policy_.rows_a_scan);
    const LootRow *wanted = nullptr, *kept = nullptr;
    double wanted_at = policy_.radius, kept_at = policy_.radius;
    for (std::size_t i = 0; i < count; ++i) {
        const LootRow& row = rows.begin()[static_cast<std::ptrdiff_t>((cursor_ + i) % rows.size())];
        const double distance = flat_distance(row.place, position);
        if (row.landed_at() > now.world_ms || now.world_ms >= row.expires_at || !(distance <= policy_.radius)) continue;
        if (!row.reserved_for_me && now.world_ms < row.protected_until) {
            if (!kept || distance < kept_at) kept = &row, kept_at = distance;
        } else if (now.seconds - last_attempt(row.id) >= policy_.retry_seconds &&
                   (!wanted || distance < wanted_at || (distance == wanted_at && row.id < wanted->id))) {
            wanted = &row, wanted_at = distance;
        }
    }
    cursor_ = (cursor_ + count) % rows.size();

    if (kept && now.seconds >= next_notice_) {
        protected_until_ = kept->protected_until;
        notice_until_ = now.seconds + policy_.notice_seconds;
        next_notice_ = now.seconds + policy_.notice_pause_seconds;
    } else if (!kept && count == rows.size()) {
        notice_until_ = 0;
    }
    return wanted;
}

bool LootPickup::ask(const LootRow& row) {
    pending_ = world_.call_reducer(policy_.reducer, {{"id", std::string_view(row.id)}});
    if (pending_ >= 0) asked_.push_back(row);
    return pending_ >= 0;
}

// The world answers in the order of the questions.
std::optional<LootRow> LootPickup::answered() {
    if (asked_.empty()) return {};
    LootRow row = std::move(asked_.front());
    asked_.pop_front();
    return row;
}

std::string LootPickup::notice(const Moment& now) const {
    if (now.seconds >= notice_until_ || now.world_ms >= protected_until_) return {};
    std::string text = policy_.protected_text;
    if (const std::size_t at = text.find("%s"); at != std::string::npos)
        text.replace(at, 2, remaining(protected_until_ - now.world_ms));
    return text;
}

bool LootPickup::take_nearest(Vec3 position, const Mirror<LootRow>& rows) {
    const LootRow* nearest = nullptr;
    double least = arm_length;
    for (const LootRow& row : rows)
        if (const double distance = (row.place - position).length(); distance < least) nearest = &row, least = distance;
    if (!nearest || !world_.ready()) return false;
    const int automatic = pending_;
    const bool asked = ask(*nearest);
    pending_ = automatic;
    return asked;
}

}  // namespace game
