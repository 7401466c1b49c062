#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "core/Neighbour.h"
#include "engine/routines/Routine.h"

/// For a build whose app store delivers part of the content as an expansion file beside the program.
class IExpansionFileStore {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// None while the external storage is not available.
    virtual std::optional<std::filesystem::path> GetExpansionFolder() const { return std::nullopt; }
    virtual bool HasMainFile(const std::filesystem::path& /*folder*/) const { return false; }
    /// Starts the store's own download and returns at once.
    virtual void Fetch() {}
};

/// Makes sure that the expansion file is on the device before the game starts.
class QelOBBDownloader {
public:
    /// In real seconds.
    static constexpr double timeLimit = 600;

    /// Ends at once in a build without an expansion file. `error` is empty afterwards if the game can start.
    static Routine DownloadOBB(std::string* error);
};
