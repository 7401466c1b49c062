#include "engine/clay/ClaySurface.h"

#include <limits>
#include <numbers>

namespace {

using Cell = glm::ivec3;

/// Finds a part's surface on a grid: one vertex in each cell that it crosses, one quad across each crossed edge.
class SurfaceGrid {
public:
    explicit SurfaceGrid(const ClayPart& part) : part(part) {
        Vec3 low{std::numeric_limits<float>::max()};
        Vec3 high = -low;
        for (const ClayPiece& piece : part.pieces) {
            if (piece.effect != ClayPiece::Effect::Add) continue;
            const float reach = piece.reach + piece.softness / 2 + part.cell;
            low = glm::min(low, piece.center - reach);
            high = glm::max(high, piece.center + reach);
        }
        // The grid is centred, so that what is the same on both sides gets the same mesh there.
        size = Cell(glm::ceil((high - low) / (part.cell * blockSize))) * blockSize;
        origin = (low + high - Vec3(size - 1) * part.cell) / 2.0f;
        distances.resize(static_cast<size_t>(size.x) * size.y * size.z);
        vertexOfCell.resize(distances.size());
    }

    ClayMesh MakeMesh() {
        ForEach(size / blockSize, [&](Cell block) { Measure(block * blockSize); });
        ForEach(size - 1, [&](Cell cell) {
            if (AddVertex(cell)) AddQuads(cell);
        });
        return std::move(mesh);
    }

private:
    static constexpr int blockSize = 4;

    template <class Visit>
    static void ForEach(Cell count, const Visit& visit) {
        for (int z = 0; z < count.z; ++z) {
            for (int y = 0; y < count.y; ++y) {
                for (int x = 0; x < count.x; ++x) visit(Cell(x, y, z));
            }
        }
    }
    static Cell GetCorner(int number) { return {number & 1, number >> 1 & 1, number >> 2}; }
    size_t IndexOf(Cell cell) const { return (static_cast<size_t>(cell.z) * size.y + cell.y) * size.x + cell.x; }
    Vec3 PlaceOf(Vec3 cell) const { return origin + cell * part.cell; }
    bool IsInside(Cell corner) const { return distances[IndexOf(corner)] < 0; }

    void Measure(Cell block) {
        const float middle = part.GetDistance(PlaceOf(Vec3(block) + (blockSize - 1) / 2.0f));
        const bool isFar = std::abs(middle) > part.cell * (blockSize + 1);
        ForEach(Cell(blockSize), [&](Cell step) {
            distances[IndexOf(block + step)] = isFar ? middle : part.GetDistance(PlaceOf(block + step));
        });
    }

    bool AddVertex(Cell cell) {
        float corners[8];
        int inside = 0;
        for (int i = 0; i < 8; ++i) {
            corners[i] = distances[IndexOf(cell + GetCorner(i))];
            inside += corners[i] < 0;
        }
        if (inside == 0 || inside == 8) return false;

        Vec4 crossings{0};
        for (int from = 0; from < 8; ++from) {
            for (const int to : {from | 1, from | 2, from | 4}) {
                if ((corners[from] < 0) == (corners[to] < 0)) continue;
                const float share = corners[from] / (corners[from] - corners[to]);
                crossings += Vec4(glm::mix(Vec3(GetCorner(from)), Vec3(GetCorner(to)), share), 1);
            }
        }
        vertexOfCell[IndexOf(cell)] = static_cast<uint32_t>(mesh.vertices.size());
        mesh.vertices.push_back(SettleOnSurface(PlaceOf(Vec3(cell) + Vec3(crossings) / crossings.w)));
        return true;
    }

    ClayVertex SettleOnSurface(Vec3 point) const {
        const auto distanceAt = [&](Vec3 place) { return part.GetDistance(place); };
        for (int round = 0; round < 2; ++round) {
            const Vec3 gradient = GetGradient(distanceAt, point, part.cell / 20);
            const float step = distanceAt(point) / std::max(glm::length(gradient), 0.3f);
            point -= GetDirection(gradient) * std::clamp(step, -part.cell / 2, part.cell / 2);
        }
        return {.position = point, .normal = GetDirection(GetGradient(distanceAt, point, part.cell / 5))};
    }

    /// The three edges that leave the cell's lowest corner are ringed by cells that have their vertices by now.
    void AddQuads(Cell cell) {
        if (cell.x == 0 || cell.y == 0 || cell.z == 0) return;
        for (int axis = 0; axis < 3; ++axis) {
            if (IsInside(cell) == IsInside(cell + GetCorner(1 << axis))) continue;
            Cell first = GetCorner(1 << (axis + 1) % 3);
            Cell second = GetCorner(1 << (axis + 2) % 3);
            if (!IsInside(cell)) std::swap(first, second);
            AddQuad(vertexOfCell[IndexOf(cell)], vertexOfCell[IndexOf(cell - first)],
                    vertexOfCell[IndexOf(cell - first - second)], vertexOfCell[IndexOf(cell - second)]);
        }
    }

