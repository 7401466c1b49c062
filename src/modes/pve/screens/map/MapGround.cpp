/*
 * Draws the ground of the map as one mesh: stripes, marks, roads with their footlights, and the
 * line of the horizon. SetMap, Show and SetWalk only store what to draw and mark the mesh as
 * dirty; BuildMesh later reads it all. What is added later lies on top, so the order of the calls
 * in BuildMesh is the order of the layers. AddRoad and AddHorizon share `ribbon` as a scratch
 * buffer, and each must leave it empty for the next.
 */
#include "modes/pve/screens/map/MapGround.h"

#include <cmath>

#include "engine/templates/Fields.h"
#include "modes/pve/screens/map/MapPackage.h"

COMPONENT(MapGround);

namespace {

constexpr int piecesAcross = 12;
constexpr float stripeDegrees = 4;
constexpr float markSize = 34;
constexpr int marksPerDegree = 2;
constexpr float groundWidth = 1100;
constexpr float lightSize = 15;
constexpr float pointsPerLight = 3;
constexpr float lightsPerSecond = 1.5f;

Rect GetSquare(Vec2 middle, float size) {
    return {middle - size / 2, Vec2(size)};
}

/// Things that lie on the ground shrink to nothing at the horizon, so that they do not stick out above it.
float GetLyingScale(const CylinderView::Projection& seen) {
    // A flatness of 0.5 or more gives the full scale, 0.125 gives half of it, as the root of 0.25,
    // and 0 gives nothing.
    return seen.scale * std::sqrt(std::min(seen.flatness * 2, 1.0f));
}

}  // namespace

void MapGround::Describe(Fields& f) {
    Graphic::Describe(f);
    FIELDS(f, band, spot, inkColor, unlitColor, roadWidth, inkWidth);
}

void MapGround::SetMap(const LeagueMap* newMap, Ref<MapPackage> newPackage) {
    map = newMap;
    package = newPackage;
    // The start of a walk points into the old map's nodes and must not outlive the change.
    SetWalk(nullptr, 0);
}

void MapGround::Show(const CylinderView& newView, float seconds) {
    view = newView;
    // The phase runs from 0 up to 1 and wraps; one whole turn moves the lights by one gap.
    lightPhase = glm::fract(lightPhase + seconds * lightsPerSecond);
    MarkMeshDirty();
}

void MapGround::SetWalk(const LeagueMap::Node* from, float fraction) {
    walkStart = from;
    walked = fraction;
    MarkMeshDirty();
}

void MapGround::BuildMesh(CanvasMesh& mesh) {
    if (!map || view.area.IsEmpty()) return;
    AddStripes(mesh);
    AddMarks(mesh);
    // All the ink lies under all the roads, so that they join without a seam.
    for (const LeagueMap::Node& node : map->nodes) {
        // Twice the ink's width is added to the whole road, which leaves one width showing on
        // either side.
        for (const LeagueMap::Road& road : node.roads) AddRoad(mesh, road, 2 * inkWidth, inkColor);
    }
    for (const LeagueMap::Node& node : map->nodes) {
        for (const LeagueMap::Road& road : node.roads) {
            const bool isOpen = road.to->ProgressionStatus != MapProgression::Locked;
            AddRoad(mesh, road, 0, package->roadColor);
            // The walk takes precedence over the state: the roads leaving its start are lit as far
            // as it has come, even if the quest they lead to is open already.
            AddFootlights(mesh, road, &node == walkStart ? walked : isOpen ? 1 : 0);
        }
    }
    AddHorizon(mesh);
}

Vec2 MapGround::GetPointAcross(float degrees, float fraction) const {
    // Dividing by the scale at this distance cancels the perspective, so that fractions 0 and 1
    // meet the left and right edges of the area both near and far.
    const float scale = view.Project({0, degrees}).scale;
    return view.Project({(fraction - 0.5f) * view.area.size.x / scale, degrees}).position;
}

