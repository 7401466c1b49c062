#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "core/util/Strings.h"

/// What the server hands out below "/files/". Each file is packed from the content folder when it is first asked for.
class Files {
public:
    struct File {
        std::string bytes;
        /// The MD5 digest of the bytes, in quotes.
        std::string entityTag;
    };
    /// Makes the bytes of the file `name` of its folder; none if there is no such file. `name` is relative and has no
    /// "..". The same content must give the same bytes, or every client downloads the file again.
    using Packer = std::optional<std::string> (*)(Files& files, const std::string& name);

    const std::filesystem::path contentFolder;

    explicit Files(std::filesystem::path contentFolder) : contentFolder(std::move(contentFolder)) {}

    /// Takes a path like "archives/levels.zip". Null if there is no such file.
    const File* Find(std::string_view path);

    /// The bytes of all files in and below a folder, each by `prefix` and its path there.
    static std::map<std::string, std::string> ReadFolder(const std::filesystem::path& folder, std::string_view prefix);
    static bool AddFolder(std::string name, Packer pack);

private:
    StringMap<File> packed;
};

/// Serves "/files/<folder>/..." with a `Files::Packer`.
#define FILE_FOLDER(folder, function) \
    [[maybe_unused]] static const bool function##IsAPacker = Files::AddFolder(folder, function)
