#pragma once

#include <filesystem>
#include <string>

#include "engine/clay/ClayMesh.h"

struct ClayModel;

/// One model's mesh on disk, so that it is made once and not at every start. Usable on any thread.
class ClayMeshCache {
public:
    /// `description` is all the text that the model is made from.
    ClayMeshCache(std::filesystem::path file, std::string_view description);

    /// Meshes the model anew if the file is missing, damaged, or from another description or mesher.
    ClayMesh ReadOrMake(const ClayModel& model) const;

private:
    std::filesystem::path file;
    uint64_t key;
};
