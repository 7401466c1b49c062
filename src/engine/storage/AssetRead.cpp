/*
 * Reads an asset on a worker thread and hands out its bytes once a later frame has begun.
 */
#include "engine/storage/AssetRead.h"

#include "engine/base/Log.h"
#include "engine/base/Workers.h"
#include "engine/files/Assets.h"
#include "engine/files/ReadFile.h"
#include "engine/scene/World.h"

// The path is looked up here, on the caller's thread; the worker only reads the file.
AssetRead::AssetRead(std::string_view path)
    : startFrame(World::GetClock().GetFrame()),
      bytes(Workers::Run([file = Assets::Find(path)] { return file ? ReadWholeFile(*file) : std::nullopt; })) {}

bool AssetRead::IsDone() const {
    return World::GetClock().GetFrame() > startFrame && Workers::IsReady(bytes);
}

const std::optional<std::string>& AssetRead::GetBytes() const {
    if (!IsDone()) Throw("The asset has not been read yet");
    return bytes.get();
}
