/*
 * Appends lines to a file that is opened at the first line and swapped for a fresh one when a line
 * finds it full.
 */
#include "services/platform/RotatedFile.h"

#include "engine/storage/UserFolder.h"

namespace fs = std::filesystem;

void RotatedFile::AppendLine(std::string_view line) {
    if (!stream.is_open()) Open();
    if (stream.tellp() >= static_cast<std::streamoff>(sizeLimit)) Rotate();
    stream << line << std::endl;
    if (!stream) stream = {};  // the next line tries again, in case the disk has room by then
}

void RotatedFile::Open() {
    const fs::path file = UserFolder::Locate(name);
    std::error_code ignored;
    fs::create_directories(file.parent_path(), ignored);
    // `ate` moves to the end at once, so `tellp` counts what earlier runs have written.
    stream.open(file, std::ios::app | std::ios::ate);
}

void RotatedFile::Rotate() {
    stream.close();
    std::error_code ignored;
    fs::rename(UserFolder::Locate(name), UserFolder::Locate(name + ".1"), ignored);
    Open();
}
