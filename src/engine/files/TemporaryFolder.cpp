#include "engine/files/TemporaryFolder.h"

#include <cstdlib>

#include "engine/base/Log.h"

TemporaryFolder::TemporaryFolder() {
    std::string name = std::filesystem::temp_directory_path() / "slambuckle-XXXXXX";
    if (!mkdtemp(name.data())) Throw("Cannot make the folder {}", name);
    path = name;
}

TemporaryFolder::~TemporaryFolder() {
    std::error_code leftToTheSystem;
    std::filesystem::remove_all(path, leftToTheSystem);
}
