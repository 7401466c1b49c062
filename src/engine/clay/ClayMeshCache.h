#pragma once

#include <filesystem>
#include <string>

#include "engine/clay/ClayMesh.h"

struct ClayModel;

/// One model's mesh on disk, so that it is made once and not at every start. Usable on any thread.
class ClayMeshCache {
public:
    /// `description` is all the text that the model is made from. With a `tolerance` the mesh is thinned by it.
    ClayMeshCache(std::filesystem::path file, std::string_view description, float tolerance = 0);

    /// Meshes the model anew if the file is missing, damaged, or from another description, tolerance or mesher.
    ClayMesh ReadOrMake(const ClayModel& model) const;

private:
    std::filesystem::path file;
    uint64_t key;
    float tolerance;
};
