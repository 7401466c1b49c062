#pragma once

#include "engine/base/Completion.h"
#include "support/PlayTest.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/popups/PopupNeighbours.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/widgets/UIButtonArtSpawner.h"

/// Stands in for all features around the popups, and writes down what they are asked to do.
struct FakeNeighbours : Component, ITutorial, ICurrencyIcons, IBottomBar, IDeepLinkRouter, IMissionTexts {
    bool IsAnyTutorialActive() const override { return isInTutorial; }
    bool IsFTUEComplete() const override { return !isInTutorial; }
    std::string GetIconTexture(std::string_view id) const override { return id == "hard" ? "currency/diamond" : ""; }
    void HandleOnClickLockedMenu(MenuType menu) override { Note("locked", GetEnumName(menu)); }
    void OnClickPlayButton() override { Note("play", ""); }
    bool IsTargetOpen(std::string_view) const override { return isTargetOpen; }
    void HandleOnDeepLinkRequested(std::string_view link) override { Note("link", link); }
    std::optional<std::string> FindMissionDescription(std::string_view id) const override {
        return id == "unknown" ? std::nullopt : std::optional<std::string>(id);
    }

    template <class Detail>
    void Note(std::string_view what, const Detail& detail) {
        asked += fmt::format("{} {};", what, detail);
    }

    bool isInTutorial = false;
    bool isTargetOpen = false;
    std::string asked;
};

/// A scene with the services and their neighbours.
class PopupTest : public PlayTest {
protected:
    /// A callback that adds a word to `heard`.
    PopupButtonCallback Say(std::string word) {
        return [this, word] { heard += word + ";"; };
    }
    std::string GetShownTitle() const { return popups->IsActive() ? popups->GetCurrentPopupData()->title : "none"; }

    std::string heard;
    /// The fakes come first, so that they are found before the real ones among the services.
    Ref<FakeNeighbours> neighbours = SceneObject::Create("Neighbours")->AddComponent<FakeNeighbours>();
    Ref<SceneObject> services = Build(R"({"use": "ui/services"})");
    Ref<SimplePopupController> popups = SimplePopupController::Instance();
};
