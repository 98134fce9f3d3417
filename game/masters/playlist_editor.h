#pragma once
// Which songs the world's playlists hold, which playlist each map plays, and new songs for them. One playlist is edited
// at a time, as a draft: nothing but saving or the player's own word throws it away.
#include <set>

#include "engine/ui/list.h"
#include "engine/ui/text_field.h"
#include "game/masters/map_music.h"
#include "game/masters/song_upload.h"
#include "game/ui/inquiry.h"
#include "game/ui/sheet.h"

namespace game {

class PlaylistEditor {
public:
    PlaylistEditor(engine::Services& services, const Interface& interface, WorldConnection& connection,
                   MasterGate& gate);

    void open();
    void update(double dt);

private:
    using State = StateLine::State;
    class Progress;

    void build_maps(engine::Control& column);
    void build_playlist(engine::Control& column);
    void build_songs(engine::Control& row);
    engine::Button& add_move(engine::Control& row, const char* name, const char* icon, int by);

    engine::Task<bool> ask(engine::Json body, std::string_view meanwhile);  // true: the library is as the world has it
    engine::Task<> refresh();
    engine::Task<> save();
    engine::Task<> assign(MusicLibrary::Map wanted);
    engine::Task<> look_for_new_songs();

    void edit(const MusicLibrary::Playlist& playlist);
    void edit_first_of(const std::string& id);
    void choose(int playlist);
    void create();
    void change_songs(int selected);  // after the draft's have changed
    void add_song();
    void remove_song();
    void move_song(int by);
    void choose_upload();

    void show_playlists();
    void show_order(int selected = -1);
    void show_songs();
    void mark_draft();
    void request_close();
    void close();

    engine::Services& services_;
    const Interface& interface_;
    WorldConnection& connection_;
    MasterGate& gate_;
    engine::Owned<Sheet> sheet_;
    engine::Owned<Sheet> question_;
    StateLine* line_;
    Progress* progress_;
    MapMusic* maps_;
    engine::DropDown* playlists_;
    engine::LineEdit *name_, *search_;
    engine::Button *save_, *upload_button_;
    engine::List *order_, *songs_;
    engine::Label* count_;

    Inquiry inquiry_;
    SongUpload upload_;
    std::unique_ptr<engine::FileChoice> file_;
    MusicLibrary library_;
    std::optional<MusicLibrary::Playlist> draft_;
    bool dirty_ = false;
    double next_look_ = 0;             // for new songs, seconds
    std::set<std::string> told_jobs_;  // those that failed, and were told
    bool role_lost_ = false;
    engine::Connection losing_role_;
    engine::Tasks tasks_, looks_;
};

}  // namespace game
