#pragma once

#include "engine/scene/Component.h"

class Image;
class Label;

/// A plate in a sidebar, with a picture that is loaded on demand and a few words below it.
class SidebarButton : public Component {
public:
    void Describe(Fields& f) override;

protected:
    /// An empty path keeps the picture that is there.
    void LoadButtonImage(const std::string& path);

    Ref<Label> label;
    /// This shines behind the picture while there is something to fetch.
    Ref<SceneObject> sparkle;

private:
    Ref<Image> spriteImage;
    std::string loadedButtonImagePath;
};

/// The plate of the player's running cash contract. It calls the player when a bag has dropped.
class SidebarContractButton : public SidebarButton {
public:
    void Describe(Fields& f) override;

    static bool IsContractRunning();
    void SwitchContractButtonState(bool isReady);

private:
    void OnClickContractBag();
};
