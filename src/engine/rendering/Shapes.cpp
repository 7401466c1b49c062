/*
 * Reads the name of a shape and builds its mesh from a flat grid: a quad is a single cell, a ball
 * has 48 by 48 cells bent around the centre.
 */
#include "engine/rendering/Shapes.h"

#include "engine/base/JsonView.h"
#include "engine/base/Log.h"
#include "engine/graphics/Mesh.h"

namespace {

struct Vertex {
    Vec3 position;
    Vec3 normal;
};

/// Bends a square of `cells` x `cells`, with coordinates from 0 to 1, into a surface.
std::shared_ptr<Mesh> MakeSurface(uint32_t cells, Vertex (*vertexAt)(Vec2)) {
    const uint32_t row = cells + 1;
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    for (uint32_t i = 0; i < row * row; ++i) {
        vertices.push_back(vertexAt(Vec2(i % row, i / row) / static_cast<float>(cells)));
        // The last column and the last row only close the cells before them and begin none.
        if (i % row == cells || i / row == cells) continue;
        // Two triangles for the cell that begins at i. With one cell they are 0 1 2 and 2 1 3,
        // counter-clockwise when the quad is seen from +z.
        indices.insert(indices.end(), {i, i + 1, i + row, i + row, i + 1, i + row + 1});
    }
    auto mesh = std::make_shared<Mesh>(
        std::vector<VertexAttribute>{{3, offsetof(Vertex, position)}, {3, offsetof(Vertex, normal)}});
    mesh->Set(vertices, indices);
    return mesh;
}

Vertex OnQuad(Vec2 place) {
    return {Vec3(place - 0.5f, 0), {0, 0, 1}};
}

Vertex OnBall(Vec2 place) {
    // An x of 0 and of 1 give the same direction, so the seam has two vertices at each place.
    const Vec3 normal = FromEulerDegrees({90 - 180 * place.y, 360 * place.x, 0}) * Vec3(0, 0, 1);
    return {normal / 2.0f, normal};
}

}  // namespace

void ReadField(JsonView json, std::shared_ptr<Mesh>& mesh) {
    constexpr uint32_t ballCells = 48;
    const std::string_view name = json.AsText();
    if (name != "Ball" && name != "Quad") Throw("There is no shape {}", name);
    mesh = name == "Ball" ? MakeSurface(ballCells, OnBall) : MakeSurface(1, OnQuad);
}
