#include "battle/fight/scene/RingCast.h"

#include <numeric>

#include "battle/fight/scene/set/RingCamera.h"
#include "battle/fight/scene/set/RingLayout.h"
#include "battle/fight/scene/set/RingMat.h"
#include "battle/fight/scene/set/RingRopes.h"
#include "engine/figures/Figure.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"

namespace {

// The marks are the user's, and the opponents' are their mirror images.
constexpr Vec3 fightingMark{-150, 0, 0};
/// The active one steps back here for a guest.
constexpr Vec3 asideMark{-295, 0, -110};
/// One who is tagged in waits here, clear of his partner's way out.
constexpr Vec3 tagMark{-325, 0, -10};
constexpr Vec3 guestMark{-120, 0, -270};
/// Several guests stand so that the way back of one does not cross the way in of the next.
constexpr std::array<Vec3, 2> guestMarks{Vec3(-20, 0, -340), Vec3(-290, 0, -320)};
/// Behind this line a partner is clear of the fighting mark.
constexpr float backOfFight = -170;
/// The next partner waits on the apron, and any others on the floor beside it.
constexpr Vec3 apronMark{-330, 0, -590};
constexpr Vec3 ringsideMark{-740, RingLayout::floorHeight, -560};
constexpr Vec3 ringsideStep{-60, 0, 260};
constexpr Vec3 aisleMark{-660, RingLayout::floorHeight, 60};
constexpr Vec3 winnerMark{-10, 0, 30};
constexpr std::array<Vec3, 2> winningPartnerMarks{Vec3(-255, 0, -220), Vec3(255, 0, -220)};
constexpr Vec3 loserMark{-150, 0, -470};

/// One who stands has his hips this far above the mat, and his head this far above his hips.
constexpr float uprightTrunk = 70;
/// He can be struck within this distance from his mark.
constexpr float reach = 90;
/// The camera lets those go who fly higher than this.
constexpr float ceiling = 560;
constexpr float bodyRadius = 150;
constexpr float headRadius = 56;
/// A fighter's guard is so much lower than his full height.
constexpr float crouch = 26;
constexpr float limbRadius = 28;
constexpr std::array limbs{"L_hand", "R_hand", "L_foot", "R_foot"};
/// How briskly one steps aside and back; he has nearly arrived after 3 / `sidestepPace` seconds.
constexpr float sidestepPace = 22;
/// He makes way for one who is so much further to his left or right, because the other may come at a run.
constexpr float foresight = 1.35f;
/// Any further towards the camera he would hide the fight.
constexpr float furthestForwards = 90;
/// One who flies this high is in nobody's way.
constexpr float overhead = 120;

Mark MakeMark(PlayerType side, Vec3 place) {
    const bool isUser = side == PlayerType::User;
    return {{isUser ? place.x : -place.x, place.y, place.z}, isUser};
}

bool IsGuest(const RingCast::Team& team, int index) {
    return std::ranges::find(team.guests, index) != team.guests.end();
}

bool IsInsideRopes(Vec3 place) {
    const Vec2 room =
        RingLayout::halfSize - RingLayout::apronWidth - glm::abs(Vec2(place.x, place.z) - RingLayout::middle);
    return room.x > 0 && room.y > 0;
}

}  // namespace

Ref<WrestlerModel> RingCast::Find(RingSeat seat) const {
    const std::vector<Ref<WrestlerModel>>& models = GetTeam(seat.side).models;
    return seat.index >= 0 && seat.index < std::ssize(models) ? models[seat.index] : nullptr;
}

void RingCast::Call(RingSeat seat) {
    Team& team = GetTeam(seat.side);
    const RingSeat before{seat.side, std::exchange(team.front, seat.index)};
    if (!IsGuest(team, seat.index)) team.guests.push_back(seat.index);

    // One who has just struck runs back at once, or the next would run into him.
    const Ref<WrestlerModel> striker = before == seat ? nullptr : Find(before);
    if (striker && striker->GetPerformer().IsEntangled() && striker->GetPerformer().IsLeading()) SendHome(*striker);
}

void RingCast::CallPartners(PlayerType side) {
    Team& team = GetTeam(side);
    team.guests.resize(team.models.size());
    std::iota(team.guests.begin(), team.guests.end(), 0);
}

void RingCast::Wake(RingSeat seat) const {
    if (const Ref<WrestlerModel> model = Find(seat); model && !model->IsInDead) model->secondsToLie = 0;
}

void RingCast::EndInterlude() {
    charging.reset();
    for (Team& team : teams) {
        team.guests.clear();
        team.front = team.relieved = nobody;
        team.isWaiting = false;
    }
}

Mark RingCast::GetAisleMark(PlayerType side) {
    return MakeMark(side, aisleMark);
}

