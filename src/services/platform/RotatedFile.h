#pragma once

#include <fstream>
#include <string>

/// A file of lines in the user's folder that cannot fill the disk. When it is full, it is renamed to "<name>.1",
/// replacing the file of that name, and a new one begins.
class RotatedFile {
public:
    explicit RotatedFile(std::string name, size_t sizeLimit = 1 << 20) : name(std::move(name)), sizeLimit(sizeLimit) {}

    /// The line is with the system when this returns, so it survives a crash. One that cannot be written is lost.
    void AppendLine(std::string_view line);

private:
    void Open();
    void Rotate();

    std::string name;
    size_t sizeLimit;
    std::ofstream stream;
};
