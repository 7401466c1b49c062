#include "engine/clay/ClayWeights.h"

#include <array>
#include <limits>
#include <utility>

namespace {

/// A number for each bone.
using Shares = std::array<float, Skeleton::maxBones>;

/// The pieces that say which bone a place belongs to: the skin's, and the part's own on bones that have no skin.
class Flesh {
public:
    Flesh(const ClayPart& part, const ClayModel& model) : skeleton(model.skeleton) {
        Add(model.parts.front());
        Add(part);
        for (int bone = 0; bone < skeleton.GetCount(); ++bone) {
            int parent = skeleton.bones[bone].parent;
            while (parent != Skeleton::none && !hasFlesh[parent]) parent = skeleton.bones[parent].parent;
            parents[bone] = parent;
        }
    }

    /// A bone has a share in a place as far as no other is much nearer. The shares depend on the place alone and
    /// change smoothly with it, so the lines between two parts stay clean when they bend.
    Shares GetShares(Vec3 point) const {
        Shares distances;
        distances.fill(std::numeric_limits<float>::max());
        for (const ClayPiece* piece : pieces) {
            distances[piece->bone] = std::min(distances[piece->bone], piece->GetDistance(point));
        }
        Shares shares{};
        for (const int bone : bones) {
            float closeness = 1;
            for (const int other : bones) {
                closeness = std::min(closeness, 1 - (distances[bone] - distances[other]) / GetBlend(bone, other));
            }
            shares[bone] = closeness > 0 ? closeness * closeness : 0;
        }
        return shares;
    }

    /// Returns how much they got.
    float HandToHelpers(Shares& shares) const {
        float handed = 0;
        for (int helper = 0; helper < skeleton.GetCount(); ++helper) {
            const int leader = skeleton.bones[helper].leader;
            if (leader == Skeleton::none || parents[leader] == Skeleton::none) continue;
            const float common = std::min(shares[leader], shares[parents[leader]]);
            shares[leader] -= common;
            shares[parents[leader]] -= common;
            shares[helper] = 2 * common;
            handed += shares[helper];
        }
        return handed;
    }

private:
    float GetBlend(int bone, int other) const {
        if (parents[bone] == other) return skeleton.bones[bone].blend;
        if (parents[other] == bone) return skeleton.bones[other].blend;
        return Skeleton::usualBlend;
    }

    void Add(const ClayPart& part) {
        const auto hadFlesh = hasFlesh;
        for (const ClayPiece& piece : part.pieces) {
            if (piece.effect != ClayPiece::Effect::Add || hadFlesh[piece.bone]) continue;
            pieces.push_back(&piece);
            if (!std::exchange(hasFlesh[piece.bone], true)) bones.push_back(piece.bone);
        }
    }

    const Skeleton& skeleton;
    std::vector<const ClayPiece*> pieces;
    std::vector<int> bones;
    std::array<bool, Skeleton::maxBones> hasFlesh{};
    /// The nearest bone above each that has flesh.
    std::array<int, Skeleton::maxBones> parents{};
};

void KeepStrongest(Shares shares, ClayVertex& vertex) {
    for (int i = 0; i < Vec4::length(); ++i) {
        const auto strongest = std::ranges::max_element(shares);
        vertex.bones[i] = static_cast<float>(strongest - shares.begin());
        vertex.weights[i] = std::exchange(*strongest, 0);
    }
    vertex.weights /= glm::dot(vertex.weights, Vec4(1));
}

}  // namespace

void BindToBones(ClayMesh& surface, const ClayPart& part, const ClayModel& model) {
    if (part.rigidBone != Skeleton::none) {
        for (ClayVertex& vertex : surface.vertices) vertex.bones.x = static_cast<float>(part.rigidBone);
        return;
    }
    const Flesh flesh(part, model);
    for (ClayVertex& vertex : surface.vertices) {
        Shares shares = flesh.GetShares(vertex.position);
        // A joint is a fold as soon as it bends.
        vertex.fold = flesh.HandToHelpers(shares) / 2;
        KeepStrongest(shares, vertex);
    }
}
