/*
 * Lists the social accounts in a popup and hands the alias of the tapped one to whoever opened it.
 * PushRoutine takes the callback and fills the list before the base class goes on with the push. A
 * tile shows the name at once and the portrait when its load has ended.
 */
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "services/accounts/SocialAccount.h"
#include "services/accounts/SocialPortraits.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// One account in the list. A tap goes to the screen around it.
class SocialAccountTile : public Component {
public:
    std::string alias;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, portrait, accountName);
    }

    void Show(const SocialAccount& account) {
        alias = account.alias;
        accountName->SetText(QelLocalization::Get(account.name));
        // The picture may arrive after the tile has been filled with another account. `shown`
        // keeps the alias it was asked for, so a late portrait of account A is dropped once the
        // tile shows B.
        const auto show = [this, shown = alias](SpritePtr picture) {
            if (alias == shown) portrait->SetSprite(picture);
        };
        SocialPortraits::Instance()->Load(account.portrait, {this, show});
    }

private:
    Ref<Image> portrait;
    Ref<Label> accountName;
};

/// Lets the player choose an account to sign in with, and gives its alias to the parameter "Chosen".
class SignInScreen : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, list);
        ACTIONS(f, OnClickAccount);
    }

    Routine PushRoutine(ScreenInfo info) override {
        chosen = info.TryGet<Callback<std::string>>("Chosen");
        list->Show<SocialAccountTile>(SocialAccount::List(), &SocialAccountTile::Show);
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    void OnClickAccount(Ref<SocialAccountTile> tile) {
        // A second tap during the closing would call `chosen` again.
        if (IsClosing()) return;
        CloseScreen();
        chosen(tile->alias);
    }

    Ref<TileList> list;
    Callback<std::string> chosen;
};

void FillSocialAccountSample(SocialAccountTile& tile) {
    // The sample takes the first account, so the list must not be empty.
    tile.Show(SocialAccount::List().front());
}

}  // namespace

SCREEN("frontEnd_signIn", SignInScreen);
SCREEN("frontEnd_signIn_account", SocialAccountTile, FillSocialAccountSample);
