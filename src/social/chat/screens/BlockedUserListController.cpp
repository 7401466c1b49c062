#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "profile/SamplePlayer.h"
#include "profile/account/GRPlayerData.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// A player whose messages are hidden. A tap asks whether to forgive him.
class GXUIBlockedUserItem : public Component {
public:
    using User = std::pair<std::string, std::string>;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, Name);
        ACTIONS(f, OnClicked);
    }

    /// Takes the user's id and name.
    void Show(const User& blocked) {
        user = blocked;
        Name->SetText(user.second);
    }

private:
    void OnClicked() {
        SimplePopupController::Instance()->ShowPrompt(
            "!!USER_BLOCK_UNBLOCK_PROMPT_TITLE", FillText("!!USER_BLOCK_UNBLOCK_PROMPT_MESSAGE", {user.second}),
            [id = user.first] { GRPlayerData::Current().Social.UnblockUser(id); });
    }

    Ref<Label> Name;
    User user;
};

/// Lists the players whom the player has blocked.
class BlockedUserListController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, ScrollView);
    }

    void Setup() override {
        SocialRecord& social = GRPlayerData::Current().Social;
        for (auto* change : {&social.onBlockUser, &social.onUnblockUser})
            change->Connect(this, [this](const std::string&) { Populate(); });
        Populate();
    }

private:
    void Populate() {
        const auto& blocked = GRPlayerData::Current().Social.BlockedUsers;
        const std::vector<GXUIBlockedUserItem::User> users(blocked.begin(), blocked.end());
        ScrollView->Show<GXUIBlockedUserItem>(users, &GXUIBlockedUserItem::Show);
    }

    Ref<TileList> ScrollView;
};

ScreenInfo MakeBlockedUserListSample() {
    MakeSamplePlayer();
    GRPlayerData::Current().Social.BlockedUsers = {
        {"1", "sockpuppet7"}, {"2", "The one who always says gg"}, {"3", "Uncle Bert"}};
    return {};
}

void FillBlockedUserSample(GXUIBlockedUserItem& tile) {
    tile.Show({"1", "The one who always says gg"});
}

}  // namespace

SCREEN("frontEnd_blocked_user", BlockedUserListController, MakeBlockedUserListSample);
SCREEN("frontEnd_blocked_user_tile", GXUIBlockedUserItem, FillBlockedUserSample);
