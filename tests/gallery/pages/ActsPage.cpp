/*
 * Puts two performers on a stage and lets the player start acts, change wrestlers and choose who
 * leads. A tile leads to Play, which looks the act up with the leading performer and either sends
 * him to his mark with it or has him perform it on his partner. Sides are 0 for left and 1 for
 * right, and the pair, the marks and the leader all go by that number.
 */
#include <set>

#include "battle/fight/scene/acts/ActLibrary.h"
#include "battle/fight/scene/acts/Performer.h"
#include "engine/figures/Figure.h"
#include "engine/figures/FigureAsset.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"

namespace {

constexpr int ringLayer = 8;
/// The camera stands still, so the two are made small enough to be seen at the top of a lift.
constexpr float stageScale = 0.8f;
constexpr float distanceFromMiddle = 140;

/// Plays any act with any two wrestlers. "Swap" gives the lead to the other side.
class ActsPage : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, title, tile, tiles, isBusy);
        ACTIONS(f, Play, SetLeft, SetRight, Reset, OnClickWrestler, OnClickSwap, OnClickSkip);
    }

    void OnCreate() override {
        // The stage is not made as a child of the page, so OnRemove has to destroy it.
        stage = SceneObject::Create("ActsStage");
        stage->GetTransform().SetLocalScale(Vec3(stageScale));
        for (Ref<Performer>& performer : pair) performer = Instantiate<Performer>("battle/performer", stage);
        // Comes after the performers are made, so that the layer reaches them too.
        stage->SetLayerOfSubtree(ringLayer);
        SetLeft("comet");
        SetRight("yeti");

        // One tile stands for all versions of an act, such as the twelve finishers.
        std::set<std::string> names;
        // Cuts off all up to the first slash, so "a/b" and "c/b" share the tile "b". Without a
        // slash, find gives npos, adding one wraps to 0, and the whole name stays.
        for (const std::string& name : ActLibrary::Get().GetNames()) names.insert(name.substr(name.find('/') + 1));
        for (const std::string& name : names) AddTile(name);
    }

    void OnFrame() override { isBusy = pair[0]->IsBusy() || pair[1]->IsBusy(); }

    void OnRemove() override { Destroy(stage); }

private:
    void AddTile(const std::string& name) {
        const Ref<Button> button = tile.Instantiate(tiles);
        button->GetObject().SetName(name);
        button->GetComponentInChildren<Label>()->SetText(name);
        button->onClick.Connect(this, [this, name] { Play(name); });
    }

    void Play(std::string name) {
        Performer& performer = *pair[leader];
        const Act* act = performer.FindAct(name);
        title->SetText(act ? act->name : name + " follows a hold or a cover");
        if (!act) return;
        // An act that travels needs a run-up: the left wrestler starts at -140 * 2.6 = -364 and
        // goes to his mark at -140.
        if (act->pace > 0 || act->travel.y > 0) {
            const Mark mark = GetMark(leader);
            performer.Place({mark.place * 2.6f, mark.facesRight});
            performer.GoTo(mark, name);
        } else {
            performer.Perform(name, {.partner = pair[1 - leader]});
        }
        // Set at once, since OnFrame would raise it only later and a play that waits on it could
        // run ahead.
        isBusy = true;
    }

    static Mark GetMark(int side) { return {{side == 0 ? -distanceFromMiddle : distanceFromMiddle, 0, 0}, side == 0}; }

    // Placing follows each change of model, so a newcomer starts on his side's mark wherever the
    // last one stood.
    void Enter(int side, std::string model) {
        pair[side]->GetFigure().SetModel(std::move(model));
        pair[side]->Place(GetMark(side));
    }

    void SetLeft(std::string model) { Enter(0, std::move(model)); }
    void SetRight(std::string model) { Enter(1, std::move(model)); }
    void Reset() {
        for (const int side : {0, 1}) pair[side]->Place(GetMark(side));
    }

    void OnClickWrestler(int side) {
        const Figure& figure = pair[side]->GetFigure();
        const std::vector<std::string> cast = figure.GetAsset()->GetFile().GetCast();
        // Takes the next in the cast and wraps round: with eight names, index 7 gives (7 + 1) % 8
        // = 0. A name outside the cast counts as index 8 and gives 1.
        Enter(side, cast[(std::ranges::find(cast, figure.GetModelName()) - cast.begin() + 1) % cast.size()]);
    }
    // Only the lead changes; both wrestlers keep their places and the next act goes by the new
    // leader.
    void OnClickSwap() { leader = 1 - leader; }
    void OnClickSkip() { pair[leader]->Skip(); }

    Ref<Label> title;
    TemplateRef<Button> tile;
    Ref<SceneObject> tiles;
    /// For plays to wait on.
    bool isBusy = false;

    Ref<SceneObject> stage;
    std::array<Ref<Performer>, 2> pair;
    int leader = 0;
};
COMPONENT(ActsPage);

}  // namespace
