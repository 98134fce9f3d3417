/*
 * Builds pages of 3D scenes that show the model code at work: enemies, a figure in a coat, a
 * garden in three render styles, painted surfaces and turning objects. A control owns its Stage,
 * with scene, camera and view, while loaded data reaches it from the page builders by shared
 * pointer or copy. The animated controls move their state on in tick and ask for a redraw, and
 * draw shows the result. Walker joins path, clip and cloth of one figure and serves two of the
 * pages. model_pages loads everything first and offers the whole set or nothing.
 */
#include <list>

#include "engine/base/digest.h"
#include "engine/base/output.h"
#include "engine/base/random.h"
#include "engine/ui/containers.h"
#include "extras/models/enemy_figures.h"
#include "extras/models/garment_sway.h"
#include "extras/models/keepsakes.h"
#include "extras/models/style/render_style.h"
#include "extras/space/scene_view.h"
#include "samples/views.h"

namespace samples {

using namespace engine;
using engine::model::Basis;
using engine::model::Quaternion;

namespace {

model::MaterialRef colored(std::uint32_t color, bool glows = false) {
    auto made = std::make_shared<model::StandardMaterial>();
    made->albedo = Color::rgb(color);
    made->steps = true;
    // A glowing material emits its own colour at 0.7, so it stays bright on the sides that the sun
    // doesn't reach.
    if (glows) made->emits = true, made->emission = made->albedo, made->emission_energy = 0.7;
    return made;
}

// A round of grass under a low sun, seen from a little above.
struct Stage {
    // The members are ready before this body runs, in the order scene, camera, view, ground. The
    // view needs the first two, and the ground calls add, which needs the scene, so their
    // declarations must keep that order.
    Stage(int width, int height) : view(scene, camera, width, height) {
        auto& air = scene.add<model::AirNode>("air");
        air.background = Color::rgb(0x9fcdea), air.ambient = Color::rgb(0xa9bdea), air.ambient_energy = 0.6;
        air.fog = Color::rgb(0x9fcdea), air.fog_range = {30, 120};
        auto& sun = scene.add<model::LightNode>("sun");
        sun.sun = true, sun.energy = 1, sun.color = Color::rgb(0xffe2b8);
        // The right factor acts first: the light is tilted by 0.85 about x, roughly 49 degrees,
        // and then swung by 0.7 about the vertical.
        sun.space.basis = Basis(Quaternion::around({0, 1, 0}, 0.7)) * Basis(Quaternion::around({1, 0, 0}, -0.85));
    }
    // Wraps a single surface in a geometry of its own. The scene owns the node, and the returned
    // reference is for further changes. Names may repeat, as the stones and blossoms do.
    model::MeshNode& add(const char* name, model::Surface body, Vec3 at) {
        auto& mesh = scene.add<model::MeshNode>(name, std::make_shared<model::Geometry>(std::vector{std::move(body)}));
        mesh.space.origin = at;
        return mesh;
    }
    model::Scene scene;
    model::CameraNode& camera = scene.add<model::CameraNode>("camera");
    model::SceneView view;
    // The cylinder is 0.4 high and centred on its origin, so its top lies at -0.32 + 0.2 = -0.12.
    // That is the height at which the figures are placed; a change here has to be carried over to
    // them.
    model::MeshNode& ground = add("ground", model::cylinder(7, 7.2, 0.4, 48, colored(0x6f9f58)), {0, -0.32, 0});
};

// Enemies in the middle of all that they do, each a little later than the one before.
class Training final : public Control {
public:
    explicit Training(std::shared_ptr<const models::EnemyFigures::Data> data)
        : data_(std::move(data)), figures_(stage_.scene, *data_) {
        set_minimum_size({1180, 560});
        stage_.camera.space.origin = {0, 3.4, 8.6};
        stage_.camera.field = 0.62;
        stage_.camera.look_at({0, 0.85, 0});
        // Sets the enemies up once, so a draw before the first tick already has them.
        show();
    }

private:
    // The index is the number of the enemy, so the list must have an entry for each of the six.
    // The empty name leaves enemy 0 without action or reaction.
    static constexpr const char* acts[] = {"", "thrust", "sweep", "slam", "hurt", "down"};
    // Has to be longer than the longest act, 2300 for "down", so that each act ends before it
    // starts over.
    static constexpr double round = 2600;  // milliseconds