    /// Splits along the shorter diagonal.
    void AddQuad(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
        const auto span = [&](uint32_t from, uint32_t to) {
            return glm::distance(mesh.vertices[from].position, mesh.vertices[to].position);
        };
        if (span(a, c) < span(b, d)) return mesh.AddQuad(a, b, c, d);
        mesh.AddQuad(b, c, d, a);
    }

    const ClayPart& part;
    Vec3 origin;
    Cell size;
    std::vector<float> distances;
    std::vector<uint32_t> vertexOfCell;
    ClayMesh mesh;
};

/// Joins the last `rows` rings of vertices into a sleeve.
void JoinRings(ClayMesh& mesh, uint32_t rows, uint32_t around) {
    const auto end = static_cast<uint32_t>(mesh.vertices.size());
    for (uint32_t ring = end - rows * around; ring + around < end; ring += around) {
        for (uint32_t i = 0; i < around; ++i) {
            const uint32_t next = (i + 1) % around;
            mesh.AddQuad(ring + i, ring + next, ring + around + next, ring + around + i);
        }
    }
}

void AddTube(ClayMesh& mesh, const ClayPiece& hose) {
    constexpr int sides = 10;
    const auto middleAt = [&](size_t i) { return Vec3(hose.toFigure * Vec4(Vec3(hose.path[i]), 1)); };
    const size_t last = hose.path.size() - 1;
    for (size_t i = 0; i <= last; ++i) {
        const Vec3 along = GetDirection(middleAt(std::min(i + 1, last)) - middleAt(i > 0 ? i - 1 : 0));
        const Vec3 side = GetDirection(glm::cross(along, Vec3(0, 1, 0)), {1, 0, 0});
        for (int step = 0; step < sides; ++step) {
            const Vec3 normal = glm::angleAxis(2 * std::numbers::pi_v<float> * step / sides, along) * side;
            mesh.vertices.push_back({.position = middleAt(i) + normal * hose.path[i].w, .normal = normal});
        }
    }
    JoinRings(mesh, static_cast<uint32_t>(hose.path.size()), sides);
}

/// `across` runs from -1 to 1, `down` from 0 to 1.
Vec3 GetCapePoint(float across, float down, float width, float foldDepth) {
    const float fold = std::cos(7.85f * across);
    const float up = 1 - down;
    return {across * (56 + 62 * down - 14 * down * down) * width,
            234 - down * (200 - 7 * fold * down) - 6 * up * across * across,
            (-36 - 16 * down) * width + 22 * across * across * up * up + foldDepth * fold * (1 + 11 * down)};
}

/// `side` is 1 towards the wearer and -1 away from him.
ClayVertex MakeCapeVertex(const ClayModel& model, float across, float down, float side) {
    constexpr float thickness = 3;
    constexpr float foldDepthForLight = 4;
    constexpr float step = 0.01f;
    const auto slope = [&](float right, float lower, float foldDepth) {
        return GetDirection(GetCapePoint(across + right, down + lower, model.limbSize, foldDepth) -
                            GetCapePoint(across - right, down - lower, model.limbSize, foldDepth));
    };
    const auto normal = [&](float foldDepth) {
        return GetDirection(glm::cross(slope(0, step, foldDepth), slope(step, 0, foldDepth))) * side;
    };
    // At the edges the normals point outwards, so that the hull closes around the thin sheet.
    const Vec3 outwards = slope(step, 0, 1) * std::trunc(across) + slope(0, step, 1) * std::trunc(2 * down - 1);
    const float isInner = glm::length(outwards) > 0 ? 0 : 1;

    const float lastBone = static_cast<float>(model.capeBones.size() - 1);
    const float link = std::clamp(down * (lastBone + 1) - 0.5f, 0.0f, lastBone);
    return {.position = GetCapePoint(across, down, model.limbSize, 1) + normal(1) * (isInner * thickness / 2),
            .normal = GetDirection(normal(1) + outwards * 3.0f),
            .fold = isInner,
            .calmNormal = normal(foldDepthForLight),
            .isCloth = 1,
            .bones = {model.capeBones[static_cast<size_t>(link)], model.capeBones[static_cast<size_t>(std::ceil(link))],
                      0, 0},
            .weights = {1 - glm::fract(link), glm::fract(link), 0, 0}};
}

}  // namespace

ClayMesh MakeSurface(const ClayPart& part) {
    if (!part.isTubes) return SurfaceGrid(part).MakeMesh();
    ClayMesh mesh;
    for (const ClayPiece& hose : part.pieces) AddTube(mesh, hose);
    return mesh;
}

ClayMesh MakeCape(const ClayModel& model) {
    constexpr int columns = 25;
    constexpr int rows = 19;
    ClayMesh mesh;
    for (int row = 0; row < rows; ++row) {
        for (const float side : {1.0f, -1.0f}) {
            for (int column = 0; column < columns; ++column) {
                const float across = side * (1 - 2.0f * column / (columns - 1));
                mesh.vertices.push_back(MakeCapeVertex(model, across, row / (rows - 1.0f), side));
            }
        }
    }
    JoinRings(mesh, rows, 2 * columns);
    return mesh;
}
