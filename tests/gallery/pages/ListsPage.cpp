/*
 * Shows three tabs, each of which fills a tile list in its Setup: a ranking of ten thousand
 * places, a shop in sections and a chat that grows. Ranking and chat draw their people from one
 * small table, which GetWrestler repeats as often as needed. The page itself feeds the tab bar,
 * keeps the chat tab's count and shows a notice for a limited time. Rows and tabs are registered
 * under names, and the chat uses such names to pick between two layouts of one class.
 */
#include <numeric>

#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "core/text/TextFormat.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Theme.h"
#include "engine/text/Label.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/menus/UITabManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Visibility.h"
#include "ui/parts/PricePlate.h"

namespace {

struct Wrestler {
    std::string_view id;
    std::string_view name;
    std::string_view boast;

    // The picture's name follows from the ID: "oma" gives "wrestlers/oma-portrait". A new entry in
    // the table needs a portrait under that name.
    SpritePtr GetPortrait() const { return Sprite::Load(fmt::format("wrestlers/{}-portrait", id)); }
};

constexpr auto cast = std::to_array<Wrestler>({
    {"mothwing", "Mothwing", "Who left the spotlight on? I could not leave the building all night."},
    {"oma", "Oma Avalanche",
     "You look thin. Come here, I have a cake and a suplex for you, and you will finish both before you leave this "
     "ring."},
    {"lobster", "Count Lobster", "En garde."},
    {"owl", "Night Owl", "The match is at noon? I forfeit."},
    {"chef", "Chef Suplex",
     "Tonight's menu: knuckle soup, a pressed shoulder of challenger on a bed of canvas, and to finish, a light nap. "
     "No substitutions."},
    {"boogie", "Doctor Boogie", "Five, six, seven, eight... why does the referee always stop at three?"},
    {"yeti", "Uncle Frost", "Is this the way to the mountain?"},
    {"comet", "Kid Comet", "Down here! DOWN HERE!"},
    {"gardener", "Big Compost", "I shall plant you by the corner post. It gets the morning sun."},
    {"diva", "Diva Dynamite", "Not the hair."},
    {"robot", "Tin Titan", "You are toast. That is not a threat, it is my only setting."},
});

// Wraps round the 11 entries, so 11 gives Mothwing again. The number must not be negative: it
// turns unsigned before the division and would not count back from the end.
const Wrestler& GetWrestler(int number) {
    return cast[number % cast.size()];
}

}  // namespace

/// Tabs over three kinds of list. It also stands in for the bottom bar's locked notice.
class ListsPage : public Component, public IUITabController, public IBottomBar {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, tabBar, notice, noticeText);
    }

    void OnCreate() override {
        Tables::LoadAll(ContentFolder::Demo());
        tabBar->SetDataProvider(this);
        // The chat starts with a count of 3, which OnTabChanged sets to 0 once that tab is opened.
        tabBar->SetStackCount(chatTab, 3);
    }

    void OnTabChanged() override {
        // A notice belongs to the tab on which it appeared. Its timer runs on and at most hides it
        // a second time.
        notice->SetVisible(false);
        if (tabBar->GetTabIndex() == chatTab) tabBar->SetStackCount(chatTab, 0);
    }

    void HandleOnClickLockedMenu(std::string_view text, float, float seconds) override {
        noticeText->SetText(text);
        notice->SetVisible(true);
        // Stops the countdown of an earlier notice, which would otherwise hide this one too soon.
        // With `seconds` at 2, the new one stays for 3.
        hiding.Stop();
        hiding = CallLater(seconds + readingTime, [this] { notice->SetVisible(false); });
    }

private:
    static constexpr int chatTab = 2;
    static constexpr float readingTime = 1;

    Ref<UITabManager> tabBar;
    Ref<FadeVisibility> notice;
    Ref<Label> noticeText;
    RoutineHandle hiding;
};
COMPONENT(ListsPage);