    bool tick(double dt) override {
        now_ += dt * 1000;
        show();
        redraw();
        return true;
    }
    // Rebuilds the state of all six enemies from now_ alone, in the form that the figures read.
    // The ids stay the same from call to call, so an enemy can be recognised in the next update.
    void show() {
        std::vector<Json> enemies;
        for (int i = 0; i < 6; ++i) {
            // Finds the start of the round that this enemy is in. At now_ = 5000 enemy 0 began at
            // 5000 - 2400 = 2600 and enemy 1 at 5000 - 2470 = 2530, so each is 70 milliseconds
            // further into its act than its left neighbour.
            const double began = now_ - std::fmod(now_ + i * 70, round);
            // The row runs from x = -4.1 to 4.1, with odd enemies set back by 0.9. The rotation
            // falls from 0.3 on the left to -0.3 on the right.
            Json enemy = {{"id", fmt::format("enemy:{}", i)},
                          {"name", "Warden"},
                          {"health", 40},
                          {"x", -4.1 + i * 1.64},
                          {"z", i % 2 * -0.9},
                          {"rotation", (2.5 - i) * 0.12}};
            // Being hurt or going down is written as a reaction, the three attacks as an action.
            // An attack that began at 2600 is active from 3500 to 3750 and ends at 4500. Its cone
            // grows with the index: 45 degrees for the thrust, 90 for the sweep and 135 for the
            // slam.
            const std::string_view act = acts[i];
            if (act == "hurt" || act == "down")
                enemy["reaction"] = {{"startedAt", began},
                                     {"freezeUntil", began + 120},
                                     {"endAt", began + (act == "down" ? 2300 : 900)},
                                     {"kind", act}};
            else if (!act.empty())
                enemy["action"] = {{"id", act},
                                   {"label", act},
                                   {"startedAt", began},
                                   {"activeAt", began + 900},
                                   {"activeEnd", began + 1150},
                                   {"endAt", began + 1900},
                                   {"coneDegrees", i * 45},
                                   {"yaw", enemy["rotation"]},
                                   {"range", 1.7},
                                   {"jumpable", i == 2}};
            enemies.push_back(std::move(enemy));
        }
        figures_.update(enemies, now_, "enemy:0");
    }
    void draw(const Painter& painter) const override {
        const Rect area{0, 0, size().x, size().y};
        stage_.view.draw(painter, area);
        // Labels go on top of the finished scene. Those whose place can't be projected are left
        // out, and the rest are centred by starting half their width to the left.
        for (const auto& label : figures_.labels())
            if (const auto at = stage_.view.project(label.place, area))
                painter.moved(*at).text(font(), 16, label.state, {font()->width(label.state, 16) / -2, 0},
                                        Color::rgb(0x16203a));
    }

    const std::shared_ptr<const models::EnemyFigures::Data> data_;
    // Mutable because draw is const but the view changes when it draws. The size is half the
    // control's minimum in both directions, which keeps the proportions. It stands before
    // figures_, which are built into its scene.
    mutable Stage stage_{590, 280};
    models::EnemyFigures figures_;
    // Starts beyond one round, so even the earliest start, more than 5000 - 2600, is a positive
    // time.
    double now_ = 5000;
};

// ---- Somebody in a coat

struct Wardrobe {
    models::GarmentSway::Data garments;
    models::Motion motion;
    model::Model wearer, coat, sleeves;
    std::map<std::string, std::string, std::less<>> sha256;  // by name of the file

