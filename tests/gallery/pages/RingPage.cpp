#include "battle/scene/Ring.h"
#include "battle/scene/RingWrestler.h"
#include "engine/canvas/Image.h"
#include "engine/figures/Figure.h"
#include "engine/figures/FigureAsset.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Toggle.h"

namespace {

constexpr const char* castFile = "art/wrestlers/figures-3d.json";
constexpr std::array bout{"Punch", "Hook", "Kick", "Punch", "Throw"};
constexpr float breathSeconds = 0.45f;
/// A hook has landed, and its victim still reels.
constexpr float blowSeconds = 0.3f;
constexpr float cheerSeconds = 3.4f;
/// After a tap the two wait this long for another before they go on by themselves.
constexpr float patienceSeconds = 5;

RingSide GetOther(RingSide side) {
    return side == RingSide::Left ? RingSide::Right : RingSide::Left;
}

/// Two wrestlers who take turns at all their moves, with buttons to call a move and to change either of them.
class RingPage : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, ring, names, rightCorner, tile, tiles);
        ACTIONS(f, OnClickMove, OnClickFinish);
    }

    void OnCreate() override {
        const auto file = FigureAsset::LoadFile(castFile);
        for (const std::string& name : file->GetCast()) {
            AddTile(name, file->GetTitle(name));
            cast.push_back(FigureAsset::Load(castFile, name));
        }
    }

    void OnFirstFrame() override {
        Enter(RingSide::Left, "mothwing");
        Enter(RingSide::Right, "lobster");
        show = StartRoutine(RunShow());
    }

private:
    void AddTile(const std::string& name, std::string_view title) {
        const Ref<Button> button = tile.Instantiate(tiles);
        button->GetObject().SetName(name);
        button->GetObject()
            .FindByName("portrait")
            ->GetComponent<Image>()
            ->SetSprite(Sprite::Load(fmt::format("wrestlers/{}-portrait", name)));
        button->GetObject().FindByName("title")->GetComponent<Label>()->SetText(std::string(title));
        button->onClick.Connect(this, [this, name] { Enter(GetChosenSide(), name); });
    }

    void Enter(RingSide side, const std::string& name) {
        ring->SetWrestler(side, name);
        names[static_cast<size_t>(side)]->SetText(std::string(ring->GetWrestler(side).GetFigure().GetTitle()));
    }

    RingSide GetChosenSide() const { return rightCorner->IsOn() ? RingSide::Right : RingSide::Left; }
    void OnClickMove(std::string move) { Interrupt(Strike(GetChosenSide(), move)); }
    void OnClickFinish() { Interrupt(Finish(GetChosenSide())); }

    void Interrupt(Routine wish) {
        show.Stop();
        for (const RingSide side : {RingSide::Left, RingSide::Right}) ring->GetWrestler(side).Perform("Guard");
        show = StartRoutine(GoOnAfter(std::move(wish)));
    }

    Routine GoOnAfter(Routine wish) {
        co_await std::move(wish);
        co_await Seconds(patienceSeconds);
        co_await RunShow();
    }

    Routine RunShow() {
        for (RingSide side = RingSide::Left;;) {
            for (const char* move : bout) {
                co_await Seconds(breathSeconds);
                co_await Strike(side, move);
                side = GetOther(side);
            }
            co_await Finish(GetOther(side));
        }
    }

    Routine Strike(RingSide side, std::string move) {
        ring->GetWrestler(side).Perform(move);
        co_await Until([this] { return !ring->IsBusy(); });
    }

    Routine Finish(RingSide winner) {
        ring->GetWrestler(winner).Perform("Hook");
        co_await Seconds(blowSeconds);
        ring->GetWrestler(GetOther(winner)).Perform(winner == RingSide::Left ? "Defeat" : "Submit");
        co_await Seconds(breathSeconds);
        ring->GetWrestler(winner).Perform("Victory");
        co_await Seconds(cheerSeconds);
        for (const RingSide side : {RingSide::Left, RingSide::Right}) ring->GetWrestler(side).Perform("Guard");
    }

    Ref<Ring> ring;
    std::array<Ref<Label>, 2> names;
    Ref<Toggle> rightCorner;
    TemplateRef<Button> tile;
    Ref<SceneObject> tiles;

    /// Held, so that whoever is called steps in without a gap.
    std::vector<std::shared_ptr<FigureAsset>> cast;
    RoutineHandle show;
};
COMPONENT(RingPage);

}  // namespace
