/*
 * Loads figure files and shares the mesh and prints of a model between all who ask for the same
 * path, name and detail. The constructor reads the measures at once and starts a worker for the
 * rest. `Finish` has to be called until it returns true, and uploads the result on the calling
 * thread.
 */
#include "engine/figures/FigureAsset.h"

#include "engine/base/Workers.h"
#include "engine/clay/ClayMeshCache.h"
#include "engine/files/Assets.h"
#include "engine/graphics/GlContext.h"
#include "engine/graphics/Mesh.h"
#include "engine/graphics/RenderQuality.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/World.h"
#include "engine/storage/UserFolder.h"

namespace {

constexpr double patienceSeconds = 0.3;

// A cell scale of 0.7 gives about 1 / 0.49, or twice, the triangles; the prints become 96 * 3 =
// 288 or 512 pixels wide.
struct Fineness {
    std::string_view cacheSuffix;
    float cellScale;
    /// Pixels to a unit of the prints, which are 96 wide.
    float printSharpness;
};

Fineness GetFineness(FigureDetail detail) {
    return detail == FigureDetail::Portrait ? Fineness{"-portrait", 0.7f, 512.0f / 96} : Fineness{"", 1, 3};
}

// Files stay for as long as this service does, while assets are held weakly and go with their last
// user.
struct LoadedFigures {
    std::map<std::string, std::shared_ptr<const FigureFile>> files;
    std::map<std::tuple<std::string, std::string, FigureDetail>, std::weak_ptr<FigureAsset>> assets;
};

/// As shaders/clay/common.glsl reads it.
std::vector<VertexAttribute> GetVertexLayout() {
    return {{4, offsetof(ClayVertex, position)},   {4, offsetof(ClayVertex, normal)},
            {4, offsetof(ClayVertex, calmNormal)}, {4, offsetof(ClayVertex, ink)},
            {4, offsetof(ClayVertex, printPlace)}, {4, offsetof(ClayVertex, light)},
            {3, offsetof(ClayVertex, dark)},       {4, offsetof(ClayVertex, bones)},
            {4, offsetof(ClayVertex, weights)}};
}

}  // namespace

std::shared_ptr<const FigureFile> FigureAsset::LoadFile(const std::string& path) {
    auto& file = WorldService<LoadedFigures>().files[path];
    // If reading throws, the entry stays null and the next call tries again.
    if (!file) file = std::make_shared<FigureFile>(Assets::ReadText(path), path);
    return file;
}

std::shared_ptr<FigureAsset> FigureAsset::Load(const std::string& path, const std::string& name, FigureDetail detail) {
    std::weak_ptr<FigureAsset>& known = WorldService<LoadedFigures>().assets[{path, name, detail}];
    std::shared_ptr<FigureAsset> asset = known.lock();
    if (!asset) known = asset = std::make_shared<FigureAsset>(path, name, detail);
    return asset;
}

FigureAsset::FigureAsset(const std::string& path, const std::string& name, FigureDetail detail)
    : file(LoadFile(path)), model(file->ReadModel(name)) {
    // Without a graphics context `making` stays invalid, so `Finish` returns true at once while
    // mesh and prints stay null.
    if (!GlContext::Exists()) return;
    const Fineness fineness = GetFineness(detail);
    const std::string cacheFile = fmt::format("cache/{}/{}{}.mesh", path, name, fineness.cacheSuffix);
    const float tolerance = detail == FigureDetail::Portrait ? 0 : WorldService<RenderQuality>().clayTolerance;
    const ClayMeshCache cache(UserFolder::Locate(cacheFile), file->GetText(), tolerance);
    // The task has its own copies and no `this`, so it touches nothing of the asset. Its copy gets
    // the finer cells, and `model` keeps the ordinary ones.
    making = Workers::Run([cache, fineness, clay = model, drawings = file->GetPrints(name)]() mutable {
        for (ClayPart& part : clay.parts) part.cell *= fineness.cellScale;
        Made made{cache.ReadOrMake(clay), {}};
        for (const std::string& drawing : drawings) {
            made.prints.push_back(Bitmap::FromSvg(drawing, fineness.printSharpness));
        }
        return made;
    });
    dueTime = World::GetClock().GetRealTime() + patienceSeconds;
}

bool FigureAsset::Finish() {
    if (!making.valid()) return true;
    if (!Workers::IsReady(making) && World::GetClock().GetRealTime() < dueTime) return false;

    // Waits if the worker is late. Afterwards `making` is invalid, so later calls return true
    // without a second upload.
    const Made made = making.get();
    mesh = std::make_shared<Mesh>(GetVertexLayout());
    mesh->Set(made.mesh.vertices, made.mesh.indices);
    // The layers share the size of the first print, so there has to be at least one.
    const int count = static_cast<int>(made.prints.size());
    prints =
        std::make_shared<Texture>(made.prints.front().GetSize(), Texture::Settings{.layers = count, .mipmaps = true});
    for (int layer = 0; layer < count; ++layer) prints->Write(made.prints[layer], Int2(0), layer);
    return true;
}