    // Files that can't be read return their error at once, while an error in the garment document
    // is held by documents and comes out at the end through done.
    static Result<Wardrobe> load(const Package& package) {
        Documents documents(package);
        Wardrobe made{.garments = documents.load<models::GarmentSway::Data>()};
        const auto motion = models::Motion::load(package, "wearer-motion.json");
        if (!motion) return Error{motion.error()};
        made.motion = *motion;
        // Each name leads to the member that receives the model. The same names are the keys of
        // sha256, which Walker and Brushwork look up without checking for absence, so renaming one
        // here means renaming it there.
        for (auto& [name, to] :
             {std::pair("wearer", &made.wearer), {"coat_body", &made.coat}, {"coat_sleeves", &made.sleeves}}) {
            const auto file = package.read(fmt::format("assets/{}.glb", name));
            if (!file) return Error{file.error()};
            auto read = model::read_glb(*file);
            if (!read) return Error{read.error()};
            *to = std::move(*read);
            made.sha256[name] = sha256_hex(*file);
        }
        return documents.done(std::move(made));
    }
};

// Plain pointers into a scene that owns the nodes; they are good as long as the Stage lives.
struct Dressed {
    model::Node* actor;
    model::Skeleton* skeleton;
    std::vector<model::MeshNode*> coat;
};

// Puts the wearer into the scene and hangs both coat pieces under it, so that moving the actor
// moves the coat as well.
Dressed bring(Stage& stage, const Wardrobe& wardrobe) {
    auto node = model::to_node(wardrobe.wearer, "wearer");
    // The wearer's first child must be a mesh node, otherwise the cast throws. The pointer is
    // taken here because the next step gives the node away.
    Dressed made{node.get(), dynamic_cast<model::MeshNode&>(*node->children()[0]).skeleton, {}};
    stage.scene.adopt(std::move(node));
    for (const auto& [name, piece] : {std::pair("coat_body", &wardrobe.coat), {"coat_sleeves", &wardrobe.sleeves}}) {
        auto& mesh = made.actor->add<model::MeshNode>(name, std::make_shared<model::Geometry>(piece->surfaces));
        // The pieces use the wearer's skeleton with their own skin, so one animated pose bends
        // body and coat together.
        mesh.skeleton = made.skeleton;
        mesh.skin = piece->skin;
        made.coat.push_back(&mesh);
    }
    return made;
}

// Walks around a place, or on the spot.
class Walker {
public:
    // The order matters: the figure must be in the scene before the mixer can have its skeleton,
    // and the cloth must be prepared before the first update.
    Walker(Stage& stage, const Wardrobe& wardrobe, std::string clip, double speed, double radius, Vec3 middle)
        : sway_(wardrobe.garments), clip_(std::move(clip)), speed_(speed), radius_(radius), middle_(middle) {
        const Dressed dressed = bring(stage, wardrobe);
        actor_ = dressed.actor;
        mixer_.emplace(*dressed.skeleton, wardrobe.motion);
        std::vector<models::GarmentSway::Worn> worn;
        for (model::MeshNode* mesh : dressed.coat) worn.push_back({mesh, "wardrobe", {"verdant_coat"}, {}});
        // If the garment doesn't fit, the reason is printed and the walker carries on.
        if (const auto fits =
                sway_.prepare(*actor_, *dressed.skeleton, worn, wardrobe.sha256.find("wearer")->second, 1);
            !fits)
            print_line(fits.error());
        // Runs one second in advance in 60 steps, so the coat has had time to settle before it is
        // first seen.
        for (int i = 0; i < 60; ++i) update(1.0 / 60);
    }
    // Moves the actor, then poses the skeleton, then swings the cloth, because the cloth has to
    // follow the place and pose of this step and not those of the last.
    void update(double dt) {
        time_ += dt;
        // Distance over radius gives the angle: a speed of 3.2 on a radius of 2.1 is about 1.52 a
        // second, or a lap in some 4.1 seconds. A radius of 0 means staying on the spot and must
        // not reach the division.
        const double angle = radius_ > 0 ? time_ * speed_ / radius_ : 0;
        // The figure faces along its own z axis. At angle 0 it stands at +z from the middle, and
        // the quarter turn makes it face +x, along the circle. On the spot it keeps a fixed turn
        // of 0.5.
        const Basis ahead = Basis(Quaternion::around({0, 1, 0}, angle + (radius_ > 0 ? pi / 2 : 0.5)));
        actor_->space = {ahead, middle_ + Vec3(std::sin(angle), 0, std::cos(angle)) * radius_};
        mixer_->animate(clip_, dt, 0);
        // This isn't zero for a figure on the spot, so its coat is blown back as if it really
        // moved. In the pull below, the offset to the middle is already one radius long, so
        // dividing by the radius twice leaves speed squared over radius: 3.2 * 3.2 / 2.1, about
        // 4.9.
        const Vec3 velocity = ahead * Vec3(0, 0, speed_);
        // Who runs in a circle is pulled inwards; air holds back what hangs.
        const Vec3 pull =
            (radius_ > 0 ? (middle_ - actor_->space.origin) * (speed_ * speed_ / radius_ / radius_) : Vec3()) +
            velocity * 1.6;
        if (const auto swung = sway_.update({{.dt = dt, .velocity = velocity, .acceleration = pull}}, ahead, 2); !swung)
            print_line(swung.error());
    }

private:
    models::GarmentSway sway_;
    // Optional because the skeleton it needs exists only once the constructor has brought the
    // figure in.
    std::optional<models::ClipMixer> mixer_;
    model::Node* actor_;
    const std::string clip_;
    const double speed_, radius_;
    const Vec3 middle_;
    double time_ = 0;
};

class Coats final : public Control {
public:
    explicit Coats(std::shared_ptr<const Wardrobe> wardrobe) : wardrobe_(std::move(wardrobe)) {
        set_minimum_size({1180, 560});
        stage_.camera.space.origin = {0, 1.9, 6.4};
        stage_.camera.field = 0.46;
        stage_.camera.look_at({0, 0.85, 0});
        // Three figures on the spot, side by side. Their speeds still matter, since they feed the
        // motion of the cloth.
        walkers_.emplace_back(stage_, *wardrobe_, "idle", 0, 0, Vec3(-1.9, -0.12, 0));
        walkers_.emplace_back(stage_, *wardrobe_, "walk", 1.4, 0, Vec3(0, -0.12, 0));
        walkers_.emplace_back(stage_, *wardrobe_, "run", 3.6, 0, Vec3(1.9, -0.12, 0));
    }

private:
    bool tick(double dt) override {
        // A long frame counts as 0.05 seconds at most, so the cloth never gets a large step. Below
        // 20 frames a second the figures slow down instead.
        for (Walker& walker : walkers_) walker.update(std::min(dt, 0.05));
        redraw();
        return true;
    }
    void draw(const Painter& painter) const override { stage_.view.draw(painter, {0, 0, size().x, size().y}); }