int RingCast::GetFront(PlayerType side) const {
    const Team& team = GetTeam(side);
    return team.front == nobody ? team.active : team.front;
}

int RingCast::GetRank(RingSeat seat) const {
    int rank = 0;
    for (int index = 0; index < seat.index; ++index) {
        const Ref<WrestlerModel> partner = Find({seat.side, index});
        rank += partner && !partner->IsInDead && index != GetTeam(seat.side).active;
    }
    return rank;
}

Mark RingCast::GetApronMark(RingSeat seat) const {
    const int rank = GetRank(seat);
    return MakeMark(seat.side, rank == 0 ? apronMark : ringsideMark + ringsideStep * static_cast<float>(rank - 1));
}

Mark RingCast::GetHome(RingSeat seat) const {
    const Team& team = GetTeam(seat.side);
    const bool isActive = seat.index == team.active;
    if (winner == seat.side && isActive) return MakeMark(seat.side, winnerMark);
    if (winner && isActive) return MakeMark(seat.side, Find(seat)->IsInDead ? fightingMark : loserMark);
    if (winner == seat.side && GetRank(seat) < std::ssize(winningPartnerMarks))
        return MakeMark(seat.side, winningPartnerMarks[GetRank(seat)]);
    if (seat.index == team.relieved) return MakeMark(seat.side, fightingMark);
    if (isActive && team.relieved != nobody) return MakeMark(seat.side, tagMark);
    if (isActive) return MakeMark(seat.side, GetFront(seat.side) == team.active ? fightingMark : asideMark);
    if (!IsGuest(team, seat.index)) return GetApronMark(seat);
    return MakeMark(seat.side, team.guests.size() == 1 ? guestMark : guestMarks[GetRank(seat) % guestMarks.size()]);
}

std::string_view RingCast::GetRest(const WrestlerModel& model) const {
    const PlayerType side = model.seat.side;
    if (winner == side) return model.HasAct(model.victory) ? std::string_view(model.victory) : "victory";
    if (winner) return "sulk";
    if (!IsInsideRopes(model.GetPerformer().GetMark().place)) return hold ? "apron-cheer" : "apron";
    if (model.condition == RingCondition::Stunned) return "stunned";
    if (charging) return charging == side ? "charge" : "brace";
    if (worried == side) return "worried";
    return model.condition == RingCondition::Tired ? "tired" : "idle";
}

bool RingCast::IsInPlace(RingSeat seat) const {
    const Ref<WrestlerModel> model = Find(seat);
    if (!model) return true;
    const Performer& performer = model->GetPerformer();
    if (performer.IsBusy()) return false;
    if (model->IsInDead || model->secondsToLie > 0) return true;
    return (!performer.IsDown() || IsInHold(seat)) && performer.GetMark().place == GetHome(seat).place;
}

bool RingCast::IsInReach(RingSeat seat) const {
    const Ref<WrestlerModel> model = Find(seat);
    if (IsInPlace(seat)) return true;
    const Performer& performer = model->GetPerformer();
    const Vec3 home = GetHome(seat).place;
    const bool isUpright = performer.GetPlace("head").y - performer.GetPlace("hips").y > uprightTrunk &&
                           performer.GetPlace("hips").y > uprightTrunk;
    return performer.GetMark().place == home && isUpright &&
           glm::distance(model->GetTransform().GetLocalPosition(), home) < reach;
}

int RingCast::GetRightOfWay(const WrestlerModel& model) const {
    const Performer& performer = model.GetPerformer();
    if (performer.IsEntangled() || performer.IsDown()) return 0;
    return model.seat.index == GetFront(model.seat.side) ? 1 : 2 + model.seat.index;
}

// The fight runs from left to right, so he steps to the back or to the front, whichever side of the other he is on.
void RingCast::GiveWay(WrestlerModel& model) const {
    float& sidestep = model.GetPerformer().sidestep;
    const Vec3 place = model.GetTransform().GetLocalPosition();
    const float undisturbed = place.z - sidestep;
    float depth = undisturbed;
    const auto isOutOfTheWay = [](const WrestlerModel& who) {
        return !who.IsSeen() || !IsInsideRopes(who.GetTransform().GetLocalPosition()) ||
               who.GetPerformer().GetFigure().GetClearance() > overhead;
    };
    ForEach([&](const WrestlerModel& other) {
        const Vec3 otherPlace = other.GetTransform().GetLocalPosition();
        if (GetRightOfWay(other) >= GetRightOfWay(model) || isOutOfTheWay(model) || isOutOfTheWay(other)) return;
        const float room = model.GetRadius() + other.GetRadius();
        const float across = (place.x - otherPlace.x) / foresight;
        if (std::abs(across) >= room) return;
        const float gap = std::sqrt(room * room - across * across);
        depth = place.z > otherPlace.z ? std::max(depth, otherPlace.z + gap) : std::min(depth, otherPlace.z - gap);
    });
    const float goal = std::min(depth - undisturbed, furthestForwards);
    sidestep = glm::mix(goal, sidestep, std::exp(-sidestepPace * World::GetClock().GetFrameTime()));
}

