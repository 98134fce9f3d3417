/*
 * Fills the item dialog from the server, finds players, and takes a grant through to its end.
 * open() starts load(), which fetches articles_ and the own account, then reads the grant left
 * open in the file, if there is one. A new grant goes from press_grant() into asked_, from
 * confirm() into the file and pending_, and from send() to settle(), which clears both or keeps
 * both. While pending_ is set, searching and choosing rest, and the Grant button repeats the saved
 * request. shown_ and selected_ point into articles_, so they must be renewed whenever that is
 * filled anew.
 */
#include "game/masters/item_lookup.h"

#include <fmt/format.h>

#include "engine/base/unguessable.h"
#include "engine/base/utf8.h"
#include "engine/ui/ui.h"

namespace game {

using engine::Button;
using engine::Json;
using engine::Label;
using engine::text_or;
using State = StateLine::State;

namespace {

constexpr char path[] = "/api/gm/item-tools";

// Brings text to the form in which it is compared: small letters without blanks, underscores and
// hyphens, so "Iron-Ore" and "iron_ore" both become "ironore".
std::string searchable(std::string_view text) {
    std::string plain = engine::lower_case(text);
    std::erase_if(plain, [](char letter) { return letter == ' ' || letter == '_' || letter == '-'; });
    return plain;
}

// What can be seen but not given away has a lock.
class ArticleList final : public engine::List {
public:
    // The list keeps references, not copies: the vector is the dialog's shown_, whose order is
    // that of the rows, and it has to outlive the list.
    ArticleList(const Interface& interface, const std::vector<const ItemLookup::Article*>& articles)
        : interface_(interface), articles_(articles) {}

private:
    double draw_row(engine::Painter pen, int index, engine::Vec2 size) const override {
        if (articles_[static_cast<std::size_t>(index)]->grantable) return 0;
        constexpr double edge = 12;
        const engine::Icon lock = *interface_.icon("lock");
        pen.region(lock.texture, lock.source,
                   {size.x - edge - lock.size.x, std::floor((size.y - lock.size.y) / 2), lock.size.x, lock.size.y});
        // The lock with an edge on either side: one 16 wide gives 40. In a row 300 wide it is
        // drawn at 300 - 12 - 16 = 272.
        return lock.size.x + 2 * edge;
    }