    const std::shared_ptr<const Wardrobe> wardrobe_;
    mutable Stage stage_{590, 280};
    // A list builds each walker in place and never moves it when another is added.
    std::list<Walker> walkers_;
};

// ---- One garden, three looks

class Garden final : public Control {
public:
    // The style is built from the stage's scene, view and camera, so stage_ must be declared
    // before style_. The garden and its walker are in the scene by the time the look is chosen.
    Garden(std::shared_ptr<const Wardrobe> wardrobe, models::style::RenderStyle::Policy policy, std::string_view look)
        : wardrobe_(std::move(wardrobe)), style_(stage_.scene, stage_.view, stage_.camera, std::move(policy)) {
        set_minimum_size({386, 560});
        stage_.camera.space.origin = {2.4, 4.6, 12.5};
        stage_.camera.field = 0.78;
        stage_.camera.look_at({0, 1.9, 0});
        plant();
        walker_.emplace(stage_, *wardrobe_, "run", 3.2, 2.1, Vec3(0, -0.12, 0.6));
        style_.set_mode(look);
    }

private:
    void plant() {
        using model::ball, model::box, model::cylinder;
        const auto bark = colored(0x7a5540), blossom = colored(0xf3a8c0), pale = colored(0xfad0dc),
                   stone = colored(0x9aa2b8), wood = colored(0xb98a58), roof = colored(0xc0524a),
                   wall = colored(0xf0e2c4), glow = colored(0xffd070, true);
        for (const Vec3 at : {Vec3(-2.6, 0, -1.6), Vec3(2.9, 0, -2.4)}) {
            // A trunk 2 high and centred at 0.85 reaches down to -0.15, a little below the grass
            // at -0.12, so no gap shows.
            stage_.add("trunk", cylinder(0.13, 0.24, 2, 7, bark), at + Vec3(0, 0.85, 0));
            // Four flattened balls make a crown. Only the one of size 0.62 is under 0.7 and gets
            // the pale tone.
            for (const auto& [place, size] : {std::pair(Vec3(0, 2.5, 0), 1.0),
                                              {Vec3(-0.75, 2.1, 0.25), 0.7},
                                              {Vec3(0.8, 2.2, -0.1), 0.72},
                                              {Vec3(0.15, 2.95, 0.3), 0.62}})
                stage_.add("sakura", ball(Vec3(1, 0.78, 1) * size, 10, size < 0.7 ? pale : blossom), at + place);
        }
        // Stands exactly on the grass, 0.63 - 0.75 = -0.12. Its front lies at z = -2.25, and door
        // and windows are centred at -2.24 so that they stick out and don't share a plane with the
        // wall.
        stage_.add("hut", box({2, 1.5, 1.5}, wall), {0.2, 0.63, -3});
        // With four sides and a narrow top the cylinder becomes a hipped roof. The lid of the
        // lantern is made in the same way.
        stage_.add("roof", cylinder(0.2, 1.75, 0.95, 4, roof), {0.2, 1.85, -3});
        stage_.add("door", box({0.5, 0.95, 0.06}, wood), {0.2, 0.36, -2.24});
        for (const double x : {-0.45, 0.85}) stage_.add("window", box({0.36, 0.36, 0.05}, glow), {x, 0.85, -2.24});
        for (const auto& [place, size] :
             {std::pair(Vec3(-3.4, 0, 1.4), 0.45), {Vec3(-3, 0, 1.9), 0.28}, {Vec3(3.6, 0, 0.8), 0.5}})
            stage_.add("stone", ball(Vec3(1.2, 0.8, 1) * size, 6, stone), place);
        // Post, lantern and lid meet at 1.15 and 1.45, so changing the height of one means moving
        // those above it.
        stage_.add("post", cylinder(0.05, 0.07, 1.3, 6, bark), {1.9, 0.5, 2.5});
        stage_.add("lantern", box({0.26, 0.3, 0.26}, glow), {1.9, 1.3, 2.5});
        stage_.add("lid", cylinder(0.02, 0.26, 0.16, 4, roof), {1.9, 1.53, 2.5});
    }
    bool tick(double dt) override {
        walker_->update(std::min(dt, 0.05));
        style_.update(dt);
        redraw();
        return true;
    }
    void draw(const Painter& painter) const override { stage_.view.draw(painter, {0, 0, size().x, size().y}); }