void MapGround::AddStripes(CanvasMesh& mesh) const {
    const TexturePatch plain = Sprite::GetWhitePatch();
    // Stripes are counted from degree 0 and not from the near edge, so their colours travel with
    // the ground. With a near edge of 10 the first is stripe 2, which starts at 8.
    for (int stripe = std::floor(view.GetNearEdge() / stripeDegrees); stripe * stripeDegrees < view.GetHorizon();
         ++stripe) {
        const float near = stripe * stripeDegrees;
        const float far = std::min(near + stripeDegrees, view.GetHorizon());
        for (int piece = 0; piece < piecesAcross; ++piece) {
            const float left = static_cast<float>(piece) / piecesAcross;
            const float right = static_cast<float>(piece + 1) / piecesAcross;
            const CanvasMesh::Corners corners{GetPointAcross(near, left), GetPointAcross(far, left),
                                              GetPointAcross(far, right), GetPointAcross(near, right)};
            mesh.Add(corners, plain, package->groundColors[stripe & 1]);
        }
    }
}

// Steps of the golden ratio strew the marks evenly, and put each in the same place in every frame.
void MapGround::AddMarks(CanvasMesh& mesh) const {
    if (!package->mark) return;
    const TexturePatch picture = package->mark->GetPatch(Vec2(markSize));
    for (int mark = view.GetNearEdge() * marksPerDegree; mark < view.GetHorizon() * marksPerDegree; ++mark) {
        // The result stays within 0.55 on either side of the middle, which is 605 units at a
        // groundWidth of 1100.
        const float across = glm::fract(mark * 0.618034f) - 0.5f + 0.05f * std::sin(mark * mark);
        const auto seen = view.Project({across * groundWidth, static_cast<float>(mark) / marksPerDegree});
        mesh.Add(GetSquare(seen.position, markSize * GetLyingScale(seen)), picture, package->markColor);
    }
}

void MapGround::AddRoad(CanvasMesh& mesh, const LeagueMap::Road& road, float extraWidth, Color color) {
    const auto flush = [&] {
        AddRibbon(mesh, ribbon, band.get(), roadWidth);
        ribbon.clear();
    };
    for (const Vec2 point : road.points) {
        if (IsSeen(point)) {
            const auto seen = view.Project(point);
            ribbon.push_back({seen.position, (roadWidth + extraWidth) * GetLyingScale(seen), color});
        } else {
            // A point out of sight ends the current ribbon, so a road that leaves the view and
            // returns is drawn in separate pieces and not joined straight across the gap.
            flush();
        }
    }
    flush();
}

void MapGround::AddFootlights(CanvasMesh& mesh, const LeagueMap::Road& road, float litFraction) const {
    const TexturePatch picture = spot->GetPatch(Vec2(2 * lightSize));
    const float end = road.points.size() - 1;
    // Only a fully lit road has moving lights. As the phase nears 1, each light has moved almost 3
    // points, to where the next one began, so the wrap does not show. Stopping before `end` also
    // keeps index + 1 within the points.
    for (float along = litFraction == 1 ? lightPhase * pointsPerLight : 0; along < end; along += pointsPerLight) {
        const size_t index = along;
        const Vec2 point = glm::mix(road.points[index], road.points[index + 1], along - index);
        if (!IsSeen(point)) continue;
        const auto seen = view.Project(point);
        const float size = lightSize * GetLyingScale(seen);
        // With an end of 12 and half the road lit, the lights at 0 and 3 are lit, and those at 6
        // and 9 are not.
        if (along >= litFraction * end) {
            mesh.Add(GetSquare(seen.position, size * 0.7f), picture, unlitColor);
            continue;
        }
        // The larger spot of ink goes first and is left showing as a rim around the coloured
        // light.
        mesh.Add(GetSquare(seen.position, size * 1.4f), picture, inkColor);
        mesh.Add(GetSquare(seen.position, size), picture, package->GetPathColor(road.to->layout->PathType));
    }
}

void MapGround::AddHorizon(CanvasMesh& mesh) {
    // The line runs one piece past both edges, so that its ends lie outside the area.
    for (int piece = -1; piece <= piecesAcross + 1; ++piece)
        ribbon.push_back(
            {GetPointAcross(view.GetHorizon(), static_cast<float>(piece) / piecesAcross), inkWidth, inkColor});
    AddRibbon(mesh, ribbon, band.get(), inkWidth);
    ribbon.clear();
}
