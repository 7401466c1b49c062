#include "battle/fight/scene/WrestlerFightController.h"
#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "engine/canvas/Image.h"
#include "engine/figures/FigureAsset.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Toggle.h"

namespace {

constexpr const char* castFile = "art/wrestlers/figures-3d.json";
constexpr std::array arenas{"Theatre", "BackYard", "Fairground", "Harbour", "SnowLodge"};
constexpr std::array<Color, 2> cornerColors{Color{0.17f, 0.58f, 0.98f}, Color{0.94f, 0.2f, 0.24f}};
constexpr int teamSize = 3;

/// Two teams in the ring, with a button for each of its sequences and tiles to change who leads either team.
class RingPage : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, ring, rightCorner, tile, tiles);
        ACTIONS(f, OnClickShow, OnClickArena);
    }

    void OnCreate() override { Tables::LoadAll(ContentFolder::Demo()); }

    void OnFirstFrame() override {
        const auto file = FigureAsset::LoadFile(castFile);
        for (const std::string& name : file->GetCast()) AddTile(name, file->GetTitle(name));
        LoadTeams();
    }

private:
    void AddTile(const std::string& name, std::string_view title) {
        const Ref<Button> button = tile.Instantiate(tiles);
        SceneObject& object = button->GetObject();
        object.SetName(name);
        object.FindByName("portrait")
            ->GetComponent<Image>()
            ->SetSprite(Sprite::Load(fmt::format("wrestlers/{}-portrait", name)));
        object.FindByName("title")->GetComponent<Label>()->SetText(std::string(title));
        button->onClick.Connect(this, [this, name] {
            figures[rightCorner->IsOn()][0] = name;
            LoadTeams();
        });
    }

    std::vector<Entrant> MakeTeam(size_t side) const {
        std::vector<Entrant> team;
        for (const std::string& name : figures[side])
            team.push_back({name, std::string(FigureAsset::LoadFile(castFile)->GetTitle(name)), "Pride of the gallery",
                            cornerColors[side]});
        return team;
    }

    void LoadTeams() {
        show.Stop();
        ring->Skip();
        for (const size_t side : {0, 1}) ring->LoadTeam(ToPlayerType(side), MakeTeam(side));
        active = {};
    }

    void OnClickArena() { ring->LoadBattleBG(arenas[++arena % arenas.size()]); }

    void OnClickShow(std::string name) {
        if (std::exchange(isDecided, name == "victory") || show.IsActive()) LoadTeams();
        show = StartRoutine(Show(std::move(name)));
    }

    Routine Show(std::string name) {
        const size_t side = rightCorner->IsOn();
        const RingSeat own{ToPlayerType(side), active[side]};
        const RingSeat other{!own.side, active[1 - side]};
        if (name == "blows") {
            blows -= blows % teamSize;
            for (int i = 0; i < teamSize; ++i) {
                const RingSeat attacker{own.side, (own.index + i) % teamSize};
                co_await Attack(attacker, other, RingAttack::Kind::Blow, false);
            }
        } else if (name == "move") {
            co_await Attack(own, other, RingAttack::Kind::Move, false);
        } else if (name == "pin") {
            co_await Attack(own, other, RingAttack::Kind::Finisher, false);
            co_await Hold(RingHold::Pin, own, other);
        } else if (name == "hold") {
            co_await Hold(RingHold::Submission, own, other);
        } else if (name == "tag") {
            const RingSeat partner{own.side, active[side] = (own.index + 1) % teamSize};
            co_await Answer([&](Completion done) { ring->PlayTag(partner, done); });
        } else if (name == "revive") {
            co_await KnockOut(own, other);
            co_await Answer([&](Completion done) { ring->PlayerResurrect(other, done); });
        } else if (name == "wave") {
            const RingSeat user{PlayerType::User, active[0]};
            const RingSeat last{PlayerType::Opponent, std::exchange(active[1], 0)};
            co_await KnockOut(user, last);
            co_await Answer([&](Completion done) { ring->PlayWave(++wave, MakeTeam(1), done); });
        } else if (name == "victory") {
            co_await KnockOut(own, other);
            ring->StartVictoryDefeatAnimation(own.side, {});
        } else {
            ring->PlayEntrance(false, {});
        }
    }

    Routine Attack(RingSeat attacker, RingSeat target, RingAttack::Kind kind, bool eliminates) {
        const bool partnersFollow = kind == RingAttack::Kind::Blow && ++blows % teamSize != 0;
        const RingAttack attack{attacker, target, kind, "suplex", blows % 4 + 1, 100, eliminates, partnersFollow};
        co_await Answer([&](Completion done) { ring->PlayDamageSequence(attack, done); });
    }

    Routine KnockOut(RingSeat attacker, RingSeat target) {
        co_await Attack(attacker, target, RingAttack::Kind::Blow, true);
        co_await Answer([&](Completion done) { ring->PlayCharacterEliminated(target, RingCast::nobody, done); });
    }

    Routine Hold(RingHold kind, RingSeat holder, RingSeat held) {
        co_await Answer([&](Completion done) { ring->PlayHold(kind, holder, held, done); });
        for (const int count : {1, 2}) co_await Answer([&](Completion done) { ring->PlayHoldCount(count, done); });
        co_await Answer([&](Completion done) { ring->PlayHoldBreak(done); });
    }

    Ref<WrestlerFightController> ring;
    Ref<Toggle> rightCorner;
    TemplateRef<Button> tile;
    Ref<SceneObject> tiles;

    std::array<std::array<std::string, teamSize>, 2> figures{
        {{"mothwing", "oma", "comet"}, {"lobster", "yeti", "phantom"}}};
    std::array<int, 2> active{};
    size_t arena = 0;
    int blows = 0;
    int wave = 0;
    bool isDecided = false;
    RoutineHandle show;
};
COMPONENT(RingPage);

}  // namespace
