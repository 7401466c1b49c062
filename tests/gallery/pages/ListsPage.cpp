#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "core/text/LocalizationData.h"
#include "core/text/TextFormat.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Theme.h"
#include "engine/text/Label.h"
#include "ui/framework/lists/ScrollerController.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/menus/UITabManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Visibility.h"

namespace {

struct Wrestler {
    std::string_view id;
    std::string_view name;
    std::string_view piece;
    std::string_view boast;

    SpritePtr GetPortrait() const { return Sprite::Load(fmt::format("wrestlers/{}-portrait", id)); }
};

constexpr auto cast = std::to_array<Wrestler>({
    {"mothwing", "Mothwing", "blue", "Who left the spotlight on? I could not leave the building all night."},
    {"oma", "Oma Avalanche", "purple",
     "You look thin. Come here, I have a cake and a suplex for you, and you will finish both before you leave this "
     "ring."},
    {"lobster", "Count Lobster", "red", "En garde."},
    {"owl", "Overnight Owl", "black", "The match is at noon? I forfeit."},
    {"chef", "Chef Calamity", "green",
     "Tonight's menu: knuckle soup, a pressed shoulder of challenger on a bed of canvas, and to finish, a light nap. "
     "No substitutions."},
    {"boogie", "Boogie Bombast", "yellow", "Five, six, seven, eight... why does the referee always stop at three?"},
    {"yeti", "Lost Yeti", "white", "Is this the way to the mountain?"},
    {"comet", "Pocket Comet", "yellow", "Down here! DOWN HERE!"},
    {"gardener", "Bramble Bill", "green", "I shall plant you by the corner post. It gets the morning sun."},
    {"diva", "Tempest Tilda", "red", "Not the hair."},
    {"robot", "Toaster 3000", "blue", "You are toast. That is not a threat, it is my only setting."},
});

const Wrestler& GetWrestler(int number) {
    return cast[number % cast.size()];
}

template <class T>
T& FindPart(SceneObject& cell, std::string_view name) {
    return *cell.FindByName(name)->GetComponent<T>();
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
        Tables::Load(LocalizationDataManager::Instance(), ContentFolder::Demo());
        tabBar->SetDataProvider(this);
        tabBar->SetStackCount(chatTab, 3);
    }

    void OnTabChanged() override {
        notice->SetVisible(false);
        if (tabBar->GetTabIndex() == chatTab) tabBar->SetStackCount(chatTab, 0);
    }

