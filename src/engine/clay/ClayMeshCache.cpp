/*
 * Keeps a finished mesh in a binary file: a header, then the raw vertices, then the raw indices.
 * `ReadOrMake` first tries the file and returns its mesh if key, length and checksum all agree.
 * Otherwise it meshes the model, thins the result if asked, and writes it for the next call.
 */
#include "engine/clay/ClayMeshCache.h"

#include <fstream>
#include <span>

#include "engine/clay/ClayMesher.h"
#include "engine/clay/ClayThinner.h"
#include "engine/files/AtomicFile.h"

namespace {

// The fields fill 8 + 8 + 4 + 4 = 24 bytes without gaps, so no unset padding reaches the file. The
// layout is the file format.
struct Header {
    uint64_t key = 0;
    uint64_t checksum = 0;
    uint32_t vertexCount = 0;
    uint32_t indexCount = 0;
};

template <class T>
std::string_view AsBytes(std::span<const T> values) {
    return {reinterpret_cast<const char*>(values.data()), values.size_bytes()};
}

template <class T>
void ReadInto(std::istream& stream, std::span<T> values) {
    stream.read(reinterpret_cast<char*>(values.data()), static_cast<std::streamsize>(values.size_bytes()));
}

uint64_t Hash(std::string_view bytes) {
    return std::hash<std::string_view>()(bytes);
}

uint64_t GetChecksum(const ClayMesh& mesh) {
    return Hash(AsBytes(std::span(mesh.vertices))) ^ Hash(AsBytes(std::span(mesh.indices)));
}

std::optional<ClayMesh> Read(const std::filesystem::path& file, uint64_t key) {
    std::ifstream stream(file, std::ios::binary);
    Header header;
    ReadInto(stream, std::span(&header, 1));
    const size_t size = sizeof header + header.vertexCount * sizeof(ClayVertex) + header.indexCount * sizeof(uint32_t);
    std::error_code error;
    // The length is compared before the vectors are made, so damaged counts cannot ask for a huge
    // allocation. If `file_size` fails, it returns a value that does not match either.
    if (!stream || header.key != key || std::filesystem::file_size(file, error) != size) return std::nullopt;

    ClayMesh mesh{std::vector<ClayVertex>(header.vertexCount), std::vector<uint32_t>(header.indexCount)};
    ReadInto(stream, std::span(mesh.vertices));
    ReadInto(stream, std::span(mesh.indices));
    // Catches damage that leaves the length and the header's key as they were.
    if (GetChecksum(mesh) != header.checksum) return std::nullopt;
    return mesh;
}

void Write(const std::filesystem::path& file, uint64_t key, const ClayMesh& mesh) {
    const Header header{key, GetChecksum(mesh), static_cast<uint32_t>(mesh.vertices.size()),
                        static_cast<uint32_t>(mesh.indices.size())};
    std::string bytes(AsBytes(std::span(&header, 1)));
    bytes += AsBytes(std::span(mesh.vertices));
    bytes += AsBytes(std::span(mesh.indices));
    // Without the file, the next start only takes a little longer.
    std::ignore = WriteFileAtomically(file, bytes);
}

}  // namespace

ClayMeshCache::ClayMeshCache(std::filesystem::path file, std::string_view description, float tolerance)
    : file(std::move(file)),
      key(Hash(description) + std::hash<float>()(tolerance) + clayMesherVersion),
      tolerance(tolerance) {}

ClayMesh ClayMeshCache::ReadOrMake(const ClayModel& model) const {
    if (std::optional<ClayMesh> kept = Read(file, key)) return std::move(*kept);
    ClayMesh mesh = MeshClay(model);
    if (tolerance > 0) mesh = ThinClay(mesh, tolerance);
    // Stored after thinning, so a mesh read back is returned without being thinned again.
    Write(file, key, mesh);
    return mesh;
}
