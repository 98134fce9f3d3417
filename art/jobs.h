#pragma once
// Every folder of art/ lists its jobs in its own jobs.cpp and is called once here.
#include "art/core/bakery.h"

namespace art {

void add_club_jobs(Bakery& files);
void add_club_sheets(Bakery& sheets);
void add_sluice_jobs(Bakery& files);
void add_sluice_sheets(Bakery& sheets);
void add_mob_jobs(Bakery& files);
void add_mob_sheets(Bakery& sheets);
void add_figure_jobs(Bakery& files);
void add_figure_sheets(Bakery& sheets);
void add_gallery_jobs(Bakery& files);
void add_gallery_sheets(Bakery& sheets);
void add_interface_jobs(Bakery& files);
void add_interface_sheets(Bakery& sheets);
void add_item_jobs(Bakery& files);
void add_item_sheets(Bakery& sheets);
void add_music_jobs(Bakery& files);
void add_place_jobs(Bakery& files);
void add_place_sheets(Bakery& sheets);
void add_room_jobs(Bakery& files);
void add_side_jobs(Bakery& files);
void add_side_sheets(Bakery& sheets);
void add_sound_jobs(Bakery& files);

inline void add_jobs(Bakery& files) {
    add_club_jobs(files);
    add_sluice_jobs(files);
    add_mob_jobs(files);
    add_figure_jobs(files);
    add_gallery_jobs(files);
    add_interface_jobs(files);
    add_item_jobs(files);
    add_music_jobs(files);
    add_place_jobs(files);
    add_room_jobs(files);
    add_side_jobs(files);
    add_sound_jobs(files);
}
inline void add_sheets(Bakery& sheets) {
    add_club_sheets(sheets);
    add_sluice_sheets(sheets);
    add_mob_sheets(sheets);
    add_figure_sheets(sheets);
    add_gallery_sheets(sheets);
    add_interface_sheets(sheets);
    add_item_sheets(sheets);
    add_place_sheets(sheets);
    add_side_sheets(sheets);
}

}  // namespace art