    void HandleOnClickLockedMenu(std::string_view text, float, float seconds) override {
        noticeText->SetText(text);
        notice->SetVisible(true);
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

    void Show(int place, bool isPlayer) {
        constexpr std::array homes{"Old Theatre", "Harbour Hall", "Bingo Palace", "The Barn", "Ice Rink"};
        const Wrestler& wrestler = GetWrestler(place - 1);
        rank->SetText(EngineUtils::GroupDigits(place));
        portrait->SetSprite(wrestler.GetPortrait());
        ringName->SetText(isPlayer ? "You" : wrestler.name);
        home->SetText(homes[place % homes.size()]);
        score->SetText(EngineUtils::GroupDigits(90'210 - 9 * place));

        highlight->SetActive(isPlayer);
        for (const Ref<Label> label : {rank, ringName, score})
            label->SetColor(Theme::GetColor(isPlayer ? "ink" : "paper"));
        home->SetColor(Theme::GetColor(isPlayer ? "inkSoft" : "mint"));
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
COMPONENT(RankingRow);

/// A tab that is one list.
class ListTab : public UITabScreen {
public:
    void Describe(Fields& f) override {
        UITabScreen::Describe(f);
        FIELDS(f, list);
    }

protected:
    /// Adds a record whose cell, of the named template, `fill` fills.
    void Add(std::string_view templateName, std::function<void(SceneObject& cell)> fill) {
        const auto record = std::make_shared<Record>(templateName);
        record->dataPopulateCallback.Connect(
            this, [fill](ScrollerTileCellView& cell, ScrollerDataBase&) { fill(cell.GetObject()); });
        records.push_back(record);
    }

    void AddHeading(std::string text) {
        Add("gallery_heading", [text](SceneObject& cell) { FindPart<Label>(cell, "text").SetText(text); });
    }

    void ShowRecords() {
        list->SetData(records);
        list->Reset();
    }

    Ref<ScrollerController> list;
    ScrollerController::Records records;

private:
    struct Record : MultiViewScrollerData {
        explicit Record(std::string_view templateName) : templateName(templateName) {}
        std::string_view GetTemplateName() const override { return templateName; }

        std::string_view templateName;
    };
};
SCREEN("gallery_heading", ScrollerTileCellView);

/// Ten thousand rows of one kind.
class RankingTab : public ListTab {
public:
    void Describe(Fields& f) override {
        ListTab::Describe(f);
        ACTIONS(f, ShowRank, ShowMe);
    }

    void Setup() override {
        for (int place = 1; place <= places; ++place) {
            records.push_back(std::make_shared<ScrollerDataBase>());
            records.back()->dataPopulateCallback.Connect(this, &RankingTab::Fill);
        }
        ShowRecords();
    }

private:
    static constexpr int places = 10'000;
    static constexpr int playersPlace = 7'342;
    static constexpr int rowsAbovePlayer = 3;

    void Fill(ScrollerTileCellView& cell, ScrollerDataBase&) {
        const int place = cell.GetDataIndex() + 1;
        cell.GetComponent<RankingRow>()->Show(place, place == playersPlace);
    }

    void ShowRank(int place) { list->CenteringCell(*records[place - 1]); }
    void ShowMe() { ShowRank(playersPlace - rowsAbovePlayer); }
};
SCREEN("gallery_ranking", RankingTab);

/// One line of a grid.
class TileRow : public Component {
public:
    static constexpr int columns = 4;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, tiles);
    }

    void Show(int first, int count, int stars) {
        for (int column = 0; column < columns; ++column) {
            SceneObject& tile = *tiles[column];
            const Wrestler& wrestler = GetWrestler(first + column + stars);
            tile.SetActive(first + column < count);
            FindPart<Image>(tile, "portrait").SetSprite(wrestler.GetPortrait());
            FindPart<Image>(tile, "frame").SetSprite(Sprite::Load(fmt::format("shapes/frame-{}", stars)));
            FindPart<Image>(tile, "piece").SetSprite(Sprite::Load(fmt::format("gems/{}", wrestler.piece)));
            FindPart<Stars>(tile, "stars").SetStars(stars, stars);
            FindPart<Label>(tile, "caption")
                .SetText(std::to_string(1 + (count - first - column) * stars * 12 / (count + 1)));
        }
    }

private:
    std::array<Ref<SceneObject>, columns> tiles;
};
SCREEN("gallery_tiles", TileRow);

/// A grid under headings: each record is a line of tiles.
class RosterTab : public ListTab {
public:
    void Setup() override {
        AddGroup("Legends", 5, 4);
        AddGroup("Headliners", 4, 7);
        AddGroup("Contenders", 3, 38);
        AddGroup("Openers", 2, 121);
        AddGroup("Rookies", 1, 830);
        ShowRecords();
    }

private:
    void AddGroup(std::string_view title, int stars, int count) {
        AddHeading(fmt::format("{} {}", title, count));
        for (int first = 0; first < count; first += TileRow::columns) {
            Add("gallery_tiles", [=](SceneObject& cell) { cell.GetComponent<TileRow>()->Show(first, count, stars); });
        }
    }
};
SCREEN("gallery_roster", RosterTab);

/// Rows of three kinds, as high as their texts need.
class ChatTab : public ListTab {
public:
    void Describe(Fields& f) override {
        ListTab::Describe(f);
        ACTIONS(f, Reply);
    }

    void Setup() override {
        for (const char* day : {"Friday", "Yesterday", "Today"}) {
            AddHeading(day);
            for (int line = 0; line < 4; ++line) AddTheirLine();
        }
        Reply();
    }

private:
    void AddTheirLine() {
        Add("gallery_their_line", [wrestler = GetWrestler(theirLines++)](SceneObject& cell) {
            FindPart<Image>(cell, "portrait").SetSprite(wrestler.GetPortrait());
            FindPart<Label>(cell, "speaker").SetText(wrestler.name);
            FindPart<Label>(cell, "text").SetText(wrestler.boast);
        });
    }

    void Reply() {
        constexpr std::array replies{"Save it for the ring.",
                                     "I have wrestled folding chairs with more fight in them, and one of those won."};
        Add("gallery_own_line", [text = replies[ownLines++ % replies.size()]](SceneObject& cell) {
            FindPart<Label>(cell, "text").SetText(text);
        });
        AddTheirLine();
        ShowRecords();
        list->myScroller->JumpToEnd();
    }

    int theirLines = 0;
    int ownLines = 0;
};
SCREEN("gallery_chat", ChatTab);
SCREEN("gallery_their_line", ScrollerTileCellView);
SCREEN("gallery_own_line", ScrollerTileCellView);
