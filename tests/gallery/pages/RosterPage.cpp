#include "core/text/FillText.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/CountUp.h"
#include "ui/parts/Countdown.h"

namespace {

struct Member {
    std::string key, piece;
    /// For a wrestler who is still to be found, `level` counts his shards.
    int stars = 0, level = 0;
    bool canPromote = false;
    DateTime healedAt{};
};

struct OwnedTile : Component {
    Ref<Image> portrait, border, piece;
    Ref<Stars> stars;
    Ref<CountUp> level;
    Ref<SceneObject> rank, promote, injury;
    Ref<Countdown> timer;
    Member* member = nullptr;

    void Describe(Fields& f) override {
        FIELDS(f, portrait, border, piece, stars, level, rank, promote, injury, timer);
        ACTIONS(f, OnClickTrain, OnClickPromote);
    }
    void Show(Member* shown) {
        member = shown;
        GetObject().SetName(member->key);
        portrait->SetSprite(Sprite::Load("wrestlers/" + member->key + "-portrait"));
        border->SetSprite(Sprite::Load(fmt::format("shapes/frame-{}", member->stars)));
        piece->SetSprite(Sprite::Load("gems/" + member->piece));
        stars->SetStars(member->stars);
        level->Set(member->level);
        rank->SetActive(!member->canPromote);
        promote->SetActive(member->canPromote);
        injury->SetActive(member->healedAt > QZUtils::ServerTimeUtc());
        timer->Start(member->healedAt, {this, [this] { injury->SetActive(false); }});
    }
    void OnClickTrain() { level->CountTo(member->level += 5); }
    void OnClickPromote() {
        member->canPromote = false;
        ++member->stars;
        Show(member);
    }
};

void FillSample(OwnedTile& tile) {
    static Member sample{"oma", "purple", 4, 40};
    tile.Show(&sample);
}
SCREEN("gallery_owned_tile", OwnedTile, FillSample);

struct MissingTile : Component {
    Ref<Image> picture, bar;
    Ref<Label> shards;

    void Describe(Fields& f) override { FIELDS(f, picture, bar, shards); }
    void Show(const Member& member) {
        constexpr int shardsToRecruit = 50;
        picture->SetSprite(Sprite::Load("wrestlers/" + member.key + "-portrait"));
        bar->SetFillAmount(static_cast<float>(member.level) / shardsToRecruit);
        shards->SetText(FillText("{0} / {1}", {member.level, shardsToRecruit}));
    }
};
SCREEN(
    "gallery_missing_tile", MissingTile, +[](MissingTile& tile) {
        tile.Show({"yeti", "", 0, 40});
    });

struct SoonTile : Component {};
SCREEN("gallery_soon_tile", SoonTile);

struct RosterSample : UIScreen {
    Ref<TileList> list;
    std::vector<Member> owned{{"mothwing", "blue", 5, 42},
                              {"oma", "purple", 4, 40, true},
                              {"lobster", "red", 4, 38},
                              {"phantom", "purple", 4, 35},
                              {"boogie", "yellow", 3, 31},
                              {"chef", "green", 3, 28, false, QZUtils::ServerTimeUtc() + std::chrono::minutes(81)},
                              {"diva", "red", 2, 22},
                              {"comet", "yellow", 1, 9}};
    std::vector<Member> missing{{"yeti", "", 0, 40}, {"gardener", "", 0, 22}, {"robot", "", 0, 15}, {"owl", "", 0, 5}};

    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, list);
        ACTIONS(f, ShowFrom);
    }
    void Setup() override { ShowFrom(1); }
    /// Lists those with at least so many stars.
    void ShowFrom(int stars) {
        std::vector<Member*> shown;
        for (Member& member : owned) {
            if (member.stars >= stars) shown.push_back(&member);
        }
        const std::string title = FillText("Your wrestlers  {0} / {1}", {shown.size(), owned.size() + missing.size()});
        list->Show<OwnedTile>(shown, &OwnedTile::Show, {.title = title});
        if (stars > 1) return;
        list->Add<MissingTile>(missing, &MissingTile::Show, {.title = FillText("Find them  {0}", {missing.size()})});
        list->Add<SoonTile>(std::vector<int>(8), [](SoonTile&, int) {}, {.title = "Coming soon  8"});
    }
};
SCREEN("gallery_wrestlers", RosterSample);

}  // namespace