    const Interface& interface_;
    const std::vector<const ItemLookup::Article*>& articles_;
};

}  // namespace

ItemLookup::Article ItemLookup::Article::read(const Json& item) {
    return {text_or(item, "kind"),        text_or(item, "name"),
            text_or(item, "category"),    text_or(item, "type", "Item"),
            text_or(item, "description"), text_or(item, "restriction"),
            text_or(item, "iconRole"),    engine::bool_or(item, "grantable", false)};
}

// Name, kind and category are joined before blanks are dropped, so a search can also match across
// the end of one and the start of the next. An empty search fits every article.
bool ItemLookup::Article::fits(std::string_view wanted) const {
    return searchable(fmt::format("{} {} {}", name, kind, category)).find(searchable(wanted)) != std::string::npos;
}

ItemLookup::ItemLookup(engine::Services& services, const Interface& interface, WorldConnection& connection,
                       MasterGate& gate, const Thumbnails& thumbnails)
    : services_(services),
      interface_(interface),
      connection_(connection),
      gate_(gate),
      thumbnails_(thumbnails),
      file_(services.user_files),
      sheet_(services.ui.add<Sheet>(
          interface,
          SheetForm{.title = "ITEM LOOKUP", .icon = "inventory", .width = 1000, .closer = "", .master = true})),
      question_(services.ui.add<Sheet>(
          interface,
          SheetForm{.title = "Grant item", .icon = "inventory", .width = 480, .closer = "", .master = true})),
      sections_(&sheet_->aside().add<engine::Tabs>()),
      halves_(&sheet_->body().add<engine::Row>(20)),
      items_(&halves_->add<engine::Column>()),
      grant_(&halves_->add<engine::Column>()),
      line_(&sheet_->body().add<StateLine>(interface)),
      inquiry_(connection, *sheet_, *line_),
      closed_(gate.closed.connect([this] {
          // When the gate closes, both dialogs go, but the saved grant stays in its file, where
          // load() finds it at the next opening.
          inquiry_.forget();
          question_->hide();
          sheet_->hide();
      })) {
    sections_->add_tab("Item");
    sections_->add_tab("Recipient");
    sections_->on_pick = [this](int) { fit(); };
    add_items();
    add_grant();
    sheet_->on_fit = [this] { fit(); };

    auto& row = question_->body().add<engine::Row>(16);
    asked_picture_ = &row.add<engine::Picture>();
    words_ = &add_words(row, "");
    words_->expand({1, 0});
    set_purpose(question_->add_button("Back", [this] { question_->hide(); }), Purpose::back);
    auto& sure = question_->add_button("Grant", [this] { confirm(); });
    sure.set_mark("ui_role", "live");
    set_purpose(sure, Purpose::confirm);
    question_->set_first_focus(sure);
}

void ItemLookup::add_items() {
    items_->expand({0.9, 0});
    search_ = &items_->add<engine::LineEdit>("Search items or stones…");
    search_->on_change = [this] { search(); };
    area_ = &items_->add<engine::ScrollArea>();
    list_ = &area_->content().add<ArticleList>(interface_, shown_);
    list_->on_pick = [this](const engine::ListItem& item) {
        // The id is the place in articles_, not the row: if a search leaves only the third
        // article, its row is 0 and its id 2.
        const Article* picked = &articles_[static_cast<std::size_t>(item.id)];
        if (!pending_ && !inquiry_.busy()) choose(picked);
        // A pick that was refused, because a grant is pending or a request runs, has already moved
        // the mark in the list. This puts it back on the article that is still selected.
        list_->select(static_cast<int>(std::ranges::find(shown_, selected_) - shown_.begin()));
    };
}

void ItemLookup::add_grant() {
    grant_->expand({1, 0});
    auto& article = grant_->add<engine::Row>(16);
    picture_ = &article.add<engine::Picture>();
    picture_->align(engine::Align::start, engine::Align::start);
    auto& words = article.add<engine::Column>();
    words.expand({1, 0});
    name_ = &add_words(words, "", Tone::heading);
    name_->restyle().font = interface_.theme.fonts().title;
    name_->set_text("Choose an item");
    about_ = &add_words(words, "");
    grant_->add<engine::Control>().expand({0, 1});  // the rest lies below, where the hand is

    heading_ = &add_words(*grant_, "", Tone::heading);
    heading_->restyle().font = interface_.theme.fonts().small;
    heading_->set_text("RECIPIENT");
    auto& finding = grant_->add<engine::Row>();
    player_ = &finding.add<engine::LineEdit>("Player name or account ID");
    player_->expand({1, 0});
    // A new search starts with an empty cursor; only the Next button goes on from cursor_.
    player_->on_submit = [this] { tasks_.start(find_players(false)); };
    find_ = &finding.add<Button>("Search", [this] { tasks_.start(find_players(false)); });
    next_ = &finding.add<Button>("", [this] { tasks_.start(find_players(true)); });
    set_purpose(*find_, Purpose::search);
    set_purpose(*next_, Purpose::next);
    next_->set_accessible_name("Next");
    next_->set_tooltip("More players");
    // Starts without a choice (-1). A change of recipient calls refresh(), since the Grant button
    // depends on it.
    recipients_ =
        &grant_->add<engine::DropDown>(std::vector<engine::ListItem>(), -1, [this](const auto&) { refresh(); });
    recipients_->set_accessible_name("Recipient");
    auto& giving = grant_->add<engine::Row>();
    giving.add<Label>("Quantity");
    quantity_ = &giving.add<engine::NumberField>(1, 20, 1, 1);
    quantity_->field().set_accessible_name("Quantity");
    give_ = &giving.add<Button>("Grant item", [this] { press_grant(); });
    give_->expand({1, 0});
}

// Side by side where there is room, else one at a time.
void ItemLookup::fit() {
    const auto points = [this](double length) { return interface_.theme.points(length); };
    const engine::Vec2 view = interface_.display.size();
    constexpr double letters = 56;  // of all that stands side by side
    // The room is measured in letters, so it grows with the font: at a body font of 16 both halves
    // need a view 56 × 16 = 896 wide.
    const bool both = sheet_->shape() == Sheet::Shape::desktop && view.x >= letters * interface_.theme.body_font();
    sections_->set_visible(!both);
    items_->set_visible(both || sections_->selected() == 0);
    grant_->set_visible(both || sections_->selected() == 1);
    const bool low = sheet_->shape() == Sheet::Shape::sideways;
    heading_->set_visible(!low);
    const double around = low ? 200 : 300;  // what else the dialog holds
    // The list takes what the rest of the dialog leaves, between 144 and 400 points. With a point
    // as one unit and 300 for the rest, a view 600 high gives 300, one 1000 high gives 400, and
    // one 400 high gives 144, not 100.
    area_->set_minimum_size({0, std::max(points(144), std::min(points(400), view.y - points(around)))});
}

void ItemLookup::open() {
    if (!gate_.open()) return;
    // A question left from before is put away, and the catalog is fetched anew at each opening.
    question_->hide();
    sections_->select(0);
    sheet_->open();
    tasks_.start(load());
}

engine::Task<> ItemLookup::load() {
    inquiry_.forget();
    Json question = {{"action", "catalog"}};
    const auto answer = co_await inquiry_.ask(path, std::move(question), "Loading item catalog…");
    // The gate may have closed while the answer was on its way, so it is asked again. Without an
    // answer the articles and players from an earlier opening stay as they were.
    if (!answer || !gate_.open()) co_return refresh();
    // From here to search() the pointers in shown_ and selected_ lead nowhere. Nothing may wait or
    // read them in between.
    articles_.clear();
    if (const Json* items = engine::find(*answer, "items"))
        for (const Json& item : *items) articles_.push_back(Article::read(item));
    const Json* self = engine::find(*answer, "self");
    const Player own = Player::read(self ? *self : Json());
    // Set before show_players(), which compares ids with it to mark the own account, and before
    // the file is read, which answers only to its own game master.
    self_ = own.id;
    cursor_.clear();
    // Has to be empty before search(), which returns at once while a grant is pending and would
    // leave the old pointers in place. The file brings the grant back below.
    pending_.reset();
    show_players({own});
    line_->say(State::good, "Select an item and recipient. Grants require confirmation.");
    search();
    // Comes after search(), which picks the first article and would otherwise replace the one of
    // the open grant.
    if (auto open = file_.read(self_)) take_up(std::move(*open));
    refresh();
}

void ItemLookup::take_up(ItemGrant grant) {
    // The article may be gone from the catalog. The grant is then still taken up, as a retry sends
    // pending_ and not what the dialog shows.
    const auto article = std::ranges::find(articles_, grant.kind, &Article::kind);
    if (article != articles_.end()) choose(&*article);
    show_players({grant.recipient});
    quantity_->set_value(static_cast<double>(grant.quantity));
    pending_ = std::move(grant);
    // Where only one half fits, the one with the retry button is brought to the front.
    sections_->select(1);
    fit();
    line_->say(State::unsaved, "An earlier grant needs confirmation. Retry it safely.");
}

// ---- What

engine::Icon ItemLookup::icon_of(const Article& article, double points) const {
    const double side = interface_.theme.points(points);
    if (auto picture = thumbnails_.icon(article.kind, {side, side})) return *picture;
    if (auto icon = interface_.icon(article.icon)) return *icon;
    return *interface_.icon("inventory");
}

void ItemLookup::search() {
    // The open grant keeps its article on display, whatever is typed.
    if (pending_) return;
    shown_.clear();
    std::vector<engine::ListItem> rows;
    for (std::size_t i = 0; i < articles_.size(); ++i) {
        const Article& article = articles_[i];
        if (!article.fits(search_->text())) continue;
        shown_.push_back(&article);
        // Carries the index in articles_, by which on_pick finds the article again.
        rows.push_back({article.name, static_cast<int>(i), true, icon_of(article)});
    }
    list_->set_items(std::move(rows));
    area_->scroll_to({});
    list_->select(shown_.empty() ? -1 : 0);
    choose(shown_.empty() ? nullptr : shown_.front());
}

// Takes a pointer into articles_, or null when nothing fits the search. Null also disables the
// Grant button, by way of refresh(), unless a grant is pending.
void ItemLookup::choose(const Article* article) {
    selected_ = article;
    if (article) {
        name_->set_text(article->name);
        std::string about = fmt::format("{}\n\n{} · {}", article->description, article->type, article->kind);
        if (!article->restriction.empty()) about += "\n\n" + article->restriction;
        about_->set_text(std::move(about));
        picture_->set_icon(icon_of(*article, 64));
    } else {
        name_->set_text("No matching items");
        about_->set_text("Try a name, category or item ID.");
        picture_->set_icon({});
    }
    refresh();
}

// ---- Who

engine::Task<> ItemLookup::find_players(bool next) {
    if (inquiry_.busy() || pending_ || !connected()) co_return;
    Json question = {
        {"action", "players"}, {"search", engine::trimmed(player_->text())}, {"cursor", next ? cursor_ : ""}};
    const auto answer = co_await inquiry_.ask(path, std::move(question), "Searching players…");
    // With the gate closed the answer is dropped, and players and cursor stay.
    if (!gate_.open()) co_return;
    if (answer) {
        std::vector<Player> found;
        if (const Json* players = engine::find(*answer, "players"))
            for (const Json& player : *players) found.push_back(Player::read(player));
        // Empty when the server names no further page; refresh() then disables Next.
        cursor_ = text_or(*answer, "nextCursor");
        line_->say(State::good, found.empty() ? "No players match this search." : "Choose the recipient below.");
        show_players(std::move(found));
    }
    refresh();
}

void ItemLookup::show_players(std::vector<Player> players) {
    // recipient() uses the chosen row as an index into players_, so the vector and the rows have
    // to be replaced together.
    players_ = std::move(players);
    std::vector<engine::ListItem> rows;
    for (const Player& player : players_)
        rows.push_back({fmt::format("{}{} · {}", player.name.empty() ? "Player" : player.name,
                                    player.id == self_ ? " · You" : "", player.id.substr(0, 8)),
                        static_cast<int>(rows.size())});
    // The first player is chosen at once. With none found the choice is -1, and recipient()
    // returns null.
    recipients_->set_items(std::move(rows), players_.empty() ? -1 : 0);
}

// The pointer is good until show_players() runs again, so press_grant() copies what it points to.
const ItemGrant::Player* ItemLookup::recipient() const {
    const int chosen = recipients_->selected();
    return chosen < 0 ? nullptr : &players_[static_cast<std::size_t>(chosen)];
}

// ---- The grant

// Without a connection nobody has a role, until it is back.
bool ItemLookup::connected() {
    if (!gate_.open()) line_->say(State::stale, "Connection unavailable");
    return gate_.open();
}

void ItemLookup::press_grant() {
    if (!connected()) return;
    // A pending grant goes out again as it is, without a question and with the same number.
    if (pending_) return tasks_.start(send());
    if (!selected_ || !recipient()) return;
    const auto quantity = static_cast<std::int64_t>(quantity_->value());
    // Everything is fixed here, so what the question shows is what confirm() sends. The number is
    // new with each press: going back and asking again makes another request.
    asked_ = ItemGrant{selected_->kind, quantity, *recipient(), engine::unguessable_hex(16)};
    words_->set_text(fmt::format("Grant {} × {} to {}?\nAccount: {}", quantity, selected_->name, asked_->recipient.name,
                                 asked_->recipient.id));
    asked_picture_->set_icon(icon_of(*selected_, 64));
    question_->open();
}

void ItemLookup::confirm() {
    question_->hide();
    if (!asked_ || inquiry_.busy() || !connected()) return;
    // Saving comes before sending. If it fails nothing is sent, and as pending_ stays empty, the
    // dialog remains free for another try.
    if (!file_.keep(self_, *asked_)) return line_->say(State::failed, "Unable to save the request for safe retries.");
    // asked_ is emptied, so a second press on the question finds nothing to confirm.
    pending_ = std::exchange(asked_, {});
    tasks_.start(send());
}

// Sends pending_, be it new or taken from the file. Without an answer pending_ stays, and the next
// press on the button sends the same body.
engine::Task<> ItemLookup::send() {
    if (!pending_ || inquiry_.busy() || !gate_.open()) co_return;
    Json question = pending_->body();
    const auto answer = co_await inquiry_.ask_plainly(path, std::move(question), "Confirming grant…");
    if (answer) settle(*answer);  // else the file knows
}

// Only these refusals are final: after anything else nobody knows whether it was done.
void ItemLookup::settle(const ApiResult& answer) {
    const bool refused = answer.status == 400 || answer.status == 404 || answer.status == 429;
    if (answer.failed && !refused) {
        line_->say(State::failed, answer.error + " Use Retry saved grant to check the same request.");
    } else if (answer.failed) {
        line_->say(State::failed, answer.error);
        pending_.reset();
        file_.clear();
    } else if (engine::bool_or(answer.data, "applied", false) &&
               text_or(answer.data, "requestId") == pending_->request) {
        const Json* record = engine::find(answer.data, "recipient");
        const Player recipient = Player::read(record ? *record : Json());
        const auto article = std::ranges::find(articles_, pending_->kind, &Article::kind);
        // Written before pending_ is reset, because the name falls back on its kind when the
        // catalog lacks the article. The quantity is the one the server reports.
        line_->say(State::good,
                   fmt::format("Granted {} × {} to {}.", engine::integer_or(answer.data, "quantity", 0),
                               article == articles_.end() ? pending_->kind : article->name, recipient.name));
        pending_.reset();
        file_.clear();
        // The game master's own bag has changed, so it is asked for again.
        if (recipient.id == self_) tasks_.start(renew_bag());
    } else {
        line_->say(State::unsaved, "Grant not confirmed. Retry the saved request.");
    }
    refresh();
}

engine::Task<> ItemLookup::renew_bag() {
    Json question = {{"action", "list"}};
    // The answer isn't used here.
    co_await connection_.api("/api/inventory", std::move(question));
}

void ItemLookup::refresh() {
    // A running request leaves the controls as they are, so load(), find_players() and settle()
    // call this once their answer is dealt with.
    if (inquiry_.busy()) return;  // all rests
    const bool free = !pending_;
    for (engine::Control* control :
         std::initializer_list<engine::Control*>{search_, player_, find_, recipients_, list_})
        control->set_enabled(free);
    quantity_->each([&](engine::Control& part) { part.set_enabled(free); });
    next_->set_enabled(free && !cursor_.empty());
    give_->set_text(free ? "Grant item" : "Retry saved grant");
    give_->set_mark("ui_role", free ? "" : "live");
    set_leading(set_purpose(*give_, free ? Purpose::plain : Purpose::refresh), free);
    // A pending grant needs only the open gate, even if its article can no longer be given. A new
    // one needs a grantable article and a recipient.
    give_->set_enabled(gate_.open() && (pending_ || (selected_ && selected_->grantable && recipient())));
}

}  // namespace game
