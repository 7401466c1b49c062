#include "engine/clay/ClayMesher.h"

#include <array>
#include <span>

#include "engine/clay/ClaySurface.h"
#include "engine/clay/ClayWeights.h"

namespace {

// Triangles this deep under a later part, or inside an earlier one, never show.
constexpr float hiddenUnder = 3;
constexpr float hiddenInside = 7;
// Parts on different bones slide over each other, and bare more of what lies between them.
constexpr float hiddenInJoint = 14;

constexpr std::array shadeReaches{10.0f, 24.0f, 44.0f};
/// The form is felt with a wide step, which does not notice the seams between its pieces.
constexpr float formStep = 3;

// The units that a print covers, and where it lies.
constexpr float printSpan = 115;
constexpr float faceRadius = 33;
constexpr float chestTop = 245;

float Saturate(float value) {
    return std::clamp(value, 0.0f, 1.0f);
}

void SetTones(ClayVertex& vertex, const Tones& tones) {
    vertex.light = {tones.light.r, tones.light.g, tones.light.b};
    vertex.dark = {tones.dark.r, tones.dark.g, tones.dark.b};
}

/// Meshes one part and tells its vertices what the shaders need to know of the parts around it.
class PartMesher {
public:
    PartMesher(const ClayModel& model, const ClayPart& part)
        : model(model), part(part), isSkin(&part == &model.parts.front()) {}

    void AddTo(ClayMesh& figure) const {
        ClayMesh surface = MakeSurface(part);
        BindToBones(surface, part, model);
        std::vector<bool> isHidden;
        for (ClayVertex& vertex : surface.vertices) {
            SetTones(vertex, part.tones);
            AddLight(vertex);
            AddPrint(vertex);
            if (isSkin && model.paint) {
                AddPaint(vertex);
            } else {
                AddLine(vertex);
            }
            vertex.soft = part.soft * Saturate((glm::distance(vertex.position, model.headCenter) - 40) / 60);
            // The rings of a tube are too far apart to carry a line, or to tell what is covered.
            isHidden.push_back(!part.isTubes && MeetOtherParts(vertex));
        }
        AddVisibleTriangles(surface, isHidden, figure);
    }

private:
    void AddLight(ClayVertex& vertex) const {
        const auto formAt = [&](Vec3 point) { return part.GetFormDistance(point); };
        // Stepping outside along the surface's own normal would let every bump wobble the border of the light.
        const Vec3 outwards = GetDirection(GetGradient(formAt, vertex.position, formStep), vertex.normal);
        vertex.calmNormal =
            GetDirection(GetGradient(formAt, vertex.position + outwards * part.form, formStep), outwards);
        for (const float reach : shadeReaches) {
            const Vec3 probe = vertex.position + vertex.calmNormal * reach;
            float toOthers = ClayPart::farAway;
            for (const ClayPart& other : model.parts) {
                if (&other != &part) toOthers = std::min(toOthers, other.GetDistance(probe));
            }
            const float toAll = std::min(toOthers, part.GetDistance(probe));
            vertex.shade += Saturate(1 - (isSkin ? toOthers : toAll) / reach) / shadeReaches.size();
            vertex.fold += Saturate(1 - toAll / reach) / shadeReaches.size();
        }
    }

    void AddPrint(ClayVertex& vertex) const {
        if (part.print == ClayPart::Print::None) return;
        if (part.print == ClayPart::Print::Chest) {
            const Vec3 point = vertex.position;
            vertex.printPlace = {0.5f + point.x / (printSpan * model.trunkSize), (chestTop - point.y) / printSpan};
            vertex.printStrength = Saturate(point.z / 4 - 1);
            return;
        }
        const Vec3 point = (vertex.position - model.headCenter) / model.headSize;
        const float angle = std::atan2(point.x, point.z + 4);
        const Vec2 wrapped{angle * faceRadius, -(point.y + 1) * 0.94f};
        const bool isFlat = part.print == ClayPart::Print::FlatFace;
        vertex.printPlace = 0.5f + (isFlat ? Vec2(point.x, -point.y) : wrapped) / printSpan;
        vertex.printStrength = Saturate(isFlat ? point.z / 4 : (std::cos(angle) + 0.23f) * 8);
        vertex.isFace = 1;
    }

    void AddPaint(ClayVertex& vertex) const {
        vertex.line = model.paint->GetDistance(vertex.position);
        vertex.lineWidth = 1;
        vertex.paintable = 1;
    }

    /// The line is widest in a sharp crease, and fades where the two pieces run into each other or end.
    void AddLine(ClayVertex& vertex) const {
        const auto nearestOf = [&](int group) {
            return [this, group](Vec3 point) {
                float distance = ClayPart::farAway;
                for (const ClayPiece& piece : part.pieces) {
                    if (piece.lineGroup == group) distance = std::min(distance, piece.GetDistance(point));
                }
                return distance;
            };
        };
        const float first = nearestOf(1)(vertex.position);
        const float second = nearestOf(2)(vertex.position);
        if (std::max(first, second) >= ClayPart::farAway) return;
        const float agreement = glm::dot(GetDirection(GetGradient(nearestOf(1), vertex.position, 0.5f)),
                                         GetDirection(GetGradient(nearestOf(2), vertex.position, 0.5f)));
        vertex.line = first - second;
        vertex.lineWidth = Saturate((1 - agreement) * 2.2f - 0.35f) * Saturate(1.25f - std::min(first, second) / 4);
    }

    /// Sets the vertex's ink and says whether it is out of sight for good.
    bool MeetOtherParts(ClayVertex& vertex) const {
        bool isHidden = false;
        for (const ClayPart& other : model.parts) {
            if (&other == &part) continue;
            const float distance = other.GetDistance(vertex.position);
            const bool isOnTop = &other > &part;
            if (isOnTop && other.hasInk) vertex.ink = std::min(vertex.ink, distance);
            const bool slides = other.rigidBone != part.rigidBone;
            isHidden |= distance < -(slides ? hiddenInJoint : isOnTop ? hiddenUnder : hiddenInside);
        }
        return isHidden;
    }

    static void AddVisibleTriangles(const ClayMesh& surface, const std::vector<bool>& isHidden, ClayMesh& figure) {
        constexpr uint32_t unused = UINT32_MAX;
        std::vector<uint32_t> places(surface.vertices.size(), unused);
        for (size_t first = 0; first < surface.indices.size(); first += 3) {
            const std::span corners(&surface.indices[first], 3);
            if (std::ranges::all_of(corners, [&](uint32_t corner) { return isHidden[corner]; })) continue;
            for (const uint32_t corner : corners) {
                if (places[corner] == unused) {
                    places[corner] = static_cast<uint32_t>(figure.vertices.size());
                    figure.vertices.push_back(surface.vertices[corner]);
                }
                figure.indices.push_back(places[corner]);
            }
        }
    }

    const ClayModel& model;
    const ClayPart& part;
    const bool isSkin;
};

}  // namespace

ClayMesh MeshClay(const ClayModel& model) {
    ClayMesh figure;
    if (model.cape) {
        figure = MakeCape(model);
        for (ClayVertex& vertex : figure.vertices) SetTones(vertex, *model.cape);
    }
    for (const ClayPart& part : model.parts) PartMesher(model, part).AddTo(figure);
    return figure;
}
