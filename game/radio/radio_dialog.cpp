#include "game/radio/radio_dialog.h"

#include "game/settings/preference_controls.h"

namespace game {

engine::Result<RadioDialog::Data> RadioDialog::Data::load(const engine::Package& package) {
    engine::Documents read(package);
    return read.done(Data{.meter = read.load<RadioMeter::Tuning>(), .turntables = read.load<TurntableArt>()});
}

RadioDialog::RadioDialog(engine::Services& services, const Interface& interface, WorldConnection& connection,
                         Preferences& preferences, MapPlaylist& place, Data data)
    : services_(services),
      preferences_(preferences),
      connection_(connection),
      tuner_(services, connection, preferences, data.meter, place),
      art_(std::move(data.turntables)),
      sheet_(
          services.ui.add<Sheet>(interface, SheetForm{.title = "RADIO / TURNTABLES", .icon = "radio", .width = 548})) {
    const auto save = [this](const Preferences::Values& values) {
        if (const auto saved = preferences_.set(values); !saved) sheet_->say(saved.error(), Tone::warning);
    };
    engine::Column& body = sheet_->body();
    auto& decks = body.add<engine::Row>(12);
    for (const int side : {0, 1}) {
        auto& column = decks.add<engine::Column>(4);
        column.expand({1, 0});
        decks_[static_cast<std::size_t>(side)] = &column.add<Turntable>(art_, side);
        auto& name = column.add<engine::Label>(side == 0 ? "DECK A" : "DECK B");
        name.align(engine::Align::center, engine::Align::start);
        set_ink(name, engine::Color::rgb(side == 0 ? 0x78f3c0 : 0xb4a0ff));
    }
    tune_ = &body.add<engine::Button>("Tune in", [this] { toggle(); });
    body.add<VolumeSlider>(preferences, "Music volume", &Preferences::Values::music_volume, save);
    set_picture(body.add<PreferenceSwitch>(preferences, "Mute music", &Preferences::Values::muted, save), "sound");
    mixer_ = &body.add<engine::Button>("GM · Open radio mixer",
                                       [this] { services_.host.open_link(connection_.origin() + "/dj/"); });
    mixer_->set_mark("ui_role", "gm");
    add_words(body, "Optional channel. Tune out to return to this map's playlist.", Tone::quiet);
}

void RadioDialog::open() {
    mixer_->set_visible(connection_.account_role() == "game_master");
    shown_.reset();
    refresh(0);
    sheet_->open();
}

void RadioDialog::toggle() {
    if (tuner_.tuned())
        tuner_.tune_out();
    else if (!tuner_.tune_in())
        return sheet_->say("This audio source is unavailable or out of range.", Tone::warning);
    refresh(0);
}

void RadioDialog::update(double dt) {
    tuner_.update(dt);
    if (sheet_->visible()) refresh(dt);
}

void RadioDialog::refresh(double dt) {
    const RadioProgram* program = tuner_.program();
    show(!tuner_.tuned() ? Air::silent : !program ? Air::tuned : program->on_air ? Air::on : Air::off);
    for (std::size_t side = 0; side < decks_.size(); ++side)
        decks_[side]->update(dt, program && side < program->decks.size() && program->decks[side].playing &&
                                     !preferences_.values().reduced_motion);
}

void RadioDialog::show(Air air) {
    if (shown_ == air) return;
    shown_ = air;
    constexpr std::string_view words[] = {"Tune in to listen", "Tuned in", "OFF AIR", "ON AIR"};
    sheet_->say(fmt::format("{} · {}", tuner_.station().name, words[static_cast<std::size_t>(air)]),
                air == Air::on ? Tone::news : Tone::quiet);
    tune_->set_text(tuner_.tuned() ? "Tune out" : "Tune in");
    set_leading(*tune_, !tuner_.tuned());
}

}  // namespace game
