#include "battle/fight/scene/acts/Performer.h"

#include <fmt/format.h>

#include "battle/fight/scene/acts/ActLibrary.h"
#include "battle/fight/scene/acts/Performance.h"
#include "engine/figures/ClayRenderer.h"
#include "engine/figures/Figure.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"

COMPONENT(Performer);

namespace {

/// "headlock" of "headlock/struggle", and "oma" of the model "oma#Gala".
std::string_view GetStem(std::string_view name) {
    return name.substr(0, name.find_first_of("/#"));
}

}  // namespace

Performer::Performer() = default;
Performer::~Performer() = default;

void Performer::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, rest, speed);
}

Figure& Performer::GetFigure() const {
    return *GetComponent<Figure>();
}

float Performer::GetUnit() const {
    return std::max(GetTransform().GetLocalScale().y, 1e-3f);
}

void Performer::OnFrame() {
    if (!performance) Follow(nullptr);
    if (const auto running = performance; running && running->IsPacedBy(*this)) {
        running->Advance(std::max(speed, 0.0f) * World::GetClock().GetFrameTime());
    }
}

void Performer::OnDisable() {
    Leave();
}

void Performer::Leave() {
    if (performance) std::exchange(performance, nullptr)->Release(*this);
    isResting = false;
}

void Performer::Place(Mark value) {
    mark = value;
    sidestep = 0;
    posture.reset();
    GetTransform().SetLocalPosition(mark.place);
    Follow(nullptr);
    if (const auto running = performance) running->Advance(0);
}

void Performer::GoTo(Mark value, std::string_view gait, Completion arrived) {
    mark = value;
    if (!FindAct(gait)) Place(value);
    Perform(gait, {.done = std::move(arrived)});
}

const Act* Performer::FindAct(std::string_view name) const {
    ActLibrary& library = ActLibrary::Get();
    for (const std::string_view owner :
         {IsEntangled() ? GetActName() : "", std::string_view(GetFigure().GetModelName())}) {
        fmt::memory_buffer fullName;
        fmt::format_to(std::back_inserter(fullName), "{}/{}", GetStem(owner), name);
        if (const Act* act = library.Find({fullName.data(), fullName.size()})) return act;
    }
    return library.Find(name);
}

void Performer::Perform(std::string_view name, ActCue cue) {
    const Act* act = FindAct(name);
    if (!act) {
        Log::Error("{} has no act \"{}\"", GetLogName(), name);
        return Omit(std::move(cue));
    }
    if (cue.partner && cue.partner->IsDown() && FindAct(act->ifDown)) act = FindAct(act->ifDown);

    // Whichever of the two is asked to go on with a hold or a cover, they keep their parts.
    const bool goesOn =
        act->isPaired && IsEntangled() && act->name != name && GetStem(act->name) == GetStem(GetActName());
    if (!goesOn || (cue.partner && IsBusy())) return Start(*act, std::move(cue));
    const Ref<Performer> leader = performance->GetLeader();
    cue.partner = performance->GetOther(*leader);
    leader->Start(*act, std::move(cue));
}

bool Performer::IsEntangled() const {
    return performance && performance->GetOther(*this);
}

void Performer::Start(const Act& act, ActCue cue) {
    const auto canAct = [](const Ref<Performer>& who) { return who && who->GetFigure().GetAsset(); };
    if (!canAct(this) || (act.isPaired && (!canAct(cue.partner) || cue.partner.Get() == this)))
        return Omit(std::move(cue));

    const Ref<Performer> partner = act.isPaired ? cue.partner : Ref<Performer>();
    const Completion done = cue.done;
    Leave();
    performance = std::make_shared<Performance>(act, *this, std::move(cue));
    if (partner) {
        partner->Leave();
        partner->performance = performance;
    }
    if (performance->IsEndless()) done.Done();
}

void Performer::Omit(ActCue cue) {
    if (cue.partner) momentReached.Raise({.place = cue.partner->GetTransform().GetPosition()});
    cue.done.Done();
}

void Performer::Follow(const Act* next, Ref<Performer> partner) {
    Leave();
    if (!GetFigure().GetAsset()) return;
    if (const Act* act = next ? next : FindAct(rest)) Start(*act, {.partner = partner});
    isResting = !next;
}

void Performer::Skip() {
    if (const auto running = performance) running->Skip();
}

void Performer::SetRest(std::string_view act) {
    if (rest == act) return;
    if (!FindAct(act)) return Log::Error("{} cannot rest in \"{}\"", GetLogName(), act);
    rest = act;
    if (isResting) Follow(nullptr);
}

std::string_view Performer::GetActName() const {
    return performance ? std::string_view(performance->GetAct().name) : "";
}

bool Performer::IsLeading() const {
    return performance && performance->GetLeader().Get() == this;
}

float Performer::GetActTime() const {
    return performance ? performance->GetActTime() : 0;
}

bool Performer::IsBusy() const {
    return performance && !performance->IsEndless();
}

bool Performer::IsDown() const {
    return GetActName() == "down" || GetActName() == "knockout";
}

Vec3 Performer::GetPlace(std::string_view name) const {
    const Figure& figure = GetFigure();
    if (!figure.GetAsset()) return GetTransform().GetPosition();
    const BodyPlace& place = ActLibrary::Get().GetPlace(name);
    return figure.GetBone(figure.GetModel().skeleton.bones[place.bone].name).GetTransform().TransformPoint(place.point);
}

void Performer::Carry(const std::string& model, std::string_view bone) {
    if (prop && prop->GetModelName() != model) Destroy(prop->GetObject());
    if (model.empty()) return;
    if (!prop) {
        prop = Instantiate<Figure>("battle/hand-prop", GetFigure().GetBone(bone));
        prop->GetObject().SetLayerOfSubtree(GetObject().GetLayer());
        prop->SetModel(model);
    }
    const ClayRenderer& carrier = GetFigure().GetRenderer();
    ClayRenderer& carried = prop->GetRenderer();
    carried.SetSortingOrder(carrier.GetSortingOrder());
    carried.SetEnabled(carrier.IsEnabled());
    carried.alpha = carrier.alpha;
}
