#pragma once

#include <future>
#include <memory>

#include "engine/clay/ClayMesh.h"
#include "engine/figures/FigureFile.h"
#include "engine/graphics/Bitmap.h"

class Mesh;
class Texture;

/// For what distance a model is made. A portrait has twice the triangles, and prints of 512 pixels.
enum class FigureDetail { Ring, Portrait };

/// What all figures of one model share. Its measures are there at once; mesh and prints come from a worker thread,
/// and only in a program that can draw.
class FigureAsset {
public:
    /// A file is read once, and an asset lives as long as somebody holds it. Both throw for what does not exist.
    static std::shared_ptr<const FigureFile> LoadFile(const std::string& path);
    static std::shared_ptr<FigureAsset> Load(const std::string& path, const std::string& name,
                                             FigureDetail detail = FigureDetail::Ring);

    FigureAsset(const std::string& path, const std::string& name, FigureDetail detail);

    const FigureFile& GetFile() const { return *file; }
    const ClayModel& GetModel() const { return model; }

    /// Takes over what the worker has made, and tells whether nothing is outstanding. A worker that is late is
    /// waited for, so that no figure is missing for more than a moment of the clock.
    bool Finish();
    /// Null until then.
    const std::shared_ptr<Mesh>& GetMesh() const { return mesh; }
    /// The chest, then the faces.
    const std::shared_ptr<Texture>& GetPrints() const { return prints; }

private:
    struct Made {
        ClayMesh mesh;
        std::vector<Bitmap> prints;
    };

    std::shared_ptr<const FigureFile> file;
    ClayModel model;
    std::future<Made> making;
    double dueTime = 0;
    std::shared_ptr<Mesh> mesh;
    std::shared_ptr<Texture> prints;
};
