/*
 * Copies vertices and indices into main memory and marks them as changed; the next Draw that has
 * indices to draw uploads them. Setting a mesh therefore makes no OpenGL calls.
 */
#include "engine/graphics/Mesh.h"

#include "engine/graphics/Gl.h"

namespace {

int64_t drawCallCount = 0;

}  // namespace

void Mesh::SetBytes(std::span<const std::byte> bytes, size_t bytesPerVertex, std::span<const uint32_t> newIndices) {
    vertexBytes.assign(bytes.begin(), bytes.end());
    indices.assign(newIndices.begin(), newIndices.end());
    vertexSize = bytesPerVertex;
    changed = true;
}

void Mesh::Draw(int firstIndex, int indexCount) {
    if (indexCount <= 0) return;
    // Bound before Upload, because the vertex array records the attributes and the index buffer
    // set there.
    glBindVertexArray(vertexArray.Get());
    if (changed) Upload();
    // OpenGL wants the start in bytes: index 6 lies at 24.
    glDrawElements(GL_TRIANGLES, indexCount, GL_UNSIGNED_INT, reinterpret_cast<void*>(firstIndex * sizeof(uint32_t)));
    ++drawCallCount;
}

int64_t Mesh::GetDrawCallCount() {
    return drawCallCount;
}

void Mesh::Upload() {
    // A buffer that exists already is being replaced, which hints at further changes.
    const GLenum usage = vertexBuffer.IsMade() ? GL_DYNAMIC_DRAW : GL_STATIC_DRAW;
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer.Get());
    glBufferData(GL_ARRAY_BUFFER, vertexBytes.size(), vertexBytes.data(), usage);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer.Get());
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size() * sizeof(uint32_t), indices.data(), usage);
    for (GLuint location = 0; location < layout.size(); ++location) {
        const auto& [components, offset, type] = layout[location];
        glEnableVertexAttribArray(location);
        // Captures the buffer bound to GL_ARRAY_BUFFER, so that one must be bound by now.
        glVertexAttribPointer(location, components, type == VertexAttribute::Type::Float ? GL_FLOAT : GL_UNSIGNED_BYTE,
                              type == VertexAttribute::Type::UnitByte, vertexSize, reinterpret_cast<void*>(offset));
    }
    changed = false;
}
