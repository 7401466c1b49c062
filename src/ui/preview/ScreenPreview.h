#pragma once

#include "engine/scene/Component.h"

class CommandLine;

/// Shows any screen, tab page or tile with its sample, between the shared bars. `--screen`, the gallery
/// and the test of all templates use it.
class ScreenPreview : public Component {
public:
    /// Adds the option `--screen NAME`.
    static void AddOption(CommandLine& commandLine);
    /// If that option was given, this loads the demo tables, opens the screen and returns true.
    static bool RunIfAsked();
    /// The scene must have "ui/services" and the tables. An unknown name throws.
    static Ref<ScreenPreview> Open(std::string_view shortName);

    void Describe(Fields& f) override;

    /// Returns the component that the `SCREEN` line names. For a screen it is empty until the push has begun.
    Ref<Component> GetShown() const;

private:
    void Show(std::string_view name);

    /// A tab page fills the room, and a tile stands in the middle of the column.
    Ref<SceneObject> room;
    Ref<SceneObject> column;

    std::string shortName;
    Ref<Component> part;
};
