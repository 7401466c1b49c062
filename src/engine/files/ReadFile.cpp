#include "engine/files/ReadFile.h"

#include <fstream>

std::optional<std::string> ReadWholeFile(const std::filesystem::path& file) {
    std::error_code error;
    const size_t size = std::filesystem::file_size(file, error);
    if (error) return std::nullopt;
    std::string bytes(size, '\0');
    if (!std::ifstream(file, std::ios::binary).read(bytes.data(), std::ssize(bytes))) return std::nullopt;
    return bytes;
}