/// One place in the ranking.
class RankingRow : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, highlight, rank, portrait, ringName, home, score);
    }

    // Places count from 1 and the table from 0, hence `place - 1`: places 1 and 12 both show
    // Mothwing. The score drops by 9 a place, from 90,201 at the top to 210 at place 10,000, so a
    // ranking of more than 10,023 places would go below zero.
    void Show(int place, bool isPlayer) {
        constexpr std::array homes{"Old Theatre", "Harbour Hall", "Bingo Palace", "The Barn", "Ice Rink"};
        const Wrestler& wrestler = GetWrestler(place - 1);
        rank->SetText(EngineUtils::GroupDigits(place));
        portrait->SetSprite(wrestler.GetPortrait());
        ringName->SetText(isPlayer ? "You" : wrestler.name);
        home->SetText(homes[place % homes.size()]);
        score->SetText(EngineUtils::GroupDigits(90'210 - 9 * place));

        // Highlight and colours are set for both cases, so a row that is shown again for another
        // place keeps nothing of the old one.
        highlight->SetActive(isPlayer);
        for (const Ref<Label> label : {rank, ringName, score})
            label->SetColor(Theme::GetColor(isPlayer ? "ink" : "paper"));
        home->SetColor(Theme::GetColor(isPlayer ? "inkSoft" : "mint"));
        // Has to follow the loop above, which would paint the gold over.
        if (place <= 3) rank->SetColor(Theme::GetColor("gold"));
    }

private:
    Ref<SceneObject> highlight;
    Ref<Label> rank;
    Ref<Image> portrait;
    Ref<Label> ringName;
    Ref<Label> home;
    Ref<Label> score;
};
SCREEN("gallery_ranking_row", RankingRow);

/// A tab that is one list.
class ListTab : public UITabScreen {
public:
    void Describe(Fields& f) override {
        UITabScreen::Describe(f);
        FIELDS(f, list);
    }

protected:
    Ref<TileList> list;
};

/// Ten thousand rows of one kind.
class RankingTab : public ListTab {
public:
    void Describe(Fields& f) override {
        ListTab::Describe(f);
        ACTIONS(f, ShowRank, ShowMe);
    }

    void Setup() override {
        // The list's data is just the numbers 1 to 10,000. A row works out everything else from
        // its number.
        std::vector<int> places(10'000);
        std::iota(places.begin(), places.end(), 1);
        // RankingRow::Show needs a second argument, so a lambda supplies whether the place is the
        // player's.
        list->Show<RankingRow>(places, [](RankingRow& row, int place) { row.Show(place, place == playersPlace); });
    }

private:
    static constexpr int playersPlace = 7'342;
    static constexpr int rowsAbovePlayer = 3;

    // Turns a place into a list index: place 1 is index 0.
    void ShowRank(int place) { list->ScrollTo(place - 1); }
    // Aims three places higher, at 7,339, so that places 7,339 to 7,341 come before the player's
    // own.
    void ShowMe() { ShowRank(playersPlace - rowsAbovePlayer); }
};
SCREEN("gallery_ranking", RankingTab);

/// Something to buy, for diamonds or for money.
class OfferTile : public Component {
public:
    // An offer is priced in money if `money` holds a text, and `diamonds` is then ignored. If it
    // is empty, `diamonds` is the price.
    struct Offer {
        std::string picture;
        int amount;
        int diamonds;
        std::string money{};
    };

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, picture, amount, price);
    }

    void Show(const Offer& offer) {
        constexpr int diamondsInPurse = 320;
        picture->SetSprite(Sprite::Load(offer.picture));
        amount->SetText(EngineUtils::GroupDigits(offer.amount));
        // The rank of the plate tells the two kinds of price apart, so it is set before the early
        // return for money.
        price->SetRank(offer.money.empty() ? UIButtonAction::Special : UIButtonAction::Positive);
        if (!offer.money.empty()) return price->SetPriceText(offer.money);
        // The last argument says whether the purse of 320 covers the price: true for 250 diamonds,
        // false for 500.
        price->SetPrice("HardCurrency", offer.diamonds, offer.diamonds <= diamondsInPurse);
    }

private:
    Ref<Image> picture;
    Ref<Label> amount;
    Ref<PricePlate> price;
};
SCREEN("gallery_offer", OfferTile);

