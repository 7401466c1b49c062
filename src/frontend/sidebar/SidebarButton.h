#pragma once

#include "engine/scene/Component.h"

class Image;
class Label;
struct GRCashContract;

/// A plate in a sidebar, with a picture that is loaded on demand and its name below it.
class SidebarButton : public Component {
public:
    void Describe(Fields& f) override;

protected:
    /// An empty path keeps the picture that is there.
    void LoadButtonImage(const std::string& path);

    Ref<Label> label;
    /// The time left, or an amount. It stands inside the plate, on a bar that only some plates show.
    Ref<Label> progressText;
    Ref<Image> progressBar;
    /// This shines behind the picture while there is something to fetch.
    Ref<SceneObject> sparkle;

private:
    Ref<Image> spriteImage;
    std::string loadedButtonImagePath;
};

/// The plate of the cash contracts. It advertises one, or counts down to the next bag of the one that is running.
class SidebarContractButton : public SidebarButton {
public:
    void Describe(Fields& f) override;

    static bool IsContractRunning();
    /// It switches itself off while no contract runs or is offered.
    void UpdateCashContract();

private:
    void ShowBag(const GRCashContract& contract);
    void OnClickContractBag();
};