    const std::shared_ptr<const Wardrobe> wardrobe_;
    mutable Stage stage_{193, 280};
    // Optional so that it can be made in the constructor's body, after the planting.
    std::optional<Walker> walker_;
    models::style::RenderStyle style_;
};

// ---- Brushwork

// A picture of grass, for one metre.
TextureRef turf() {
    // The second green is listed twice, so it comes up more often than the others. It is also the
    // plain colour of the ground in Stage.
    constexpr std::uint32_t tones[] = {0x5f8f4c, 0x6f9f58, 0x6f9f58, 0x7fae62, 0x8fba6c};
    // A fixed start gives the same turf each time, so the panels can be compared.
    Random chance(7);
    Image picture(16, 16);
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            const std::uint32_t tone = tones[chance.integer(0, 4)];
            // Takes the bytes from the top down, by shifts of 16, 8 and 0: 0x5f8f4c gives 0x5f,
            // 0x8f, 0x4c.
            for (int part = 0; part < 3; ++part) picture.at(x, y)[part] = std::uint8_t(tone >> (16 - 8 * part));
            picture.at(x, y)[3] = 255;
        }
    return std::make_shared<Texture>(std::move(picture));
}

// Turf, stones and a coat.
class Brushwork final : public Control {
public:
    // The style receives the address of painted_, so painted_ must be declared first and live as
    // long. Ground, stones and coat are prepared before painting is switched on or off and the
    // look is set.
    Brushwork(const Wardrobe& wardrobe, models::style::RenderStyle::Policy policy,
              models::style::PaintedSurfaces::Policy surfaces, std::string_view look, bool painted)
        : painted_(std::move(surfaces)),
          style_(stage_.scene, stage_.view, stage_.camera, std::move(policy), &painted_) {
        set_minimum_size({386, 560});
        stage_.camera.space.origin = {1.2, 2.3, 4.6};
        stage_.camera.field = 0.6;
        stage_.camera.look_at({0, 0.75, 0});
        const auto turf_look = models::style::ground_material(turf());
        // The changed shader goes into a new string, so any other holder of the old one keeps it
        // as it was.
        turf_look->shader = std::make_shared<std::string>(painted_.ground_shader(*turf_look->shader));
        stage_.ground.materials.over_all = turf_look;
        const auto stone = std::make_shared<model::ShaderMaterial>();
        stone->shader = std::make_shared<std::string>(painted_.stone_shader(R"(render lambert;
uniform vec2 prop_center;
void vertex(inout Corner corner) { corner.place.xz += prop_center; }
void fragment(inout Surface surface) { surface.albedo = vec3(0.32, 0.35, 0.45); })"));
        for (const auto& [at, size] :
             {std::pair(Vec3(-1.3, 0, -0.9), 0.75), {Vec3(1.1, 0, -1.2), 0.5}, {Vec3(-0.9, -0.1, 1.1), 0.3}})
            stage_.add("stone", model::ball(Vec3(1.2, 0.9, 1) * size, 9, stone), at);

        const Dressed dressed = bring(stage_, wardrobe);
        dressed.actor->space = {Basis(Quaternion::around({0, 1, 0}, 0.45)), {0, -0.12, 0}};
        std::vector<std::pair<model::MeshNode*, std::string>> worn;
        for (model::MeshNode* mesh : dressed.coat) {
            // Changes a copy, so the material that came with the mesh stays as it was. The copy
            // hides no faces, which lets the inside of the open coat be seen.
            auto cloth = std::make_shared<model::StandardMaterial>(
                dynamic_cast<const model::StandardMaterial&>(*mesh->material(0)));
            cloth->hide = ShaderRules::Hide::nothing;
            mesh->materials.over_all = std::move(cloth);
            mesh->marks["dor119SourceName"] = mesh->name;
            // The lookup works because bring names the meshes after the keys under which the
            // digests were stored.
            worn.emplace_back(mesh, wardrobe.sha256.find(mesh->name)->second);
        }
        // Both pieces of the coat should be recognised. If fewer are, a message is printed and the
        // panel is still shown.
        if (painted_.prepare_equipment("wearer", worn) < 2) print_line("the coat isn't the one that brushes know");
        models::style::PaintedSurfaces::set_enabled(stage_.scene, painted);
        style_.set_mode(look);
    }

private:
    void draw(const Painter& painter) const override { stage_.view.draw(painter, {0, 0, size().x, size().y}); }

    // As large as the control's minimum, where the other stages have half of it, so brush strokes
    // aren't blurred by scaling.
    mutable Stage stage_{386, 560};
    models::style::PaintedSurfaces painted_;
    models::style::RenderStyle style_;
};

// ---- Things to own

class Keepsakes final : public Control {
public:
    Keepsakes() {
        set_minimum_size({1180, 560});
        stage_.camera.space.origin = {0, 1.2, 3.4};
        stage_.camera.field = 0.5;
        stage_.camera.look_at({0, 0.34, 0});
        for (const char* kind : {"fone", "laptop", "dual_tamrik"}) {
            things_.push_back(&models::add_keepsake(stage_.scene, kind));
            // The size is read after the push, so it counts 1, 2, 3 and the places are x = -1.1, 0
            // and 1.1.
            things_.back()->space.origin = {double(things_.size()) * 1.1 - 2.2, 0.14, 0};
        }
    }

private:
    bool tick(double dt) override {
        angle_ += dt * 0.8;
        // The basis is set afresh from the angle and not turned a little further, so rounding
        // errors don't build up and the origin stays. A full turn takes about 7.9 seconds.
        for (model::Node* thing : things_) thing->space.basis = Basis(Quaternion::around({0, 1, 0}, angle_));
        redraw();
        return true;
    }
    void draw(const Painter& painter) const override { stage_.view.draw(painter, {0, 0, size().x, size().y}); }