/// A grid whose sections differ in their columns.
class ShopTab : public ListTab {
public:
    void Setup() override {
        using Offers = std::vector<OfferTile::Offer>;
        // These are sold for money, so their 0 diamonds is never read.
        const Offers diamonds{{"currency/diamond", 80, 0, "€ 0.99"},
                              {"currency/diamond", 440, 0, "€ 4.99"},
                              {"currency/diamond", 960, 0, "€ 9.99"}};
        const Offers coins{
            {"currency/coin", 5'000, 50}, {"currency/coin", 28'000, 250}, {"currency/coin", 64'000, 500}};
        const Offers trunks{{"loot/trunk", 1, 120}, {"loot/trunk", 10, 1'000}};
        list->Add<OfferTile>(diamonds, &OfferTile::Show, {.title = "Diamonds"});
        list->Add<OfferTile>(coins, &OfferTile::Show, {.title = "Coins"});
        // Only this section sets its own number of columns; the other two take the list's default.
        list->Add<OfferTile>(trunks, &OfferTile::Show, {.title = "Trunks", .columns = 2});
    }
};
SCREEN("gallery_shop", ShopTab);

/// What somebody said. The player's own lines have no portrait.
class ChatLine : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, portrait, speaker, text);
    }

    void ShowTheirs(const Wrestler& wrestler) {
        portrait->SetSprite(wrestler.GetPortrait());
        speaker->SetText(wrestler.name);
        text->SetText(wrestler.boast);
    }
    // Touches only the text, so the layout for the player's own lines needs neither portrait nor
    // speaker. ShowTheirs needs all three.
    void ShowOwn(std::string_view words) { text->SetText(words); }

private:
    Ref<Image> portrait;
    Ref<Label> speaker, text;
};
// One class serves two layouts. The `tile` option in ChatTab picks the layout by these names, so
// they must match.
SCREEN("gallery_their_line", ChatLine);
SCREEN("gallery_own_line", ChatLine);

/// Rows of two kinds, as high as their texts need.
class ChatTab : public ListTab {
public:
    void Describe(Fields& f) override {
        ListTab::Describe(f);
        ACTIONS(f, Reply);
    }

    void Setup() override {
        // Three days of four lines use numbers 0 to 11, so the twelfth line is Mothwing's second.
        // Reply then adds the first line of the player and an answer from Oma.
        for (const char* day : {"Friday", "Yesterday", "Today"}) AddTheirLines(4, day);
        Reply();
    }

private:
    void AddTheirLines(int count, std::string title = {}) {
        // `theirLines` runs on across calls, so each new line comes from the next wrestler in the
        // table and not from the first again.
        std::vector<Wrestler> speakers;
        while (std::ssize(speakers) < count) speakers.push_back(GetWrestler(theirLines++));
        list->Add<ChatLine>(speakers, &ChatLine::ShowTheirs, {.title = title, .tile = "gallery_their_line"});
    }

    void Reply() {
        constexpr std::array replies{"Save it for the ring.",
                                     "I have wrestled folding chairs with more fight in them, and one of those won."};
        // The replies take turns, as `ownLines` counts on with each call. The list wants a range,
        // so the single reply is wrapped in a vector.
        const std::vector reply{replies[ownLines++ % replies.size()]};
        list->Add<ChatLine>(reply, &ChatLine::ShowOwn, {.tile = "gallery_own_line"});
        AddTheirLines(1);
        // Scrolls last, when both the reply and the answer are in the list; earlier it would stop
        // short of the answer.
        list->ScrollToEnd();
    }

    int theirLines = 0;
    int ownLines = 0;
};
SCREEN("gallery_chat", ChatTab);
