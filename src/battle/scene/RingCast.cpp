/*
 * Decides where each wrestler of both teams stands, how he rests and how he gets there. GetHome
 * derives his mark from the winner, the active seat and a called guest; Update sends him towards
 * it one act at a time, while Settle puts him there at once. Report passes the actual places on to
 * the camera, the mat and the ropes. An index outside the team finds no model, and an empty seat
 * counts as in place.
 */
#include "battle/scene/RingCast.h"

#include "battle/scene/set/RingCamera.h"
#include "battle/scene/set/RingLayout.h"
#include "battle/scene/set/RingMat.h"
#include "battle/scene/set/RingRopes.h"
#include "engine/scene/Transform.h"

namespace {

// The marks are the user's, and the opponents' are their mirror images.
constexpr Vec3 fightingMark{-150, 0, 0};
constexpr Vec3 asideMark{-290, 0, -250};
/// The next partner waits on the apron, and any others on the floor beside it.
constexpr Vec3 apronMark{-330, 0, -590};
constexpr Vec3 ringsideMark{-740, RingLayout::floorHeight, -560};
constexpr Vec3 ringsideStep{-60, 0, 260};
constexpr Vec3 aisleMark{-600, RingLayout::floorHeight, -120};
constexpr Vec3 winnerMark{-10, 0, 30};
constexpr std::array<Vec3, 2> winningPartnerMarks{Vec3(-255, 0, -220), Vec3(255, 0, -220)};
constexpr Vec3 loserMark{-150, 0, -470};

constexpr float bodyRadius = 150;
constexpr float headRadius = 56;
constexpr float limbRadius = 28;
constexpr std::array limbs{"L_hand", "R_hand", "L_foot", "R_foot"};

// The mirror works on x alone: the fighting mark at -150 becomes 150 for an opponent, while height
// and depth stay the same.
Mark MakeMark(PlayerType side, Vec3 place) {
    const bool isUser = side == PlayerType::User;
    return {{isUser ? place.x : -place.x, place.y, place.z}, isUser};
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

// Calling the active wrestler himself clears the guest, so GetFront falls back to him.
void RingCast::Call(RingSeat seat) {
    Team& team = GetTeam(seat.side);
    team.guest = seat.index == team.active ? nobody : seat.index;
}

void RingCast::Wake(RingSeat seat) const {
    if (const Ref<WrestlerModel> model = Find(seat); model && !model->IsInDead) model->secondsToLie = 0;
}

void RingCast::EndInterlude() {
    charging.reset();
    for (Team& team : teams) {
        team.guest = nobody;
        team.isWaiting = false;
    }
}

Mark RingCast::GetAisleMark(PlayerType side) {
    return MakeMark(side, aisleMark);
}

int RingCast::GetFront(PlayerType side) const {
    const Team& team = GetTeam(side);
    return team.guest == nobody ? team.active : team.guest;
}

// Counts the living partners before this seat, leaving out the active one. With seat 1 active in a
// team of three, seat 0 has rank 0 and seat 2 has rank 1; if seat 0 is dead, seat 2 moves up to
// rank 0.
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
    // Rank 1 gets the ringside mark itself; rank 2 is one step on, at x -800 and z -300 for the
    // user.
    return MakeMark(seat.side, rank == 0 ? apronMark : ringsideMark + ringsideStep * static_cast<float>(rank - 1));
}

Mark RingCast::GetHome(RingSeat seat) const {
    const bool isActive = seat.index == GetTeam(seat.side).active;
    // The order of these tests matters: a decided fight comes before the guest, and the guest
    // before the active wrestler, who steps aside for him.
    if (winner && isActive) return MakeMark(seat.side, winner == seat.side ? winnerMark : loserMark);
    if (winner == seat.side && GetRank(seat) < std::ssize(winningPartnerMarks))
        return MakeMark(seat.side, winningPartnerMarks[GetRank(seat)]);
    if (seat.index == GetFront(seat.side)) return MakeMark(seat.side, fightingMark);
    return isActive ? MakeMark(seat.side, asideMark) : GetApronMark(seat);
}

// The first match wins, so a decided fight hides every other state, and outside the ropes no stun,
// charge or worry shows. His present mark counts here, not his home.
std::string_view RingCast::GetRest(const WrestlerModel& model) const {
    const PlayerType side = model.seat.side;
    if (winner) return winner == side ? "victory" : "defeat";
    if (!IsInsideRopes(model.GetPerformer().GetMark().place)) return "apron";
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
    // The dead and those who still have to lie count as in place wherever they are, so Update does
    // not send them home.
    if (model->IsInDead || model->secondsToLie > 0) return true;
    return (!performer.IsDown() || IsInHold(seat)) && performer.GetMark().place == GetHome(seat).place;
}

void RingCast::Update() {
    ForEach([this](WrestlerModel& model) {
        const Team& team = GetTeam(model.seat.side);
        model.isOutlineFlashing = team.isFlashing && team.active == model.seat.index && !winner;
        model.SetRest(GetRest(model));
        Performer& performer = model.GetPerformer();
        if (team.isWaiting || performer.IsBusy() || IsInPlace(model.seat)) return;
        // He has no time left to lie here, or IsInPlace would have returned true. He gets up
        // first, and the way home is left to a later Update.
        if (performer.IsDown()) return model.HasAct("get-up") ? model.Perform("get-up") : Settle(model);

        const Mark home = GetHome(model.seat);
        // Running needs both ends inside the ropes; with either one outside, he vaults.
        const bool staysInside = IsInsideRopes(performer.GetMark().place) && IsInsideRopes(home.place);
        const std::string_view gait = staysInside ? "run" : "vault";
        model.HasAct(gait) ? performer.GoTo(home, gait) : Settle(model);
    });
}

void RingCast::Settle(WrestlerModel& model) const {
    model.GetPerformer().Place(GetHome(model.seat));
    // Read after placing, since GetRest looks at the mark he has now.
    model.SetRest(GetRest(model));
    if (model.IsInDead) model.secondsToLie = 0;
    model.SetMeshAlpha(model.IsInDead ? 0 : 1);
    if (model.secondsToLie > 0) model.Perform("down");
}

void RingCast::Settle() {
    ForEach([this](WrestlerModel& model) { Settle(model); });
    // The hold comes last, because the loop above puts holder and held back on their own homes.
    const Ref<WrestlerModel> holder = hold ? Find(hold->holder) : nullptr;
    if (!holder) return;
    holder->Perform(hold->act, Find(hold->held));
    holder->GetPerformer().Skip();
}

void RingCast::Report(const Ring::Set& set) const {
    ForEach([&](WrestlerModel& model) {
        const Vec3 place = model.GetTransform().GetPosition();
        model.SetOnCamera(set.camera->Sees(place, bodyRadius));
        if (!model.IsSeen() || !IsInsideRopes(place)) return;
        const Performer& performer = model.GetPerformer();
        set.mat->CastShadow(place, model.GetShadowRadius());
        set.ropes->Lean(performer.GetPlace("chest"));

        const bool isInFocus = winner ? winner == model.seat.side : model.seat.index == GetFront(model.seat.side);
        // Nobody farther back than z -250 is framed: winning partners at -220 are, but a guest
        // coming in from the apron at -590 has to pass that line first.
        if (!isInFocus || place.z < asideMark.z) return;
        set.camera->Keep(RingCamera::Subject::Face, performer.GetPlace("head"), headRadius);
        for (const char* limb : limbs)
            set.camera->Keep(RingCamera::Subject::Limb, performer.GetPlace(limb), limbRadius);
    });
}
