#include "downloads/QelOBBDownloader.h"

#include "engine/routines/Waits.h"

Routine QelOBBDownloader::DownloadOBB(std::string* error) {
    error->clear();
    if (!HasNeighbour<IExpansionFileStore>()) co_return;
    const std::optional<std::filesystem::path> folder = Neighbour<IExpansionFileStore>().GetExpansionFolder();
    if (!folder) {
        *error = "External storage is not available!";
        co_return;
    }
    if (Neighbour<IExpansionFileStore>().HasMainFile(*folder)) co_return;

    Neighbour<IExpansionFileStore>().Fetch();
    constexpr double interval = 0.5;
    for (double waited = 0; waited < timeLimit; waited += interval) {
        co_await RealSeconds(interval);
        if (Neighbour<IExpansionFileStore>().HasMainFile(*folder)) co_return;
    }
    *error = "The expansion file has not arrived.";
}