void RingCast::Update() {
    ForEach([this](WrestlerModel& model) {
        const Team& team = GetTeam(model.seat.side);
        model.isInSpotlight = team.active == model.seat.index && winner != !model.seat.side;
        model.isOutlineFlashing = team.isFlashing && team.active == model.seat.index && !winner;
        model.SetRest(GetRest(model));
        GiveWay(model);
        Performer& performer = model.GetPerformer();
        if (team.isWaiting || performer.IsBusy() || IsInPlace(model.seat)) return;
        if (performer.IsDown()) return model.HasAct("get-up") ? model.Perform("get-up") : Settle(model);
        if (!IsPartnerInTheWay(model.seat)) SendHome(model);
    });
}

bool RingCast::IsPartnerInTheWay(RingSeat seat) const {
    if (GetHome(seat).place != MakeMark(seat.side, fightingMark).place) return false;
    return std::ranges::any_of(GetTeam(seat.side).models, [&](const Ref<WrestlerModel>& partner) {
        if (!partner || partner->seat == seat || partner->IsInDead || partner->GetPerformer().IsDown()) return false;
        const Vec3 place = partner->GetTransform().GetLocalPosition();
        return partner->GetPerformer().IsBusy() && IsInsideRopes(place) && place.z > backOfFight;
    });
}

void RingCast::SendHome(WrestlerModel& model) const {
    Performer& performer = model.GetPerformer();
    const Mark home = GetHome(model.seat);
    const bool staysInside = IsInsideRopes(performer.GetMark().place) && IsInsideRopes(home.place);
    const std::string_view gait = staysInside ? "run" : "vault";
    model.HasAct(gait) ? performer.GoTo(home, gait) : Settle(model);
}

void RingCast::Settle(WrestlerModel& model) const {
    model.GetPerformer().Place(GetHome(model.seat));
    model.SetRest(GetRest(model));
    const bool hasLeft = model.IsInDead && model.seat.index != GetTeam(model.seat.side).active;
    if (hasLeft) model.secondsToLie = 0;
    model.SetMeshAlpha(hasLeft ? 0 : 1);
    if (model.secondsToLie == 0) return;
    model.Perform("knockout");
    model.GetPerformer().Skip();
}

void RingCast::Settle() {
    ForEach([this](WrestlerModel& model) { Settle(model); });
    const Ref<WrestlerModel> holder = hold ? Find(hold->holder) : nullptr;
    if (!holder) return;
    holder->Perform(hold->act, Find(hold->held));
    holder->GetPerformer().Skip();
}

void RingCast::Report(const Ring::Set& set) const {
    const Ref<WrestlerModel> user = FindActive(PlayerType::User);
    const Ref<WrestlerModel> opponent = FindActive(PlayerType::Opponent);
    if (user && opponent) set.camera->UpdateWrestlerSizeParameters(std::max(user->GetBuild(), opponent->GetBuild()));
    ForEach([&](WrestlerModel& model) {
        const Vec3 place = model.GetTransform().GetPosition();
        model.SetOnCamera(set.camera->Sees(place, bodyRadius));
        if (!model.IsSeen() || !IsInsideRopes(place)) return;
        const Performer& performer = model.GetPerformer();
        set.mat->CastShadow(place, model.GetShadowRadius());
        set.ropes->Lean(performer.GetPlace("chest"));

        const bool isInFocus =
            winner ? winner == model.seat.side || model.IsInDead : model.seat.index == GetFront(model.seat.side);
        if (!isInFocus || GetTeam(!model.seat.side).isWaiting) return;
        const auto getPlace = [&](const char* name) {
            const Vec3 found = performer.GetPlace(name);
            return Vec3(found.x, std::min(found.y, ceiling), found.z);
        };
        set.camera->Keep(RingCamera::Subject::Face, getPlace("head"), headRadius);
        // His hat is kept where it is when he stands on his mark, or the camera would nod along with him.
        if (!hold && !winner && !performer.IsDown()) {
            const Vec3 hat = performer.GetMark().place + Vec3(0, model.GetHeight() - crouch, 0);
            set.camera->Keep(RingCamera::Subject::Face, hat, 0);
        }
        // With the mat below him in the picture, the camera is there when he comes down.
        set.camera->Keep(RingCamera::Subject::Limb, place * Vec3(1, 0, 1), 0);
        for (const char* limb : limbs) set.camera->Keep(RingCamera::Subject::Limb, getPlace(limb), limbRadius);
    });
}
