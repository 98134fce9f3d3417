/*
 * Lets a game master edit one playlist at a time, choose the music of maps and upload songs, all
 * in one sheet. library_ holds what the world last answered; draft_ is a copy that the buttons
 * change, and dirty_ tells that it has unsaved changes. Reads, saves and map changes go through
 * ask(), which replaces library_ and then fits the draft to it. Rows stand for places in the
 * vectors, so a list is filled again when its source changes. update() handles a lost role, chosen
 * files and the timed look for converted songs.
 */
#include "game/masters/playlist_editor.h"

#include "engine/base/unguessable.h"
#include "engine/base/utf8.h"
#include "engine/ui/ui.h"
#include "game/sound/world_songs.h"
#include "game/ui/well.h"

namespace game {

using engine::Button;
using engine::Json;
using engine::Label;
using engine::Task;

namespace {

constexpr double look_time = 7;  // seconds between two looks for new songs
constexpr std::size_t most_songs = 200, longest_name = 80;

void add_heading(engine::Control& column, std::string text) {
    set_tone(column.add<Label>(std::move(text)), Tone::heading);
}
// Nests a list in a scroll area in a well and returns the list, which is what callers fill. The
// height is the least that the area takes; longer lists scroll in it.
engine::List& add_list(engine::Control& column, const DesignTheme& theme, const Sheet& sheet, double height) {
    auto& ground = column.add<Well>(theme, sheet, 6);
    ground.expand({1, 1});
    auto& area = ground.add<engine::ScrollArea>();
    area.set_minimum_size({0, height});
    area.set_sideways(true);  // a long title widens no column
    return area.content().add<engine::List>();
}

}  // namespace

// How far an upload is: beside the words that say it too.
class PlaylistEditor::Progress final : public engine::Control {
public:
    // update() calls this each frame, so an unchanged share must not cause a redraw. No share at
    // all draws nothing.
    void show(std::optional<double> share) {
        if (share == share_) return;
        share_ = share;
        redraw();
    }

protected:
    double measure_height(double) const override { return 4; }
    void draw(const engine::Painter& painter) const override {
        if (!share_) return;
        constexpr int parts = 12;
        constexpr double gap = 4;
        engine::Painter pen = painter;
        // Adding one gap first lets the last part end at the edge: 236 wide gives 240 / 12 = 20 a
        // part, a bar of 16 and a gap of 4, and the twelfth ends at 236. With a share of 0.5 the
        // parts 0 to 5 are bright; with 0.1 the limit is 1.2, so two are.
        const double width = std::floor((size().x + gap) / parts);
        for (int part = 0; part < parts; ++part)
            pen.rect({part * width, 0, width - gap, 4},
                     StateLine::color(State::busy).faded(part < *share_ * parts ? 1 : 0.25f));
    }

private:
    std::optional<double> share_;
};

// The sheet has to exist before line_ and progress_, which are put into it, and line_ before
// inquiry_, which is given it to speak through. The header declares them in that order, and that
// order is what counts.
PlaylistEditor::PlaylistEditor(engine::Services& services, const Interface& interface, WorldConnection& connection,
                               MasterGate& gate)
    : services_(services),
      interface_(interface),
      connection_(connection),
      gate_(gate),
      sheet_(services.ui.add<Sheet>(
          interface,
          SheetForm{.title = "GM / PLAYLISTS", .icon = "playlists", .width = 1000, .closer = "", .master = true})),
      line_(&sheet_->aside().add<StateLine>(interface)),
      progress_(&sheet_->aside().add<Progress>()),
      inquiry_(connection, sheet_->body(), *line_),
      upload_(services, connection, gate) {
    auto& columns = sheet_->body().add<engine::FoldingGrid>(2, engine::Vec2{24, 12});
    build_maps(columns.add<engine::Column>());
    auto& right = columns.add<engine::Column>();
    right.expand({1, 1});
    build_playlist(right);
    build_songs(right);

    sheet_->set_mark("asks_first");
    sheet_->on_close_request = [this] { request_close(); };
    sheet_->on_fit = [this] { maps_->fit(); };
    losing_role_ = gate.closed.connect([this] { role_lost_ = true; });
    upload_.on_news = [this](State state, std::string text) { line_->say(state, std::move(text)); };
    // Lets update() look for the converted song as soon as the upload has ended, without waiting
    // out the interval.
    upload_.on_sent = [this] { next_look_ = 0; };
}

void PlaylistEditor::build_maps(engine::Control& column) {
    column.expand({0.65, 0});
    add_heading(column, "MAP DEFAULTS");
    // The map list hands over the map as it is wanted; the change goes to the world at once and is
    // no part of the draft.
    maps_ = &column.add<MapMusic>(interface_,
                                  [this](MusicLibrary::Map wanted) { tasks_.start(assign(std::move(wanted))); });
    add_words(column, "Songs play in order, then repeat. Silence turns map music off.", Tone::quiet);
}

void PlaylistEditor::build_playlist(engine::Control& column) {
    auto& choice = column.add<engine::FoldingGrid>(2);
    // An item's id is the playlist's place in library_.playlists, as show_playlists() numbers
    // them.
    playlists_ = &choice.add<engine::DropDown>(std::vector<engine::ListItem>(), -1,
                                               [this](const auto& item) { choose(item.id); });
    playlists_->set_accessible_name("Playlist");
    playlists_->expand({1, 0});
    auto& others = choice.add<engine::Row>();
    others.add<Button>("+ New", [this] { create(); }).expand({1, 0});
    auto& again = others.add<Button>("Refresh", [this] {
        // A refresh ends in edit_first_of(), which would write over the unsaved draft.
        if (dirty_) return line_->say(State::unsaved, "Save your playlist before refreshing.");
        tasks_.start(refresh());
    });
    set_purpose(again, Purpose::refresh).expand({1, 0});

    auto& naming = column.add<engine::FoldingGrid>(2);
    name_ = &naming.add<engine::LineEdit>("Playlist name");
    name_->set_max_length(longest_name);
    name_->expand({1, 0});
    // Typing changes only the draft. The playlist in library_ keeps its old name until the world
    // answers a save.
    name_->on_change = [this] {
        if (!draft_) return;
        draft_->name = name_->text();
        dirty_ = true;
        mark_draft();
    };
    save_ = &naming.add<Button>("Save playlist", [this] { tasks_.start(save()); });
    set_purpose(*save_, Purpose::confirm);
}

void PlaylistEditor::build_songs(engine::Control& column) {
    auto& lists = column.add<engine::FoldingGrid>(2, engine::Vec2{12, 12});
    auto& order = lists.add<engine::Column>();
    order.expand({1, 1});
    add_heading(order, "PLAY ORDER");
    order_ = &add_list(order, interface_.master_theme, *sheet_, 220);
    auto& changes = order.add<engine::Row>();
    add_move(changes, "Move up", "up", -1);
    add_move(changes, "Move down", "down", 1);
    changes.add<Button>("Remove", [this] { remove_song(); }).expand({1, 0});
    count_ = &order.add<Label>();
    set_tone(*count_, Tone::quiet);

    auto& library = lists.add<engine::Column>();
    library.expand({1, 1});
    add_heading(library, "SONG LIBRARY");
    search_ = &library.add<engine::LineEdit>("Find a song");
    // The rows have to follow the words at once, since add_song() finds its song by searching
    // again with the same words.
    search_->on_change = [this] { show_songs(); };
    songs_ = &add_list(library, interface_.master_theme, *sheet_, 164);
    library.add<Button>("Add selected song", [this] { add_song(); });
    upload_button_ = &library.add<Button>("Upload songs", [this] { choose_upload(); });
    set_purpose(*upload_button_, Purpose::upload).set_accessible_name("+ Upload songs");
    add_words(library, "Upload audio up to 100 MiB per file, 30 minutes per song. New songs appear after conversion.",
              Tone::quiet);
}

// The button shows only a picture, so the name is given for accessibility and as the tooltip. by
// is -1 for up and 1 for down.
Button& PlaylistEditor::add_move(engine::Control& row, const char* name, const char* icon, int by) {
    auto& button = row.add<Button>("", [this, by] { move_song(by); });
    set_picture(button, icon);
    button.set_accessible_name(name);
    button.set_tooltip(name);
    return button;
}

void PlaylistEditor::open() {
    if (!gate_.open() || sheet_->visible()) return;
    // refresh() reads the songs right away, so the first look can wait a full interval.
    next_look_ = look_time;
    sheet_->open();
    tasks_.start(refresh());
}

void PlaylistEditor::update(double dt) {
    // An own request may have told of it, and can't be ended from within.
    if (std::exchange(role_lost_, false)) close();
    // request_close() hides the sheet but keeps a changed draft when the gate is shut. It comes
    // back here without a refresh, which would replace the draft.
    if (!sheet_->visible() && dirty_ && connection_.character_ready()) {  // it was away with the world
        sheet_->open();
        mark_draft();
    }
    if (!sheet_->visible()) return;
    // The choice gives no result while its dialog is open. An empty path starts no upload, and
    // file_ is cleared either way so that another can be chosen.
    if (file_)
        if (const auto chosen = file_->result()) {
            file_.reset();
            if (!chosen->empty()) upload_.start(*chosen);
        }
    upload_button_->set_enabled(!upload_.busy() && !inquiry_.busy());
    progress_->show(upload_.busy() ? std::optional(upload_.share()) : std::nullopt);
    next_look_ -= dt;
    // The clock runs on below zero while something is in the way, so a look that is due starts in
    // the first free update. Only one look runs at a time.
    if (next_look_ > 0 || inquiry_.busy() || upload_.busy() || !looks_.empty()) return;
    next_look_ = look_time;
    looks_.start(look_for_new_songs());
}

// ---------------------------------------------------------------- the world

Task<bool> PlaylistEditor::ask(Json body, std::string_view meanwhile) {
    // Without the role, or while another question is out, the request is dropped and callers leave
    // the draft as it is.
    if (!gate_.open() || inquiry_.busy()) co_return false;
    const std::optional<Json> answer = co_await inquiry_.ask("/api/playlists", std::move(body), meanwhile);
    if (!answer) {
        if (line_->state() == State::failed)
            line_->say(State::failed, fmt::format("{} · Edits retained", line_->text()));
        co_return false;
    }
    library_ = MusicLibrary::read(*answer);
    maps_->show(library_);
    // The answer can't contain a playlist that was never saved, so the draft is put back to keep
    // its row in the drop-down.
    if (draft_ && draft_->revision == 0 && library_.place_of(draft_->id) < 0) library_.playlists.push_back(*draft_);
    show_playlists();
    // A changed draft is left alone here, with the revision it was read at. An unchanged one is
    // replaced if the revision differs: a draft of 3 gives way when the world has 4.
    const int place = draft_ && !dirty_ ? library_.place_of(draft_->id) : -1;
    if (place >= 0 && library_.playlists[static_cast<std::size_t>(place)].revision != draft_->revision)
        edit_first_of(draft_->id);  // somebody else has changed it
    co_return true;
}

Task<> PlaylistEditor::refresh() {
    Json body = {{"action", "read"}};
    if (!co_await ask(std::move(body), "Reading saved playlists…")) co_return;
    edit_first_of(draft_ ? draft_->id : "");
    line_->say(State::good, "Saved playlists loaded");
}

// The draft and its revision are kept if this fails. On success it is read anew from the library,
// which brings the new revision and clears dirty_; without that the next save would expect the old
// one.
Task<> PlaylistEditor::save() {
    if (!draft_) co_return;
    const std::string name(engine::trimmed(name_->text()));
    if (name.empty()) co_return line_->say(State::unsaved, "Give the playlist a name first.");
    Json body = {{"action", "save"},
                 {"id", draft_->id},
                 {"name", name},
                 {"trackIds", draft_->songs},
                 {"expectedRevision", draft_->revision}};
    if (!co_await ask(std::move(body), "Saving…")) co_return;
    edit_first_of(draft_->id);
    line_->say(State::good, "Playlist saved");
}

Task<> PlaylistEditor::assign(MusicLibrary::Map wanted) {
    Json body = {{"action", "assign"},
                 {"mapId", wanted.id},
                 {"playlistId", nullptr},
                 {"gainDb", wanted.gain_db},
                 {"expectedRevision", wanted.revision}};
    // A map without a playlist is sent with null, which stands for silence.
    if (!wanted.playlist.empty()) body["playlistId"] = wanted.playlist;
    if (co_await ask(std::move(body), "Applying…")) line_->say(State::good, wanted.name + " default saved");
}

// What became of songs that were sent. Nothing is said while there is no news.
Task<> PlaylistEditor::look_for_new_songs() {
    // The role may end during either request, so the pass is checked after each before anything is
    // shown or stored.
    const MasterGate::Pass pass = gate_.pass();
    const ApiResult jobs = co_await connection_.api("/api/playlists/upload/jobs", Json::object());
    if (!jobs || !pass.holds()) co_return;
    bool ready = false;
    for (const Json& job : member(jobs.data, "jobs")) {
        const std::string id = engine::text_or(member(job, "metadata"), "id"), status = engine::text_or(job, "status");
        // A finished job matters only while its song isn't in the library, so known songs cause no
        // second request. A failure is told once for each id, and told_jobs_ outlives closing the
        // sheet.
        ready |= status == "ready" && !library_.song(id);
        if (status == "failed" && told_jobs_.insert(id).second)
            line_->say(State::failed, engine::text_or(job, "error", "This song can't be played"));
    }
    if (!ready) co_return;
    Json body = {{"action", "read"}};
    const ApiResult read = co_await connection_.api("/api/playlists", std::move(body));
    // A reply without a list of tracks would read as an empty library and take all titles away.
    if (!read || !pass.holds() || !member(read.data, "tracks").is_array()) co_return;
    // Only the songs are taken over: replacing the playlists too could part them from the draft
    // and the drop-down. The play order is drawn again because songs it called unavailable may now
    // have titles.
    library_.songs = MusicLibrary::read(read.data).songs;
    show_songs();
    show_order(order_->selected());
    line_->say(State::good, "New songs are ready");
}

// ---------------------------------------------------------------- the draft

void PlaylistEditor::edit(const MusicLibrary::Playlist& playlist) {
    draft_ = playlist;
    dirty_ = false;
    name_->set_text(draft_->name);
    playlists_->select(library_.place_of(draft_->id));
    show_order();
    show_songs();
    mark_draft();
}

// An id that isn't there gives -1, raised to 0, so the first playlist is edited instead. With no
// playlists at all only the song list is filled.
void PlaylistEditor::edit_first_of(const std::string& id) {
    const int place = std::max(0, library_.place_of(id));
    if (library_.playlists.empty())
        show_songs();
    else
        edit(library_.playlists[static_cast<std::size_t>(place)]);
}

void PlaylistEditor::choose(int playlist) {
    if (draft_ && playlist == library_.place_of(draft_->id)) return;
    if (dirty_) {
        // The drop-down has already moved to the new playlist and must be put back to the one
        // still being edited.
        playlists_->select(library_.place_of(draft_->id));
        return line_->say(State::unsaved, "Save your current playlist before switching.");
    }
    edit(library_.playlists[static_cast<std::size_t>(playlist)]);
}

// It is the world's once it is saved.
void PlaylistEditor::create() {
    if (dirty_) return line_->say(State::unsaved, "Save your playlist before creating another.");
    const MusicLibrary::Playlist fresh{.id = "playlist-" + engine::unguessable_hex(16)};
    // The row exists only here, with revision 0. ask() restores it after an answer only while it
    // is the draft, so an untouched one that was switched away from is gone with the next answer.
    library_.playlists.push_back(fresh);
    show_playlists();
    edit(fresh);
    name_->grab_focus();
}

// Takes the row to select after the change, since filling the list again needs a new selection.
void PlaylistEditor::change_songs(int selected) {
    dirty_ = true;
    show_order(selected);
    mark_draft();
}

void PlaylistEditor::add_song() {
    const int selected = songs_->selected();
    if (!draft_ || selected < 0) return;
    if (draft_->songs.size() >= most_songs) return line_->say(State::failed, "A playlist holds at most 200 songs.");
    // The same search that filled the list, so the selected row is the same place in the result. A
    // song may be added more than once.
    const auto found = library_.matching(search_->text());
    draft_->songs.push_back(found[static_cast<std::size_t>(selected)]->id);
    change_songs(static_cast<int>(draft_->songs.size()) - 1);
}

void PlaylistEditor::remove_song() {
    const int selected = order_->selected();
    if (!draft_ || selected < 0) return;
    draft_->songs.erase(draft_->songs.begin() + selected);
    // Selects the song that moved up into the gap. Removing row 4 of five gives min(4, 3) = 3, the
    // new last; removing the only song gives -1, no selection.
    change_songs(std::min(selected, static_cast<int>(draft_->songs.size()) - 1));
}

void PlaylistEditor::move_song(int by) {
    const int from = order_->selected(), to = from + by;
    if (!draft_ || from < 0 || to < 0 || to >= static_cast<int>(draft_->songs.size())) return;
    std::swap(draft_->songs[static_cast<std::size_t>(from)], draft_->songs[static_cast<std::size_t>(to)]);
    // The selection goes along with the song, so pressing again moves the same one further.
    change_songs(to);
}

// Where the desktop has no dialog for it, the world's own page takes songs too.
void PlaylistEditor::choose_upload() {
    if (upload_.busy() || inquiry_.busy() || file_) return;
    if (!services_.host.page())
        file_ =
            services_.host.choose_file({"Choose a song", {"mp3", "wav", "flac", "ogg", "m4a", "aac", "aiff", "webm"}});
    if (!file_ && !services_.host.open_link(connection_.origin() + "/playlists/"))
        line_->say(State::failed, fmt::format("Songs can be added here: {}/playlists/", connection_.origin()));
}

// ---------------------------------------------------------------- what is seen

void PlaylistEditor::show_playlists() {
    std::vector<engine::ListItem> items;
    // The size before the push is the new row's place, starting at 0. A playlist that was never
    // saved is called new whatever its name is by now.
    for (const MusicLibrary::Playlist& each : library_.playlists)
        items.push_back({each.revision == 0 ? "New playlist" : each.name, static_cast<int>(items.size())});
    playlists_->set_items(std::move(items), draft_ ? library_.place_of(draft_->id) : -1);
}

void PlaylistEditor::show_order(int selected) {
    std::vector<engine::ListItem> items;
    for (const std::string& id : draft_ ? draft_->songs : std::vector<std::string>()) {
        // A song missing from the library still gets a row. Leaving it out would shift the rows
        // after it, and moving or removing would hit the wrong song.
        const MusicLibrary::Song* song = library_.song(id);
        items.push_back({fmt::format("{}. {}", items.size() + 1, song ? song->title : "Unavailable song")});
    }
    count_->set_text(fmt::format("{} of {} songs", items.size(), most_songs));
    order_->set_items(std::move(items));
    order_->select(selected);
}

void PlaylistEditor::show_songs() {
    std::vector<engine::ListItem> items;
    for (const MusicLibrary::Song* song : library_.matching(search_->text())) items.push_back({song->title});
    songs_->set_items(std::move(items));
}

// Called with an unchanged draft it only takes the emphasis off the save button; the words on the
// line stay.
void PlaylistEditor::mark_draft() {
    set_leading(*save_, dirty_);
    if (dirty_) line_->say(State::unsaved, "Unsaved changes");
}

// ---------------------------------------------------------------- leaving

void PlaylistEditor::request_close() {
    const bool lost = !gate_.open();  // the world is, and nothing may hide why
    if (!dirty_ && (lost || !upload_.busy())) return close();
    // With unsaved changes the sheet only hides and the draft is kept, so update() can show it
    // again later. No question is asked, as it would cover the reason.
    if (lost) return sheet_->hide();
    const char* words = upload_.busy() ? "A song is still on its way. Close, and stop it?"
                                       : "This playlist has changes that aren't saved. Close without them?";
    question_ = services_.ui.add<Sheet>(interface_, SheetForm{.title = "Close playlists?",
                                                              .icon = "playlists",
                                                              .width = 380,
                                                              .leads = true,
                                                              .closer = "Stay",
                                                              .closer_for = Purpose::plain,
                                                              .master = true});
    question_->body().add<Label>(words).set_wrap(true);
    auto& discard = question_->add_button(
        "Close anyway", [this] { close(); }, "Discard");
    set_purpose(discard, Purpose::clear);
    question_->open();
}

// Uploads, tasks and the open question to the world are ended before library_ and draft_ are
// emptied, so no late answer fills them again. The draft is lost here, so callers ask first where
// the player should decide.
void PlaylistEditor::close() {
    upload_.cancel();
    tasks_.stop();
    looks_.stop();
    inquiry_.forget();
    file_.reset();
    question_.reset();
    sheet_->hide();
    library_ = {};
    draft_.reset();
    dirty_ = false;
}

}  // namespace game
