#pragma once

#include "core/gates/FeatureGateData.h"
#include "core/language/Language.h"
#include "frontend/navigation/BottomMenuController.h"
#include "frontend/navigation/TopMenuController.h"
#include "support/ProfileTest.h"
#include "ui/framework/screens/UIManager.h"

/// The three bars and the home screen, for a player without a server.
class FrontEndTest : public ProfileTest {
protected:
    FrontEndTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        ReceiveRoster({"CH_comet"});
        account.MultiplayerPlayerName = "Comet Fan";
        Build(R"({"use": "ui/services"})");
    }

    /// Whatever the bars are to find in the scene is built before this.
    void OpenHome() {
        Build(R"({"use": "frontend/bars"})");
        bar = BottomMenuController::Instance();
        top = TopMenuController::Instance();
        Push(UIManager::mainMenuRootName);
    }

    static void Push(std::string_view shortName) {
        UIManager::Instance()->QueuePush(shortName, {}, shortName == UIManager::mainMenuRootName);
        RunSeconds(0.6);
    }

    /// Switches on just these gates.
    static void SetGates(std::initializer_list<std::string_view> names) {
        std::string rows;
        for (const std::string_view name : names)
            rows += fmt::format(R"({}{{"id": "{}", "a": true}})", rows.empty() ? "" : ",", name);
        FeatureGateDataManager::Instance().Unload();
        FeatureGateDataManager::Instance().LoadText("[" + rows + "]");
    }

    Ref<BottomMenuController> bar;
    Ref<TopMenuController> top;
};