    mutable Stage stage_{590, 280};
    std::vector<model::Node*> things_;
    double angle_ = -0.5;
};

}  // namespace

// Tries all four loads before checking, and prints the first failure in the order enemies,
// wardrobe, policy, surfaces.
std::vector<Page> model_pages(const Package& package) {
    auto enemies = models::EnemyFigures::Data::load(package);
    auto wardrobe = Wardrobe::load(package);
    auto policy = models::style::RenderStyle::Policy::load(package);
    auto surfaces = models::style::PaintedSurfaces::Policy::load(package);
    if (!enemies || !wardrobe || !policy || !surfaces) {
        print_line("No models: " + (!enemies    ? enemies.error()
                                    : !wardrobe ? wardrobe.error()
                                    : !policy   ? policy.error()
                                                : surfaces.error()));
        return {};
    }
    // The builders run after this function has returned, so the large data is shared between them
    // and the controls, while the policies are captured as copies.
    const auto trained = std::make_shared<const models::EnemyFigures::Data>(std::move(*enemies));
    const auto worn = std::make_shared<const Wardrobe>(std::move(*wardrobe));
    return {{"Training", [trained](Margin& into) { into.add<Training>(trained).animate(); }},
            {"Coats", [worn](Margin& into) { into.add<Coats>(worn).animate(); }},
            {"Looks",
             [worn, policy = *policy](Margin& into) {
                 // Three separate gardens with a stage and a walker each, so a look can't affect
                 // its neighbour.
                 auto& row = into.add<Row>(12);
                 for (const char* look : {"toon", "palette", "ink"}) row.add<Garden>(worn, policy, look).animate();
             }},
            {"Brushwork",
             [worn, policy = *policy, surfaces = *surfaces](Margin& into) {
                 auto& row = into.add<Row>(12);
                 // The first two panels differ only in the painting, the last two only in the
                 // look. They have no tick, so they aren't animated.
                 for (const auto& [look, painted] : {std::pair("toon", false), {"toon", true}, {"palette", true}})
                     row.add<Brushwork>(*worn, policy, surfaces, look, painted);
             }},
            {"Keepsakes", [](Margin& into) { into.add<Keepsakes>().animate(); }}};
}

}  // namespace samples
