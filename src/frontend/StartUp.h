#pragma once

#include "core/loading/LoadingManager.h"

class Image;

/// The program's first screen: the logo and a bar, while the tables load. If one cannot be loaded, it tells the
/// player and starts over at the press of the button.
class StartUp : public Component {
public:
    void Describe(Fields& f) override;
    void OnFrame() override;

    /// `enterGame` is called once all tables are in and this screen has gone.
    void Begin(LoadingManager::Source tables, std::function<void()> enterGame);

private:
    void Load();
    void Leave();
    void ShowDataError(const DataError& error);

    Ref<LoadingManager> loader;
    Ref<Image> bar;

    LoadingManager::Source source;
    std::function<void()> onLoaded;
};
