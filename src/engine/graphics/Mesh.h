#pragma once

#include "engine/graphics/GlName.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

/// One member of a vertex struct. Its place in the layout is its `location` in the shader.
struct VertexAttribute {
    enum class Type {
        Float,
        /// Bytes that the shader reads as floats from 0 to 1.
        UnitByte,
        /// Bytes that the shader reads as floats from 0 to 255.
        Byte
    };

    int components;
    size_t offset;
    Type type = Type::Float;
};

/// Triangles made of any vertex struct. They may be set on any thread that owns the mesh and replaced every frame;
/// they go to the graphics card when next drawn.
class Mesh {
public:
    explicit Mesh(std::vector<VertexAttribute> layout) : layout(std::move(layout)) {}

    /// Three indices make a triangle; its front is counter-clockwise.
    template <class Vertex>
    void Set(const std::vector<Vertex>& vertices, std::span<const uint32_t> indices) {
        SetBytes(std::as_bytes(std::span(vertices)), sizeof(Vertex), indices);
    }
    int GetIndexCount() const { return static_cast<int>(indices.size()); }

    /// With the shader in use and the draw state applied.
    void Draw() { Draw(0, GetIndexCount()); }
    void Draw(int firstIndex, int indexCount);
    /// Draw calls of all meshes since the program started.
    static int64_t GetDrawCallCount();

private:
    void SetBytes(std::span<const std::byte> bytes, size_t bytesPerVertex, std::span<const uint32_t> newIndices);
    void Upload();

    std::vector<VertexAttribute> layout;
    std::vector<std::byte> vertexBytes;
    std::vector<uint32_t> indices;
    size_t vertexSize = 0;
    bool changed = false;
    GlName vertexArray{GlName::Kind::VertexArray};
    GlName vertexBuffer{GlName::Kind::Buffer};
    GlName indexBuffer{GlName::Kind::Buffer};
};
