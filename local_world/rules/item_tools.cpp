#include "local_world/rules/item_tools.h"

#include <charconv>

#include "local_world/secrets.h"

namespace local_world {

using engine::Json;

namespace {

constexpr std::int64_t page = 20;
constexpr std::int64_t most_at_once = 20;
constexpr std::int64_t tells_msec = 60'000;
constexpr std::size_t most_gifts = 1000;

Json player(std::int64_t account, const std::string& name) { return {{"id", std::to_string(account)}, {"name", name}}; }

std::int64_t account_in(std::string_view id) {  // 0: it is none
    std::int64_t account = 0;
    const auto [end, problem] = std::from_chars(id.data(), id.data() + id.size(), account);
    return problem == std::errc() && end == id.data() + id.size() ? account : 0;
}

ApiReply confirmed(const Grant& grant) {
    return {200,
            {{"applied", true},
             {"requestId", grant.request},
             {"quantity", grant.quantity},
             {"recipient", player(grant.recipient, grant.name)}},
            {}};
}

}  // namespace

engine::Result<ItemTools::Data> ItemTools::Data::load(const engine::Package& package) {
    engine::Documents documents(package);
    Data data;
    const auto add = [&](std::string kind, const engine::JsonReader& about) {
        data.articles.push_back({std::move(kind),
                                 about["name"].text(),
                                 about["category"].text(),
                                 about["type"].text(),
                                 about["description"].text(),
                                 {}});
    };
    documents.read("ports/synchronization-v1/shared-inventory-v1/catalog-v1.json", [&](const engine::JsonReader& read) {
        for (const engine::JsonReader& kind : read["kinds"].members()) add(kind.key(), kind);
    });
    documents.read("ports/gm-item-lookup-v1/catalog-v3.json", [&](const engine::JsonReader& read) {
        for (const engine::JsonReader& item : read["items"].items()) add(item["kind"].text(), item);
        for (const engine::JsonReader& category : read["restrictions"].members())
            for (Article& article : data.articles)
                if (article.category == category.key()) article.restriction = category.text();
    });
    return documents.done(std::move(data));
}

ItemTools::ItemTools(const World& world, Store& store, Requests& requests, Bag& bag, const Data& data)
    : world_(world), store_(store), bag_(bag), data_(data) {
    requests.for_masters("/api/gm/item-tools",
                         [this](const Account& account, const Json& body) { return answer(account, body); });
}

ApiReply ItemTools::answer(const Account& account, const Json& body) {
    const std::string action = engine::text_or(body, "action");
    if (action == "catalog") return catalog(account);
    if (action == "players") return players(body);
    if (action == "grant") return grant(body);
    return refusal(400, "Unknown action");
}

ApiReply ItemTools::catalog(const Account& account) {
    const Result<Character> self = store_.character(account.id);
    if (!self) return broken(self.error());
    Json items = Json::array();
    for (const Article& article : data_.articles) {
        Json item = {{"kind", article.kind},
                     {"name", article.name},
                     {"category", article.category},
                     {"type", article.type},
                     {"description", article.description},
                     {"grantable", article.restriction.empty()}};
        if (!article.restriction.empty()) item["restriction"] = article.restriction;
        items.push_back(std::move(item));
    }
    return {200, {{"items", std::move(items)}, {"self", player(account.id, self->name)}}, {}};
}

// The cursor is the last name of the page before.
ApiReply ItemTools::players(const Json& body) {
    const std::string search = engine::text_or(body, "search");
    Result<std::vector<Character>> found =
        store_.find_characters(search, account_in(search), engine::text_or(body, "cursor"), page + 1);
    if (!found) return broken(found.error());
    Json reply = {{"players", Json::array()}};
    if (static_cast<std::int64_t>(found->size()) > page) {
        found->pop_back();
        reply["nextCursor"] = found->back().name;
    }
    for (const Character& character : *found) reply["players"].push_back(player(character.account, character.name));
    return {200, std::move(reply), {}};
}

// What is refused here never happens, and the game forgets the request. After any other failure it may ask again.
ApiReply ItemTools::grant(const Json& body) {
    Grant grant{engine::text_or(body, "requestId"),
                account_in(engine::text_or(body, "recipientId")),
                {},
                engine::text_or(body, "kind"),
                engine::integer_or(body, "quantity", 0)};
    if (!is_hexadecimal(grant.request, 32)) return refusal(400, "Malformed request");
    const Result<std::optional<Grant>> earlier = store_.grant(grant.request);
    if (!earlier) return broken(earlier.error());
    if (*earlier) return confirmed(**earlier);

    const auto article = std::ranges::find(data_.articles, grant.kind, &Article::kind);
    if (article == data_.articles.end()) return refusal(404, "There is no such item");
    if (!article->restriction.empty()) return refusal(400, article->restriction);
    if (grant.quantity < 1 || grant.quantity > most_at_once) return refusal(400, "Choose 1 to 20.");
    const Result<Character> recipient = store_.character(grant.recipient);
    if (!recipient) return refusal(404, "No such player. Search again.");
    grant.name = recipient->name;

    const Result<void> given = store_.together([&]() -> Result<void> {
        const Result<void> added = bag_.add(grant.recipient, grant.kind, {}, grant.quantity);
        return added ? store_.put_grant(grant) : added;
    });
    if (given) {
        gifts_.push_back({grant});
        if (gifts_.size() > most_gifts) gifts_.pop_front();
        return confirmed(grant);
    }
    return given.error() == Bag::full ? refusal(400, "Their bag is full") : broken(given.error());
}

Json ItemTools::gifts_to(std::int64_t account) {
    const std::int64_t now = world_.now();
    std::erase_if(gifts_, [now](const Gift& gift) { return gift.told_at && now - gift.told_at > tells_msec; });
    Json list = Json::array();
    for (Gift& gift : gifts_) {
        if (gift.grant.recipient != account) continue;
        if (!gift.told_at) gift.told_at = now;
        list.push_back({{"id", gift.grant.request}, {"kind", gift.grant.kind}});
    }
    return list;
}

}  // namespace local_world
