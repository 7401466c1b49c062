#include "server/content/Files.h"

#include "core/codecs/Md5.h"
#include "engine/files/Assets.h"
#include "engine/files/ReadFile.h"

namespace fs = std::filesystem;

namespace {

StringMap<Files::Packer>& GetPackers() {
    static StringMap<Files::Packer> packers;
    return packers;
}

}  // namespace

const Files::File* Files::Find(std::string_view path) {
    if (const auto kept = packed.find(path); kept != packed.end()) return &kept->second;
    const size_t slash = path.find('/');
    const auto packer = GetPackers().find(path.substr(0, slash));
    if (slash == path.npos || packer == GetPackers().end()) return nullptr;
    const std::string name(path.substr(slash + 1));
    if (!Assets::StaysInsideRoot(name)) return nullptr;

    std::optional<std::string> bytes = packer->second(*this, name);
    if (!bytes) return nullptr;
    std::string entityTag = '"' + Md5Sum(*bytes) + '"';
    return &packed.emplace(path, File{std::move(*bytes), std::move(entityTag)}).first->second;
}

std::map<std::string, std::string> Files::ReadFolder(const fs::path& folder, std::string_view prefix) {
    std::map<std::string, std::string> contents;
    for (const fs::directory_entry& file : fs::recursive_directory_iterator(folder)) {
        if (!file.is_regular_file()) continue;
        contents[std::string(prefix) + file.path().lexically_relative(folder).string()] = ReadWholeFile(file).value();
    }
    return contents;
}

bool Files::AddFolder(std::string name, Packer pack) {
    return GetPackers().emplace(std::move(name), pack).second;
}
