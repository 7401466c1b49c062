/*
 * Shows the input widgets at work on two small models, a number of tickets and a row of wrestlers.
 * Buttons and swipes change the number or the poster's index, and one method then redraws what
 * depends on it. Tiles move between the shelf and the slots through two signals: a drop leads to
 * OnDropped and a return to Shelve. What happened is told in the status line.
 */
#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "engine/canvas/Image.h"
#include "engine/input/InputModule.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "ui/framework/input/ActionInputController.h"
#include "ui/framework/input/TileDragHandler.h"
#include "ui/framework/input/TileDropTargetSlot.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/framework/widgets/ScrollTextObject.h"
#include "ui/framework/widgets/UIButtonArtSpawner.h"
#include "ui/framework/widgets/UiList.h"

namespace {

// The model picks the portrait, the piece picks the gem picture, and the name is both the caption
// and the tile's object name, which the status messages read back.
struct Star {
    const char* model;
    const char* name;
    const char* piece;
};

constexpr Star stars[] = {{"comet", "Comet", "yellow"}, {"diva", "Diva", "red"},      {"oma", "Oma", "purple"},
                          {"chef", "Chef", "green"},    {"yeti", "Yeti", "white"},    {"owl", "Owl", "blue"},
                          {"robot", "Robot", "black"},  {"lobster", "Lobster", "red"}};
constexpr int starCount = std::size(stars);
constexpr int ticketPrice = 150;
constexpr int mostTickets = 99;

SpritePtr GetPortrait(const Star& star) {
    return Sprite::Load(fmt::format("wrestlers/{}-portrait", star.model));
}

}  // namespace

/// A box office and a line-up: gestures, purchase buttons, a marquee, a poster to swipe and tiles to drag.
class ButtonsPage : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, marquee, ticketCount, buyTickets, poster, posterPortrait, posterName, posterTween);
        FIELDS(f, slots, shelf, tilePattern, status);
        ACTIONS(f, Say, AddTickets, BuyTickets);
    }

    void OnCreate() override {
        Tables::LoadAll(ContentFolder::Demo());
        marquee->ResetText("Tonight only: twelve legends, one belt, and Oma has brought her handbag");
        // Goes through the usual path, so the count, the price and the button's state are all
        // filled in from the start.
        AddTickets(1);
        ShowPoster();
        for (const Swipe direction : {Swipe::Left, Swipe::Right}) {
            GetComponent<ActionInputController>()->SetCallback(direction, {this, &ButtonsPage::OnSwipe});
        }
        for (const auto slot : slots) slot->droppedToTarget.Connect(this, &ButtonsPage::OnDropped);
        FillShelf();
    }

private:
    using Swipe = ActionInputController::ActionType;

    void Say(std::string text) { status->SetText(text); }

    void AddTickets(int more) {
        // Keeps the number from 0 to 99, so one more at 99 changes nothing. The price follows it:
        // 2 tickets show 2 * 150 = 300, and at 0 the button cannot be pressed.
        tickets = std::clamp(tickets + more, 0, mostTickets);
        ticketCount->SetText(std::to_string(tickets));
        buyTickets->UpdateButtonPriceText(std::to_string(tickets * ticketPrice));
        buyTickets->UpdateButtonInteractivity(tickets > 0);
    }

    void BuyTickets() {
        // The message comes first, because the next line brings the number down to 0.
        Say(fmt::format("Tickets bought: {}", tickets));
        AddTickets(-tickets);
    }

    void OnSwipe(Swipe direction) {
        // A swipe counts only if the press began on the poster, so dragging a tile does not turn
        // it.
        if (GetInputModule().GetLastPressedName() != poster->GetName()) return;
        // A swipe to the right adds 7 in place of taking 1 away, which keeps the index from going
        // below zero: from 0 it goes to 7 % 8 = 7, the last star.
        posterIndex = (posterIndex + (direction == Swipe::Left ? 1 : starCount - 1)) % starCount;
        ShowPoster();
        posterTween->Play();
    }

    void ShowPoster() {
        posterPortrait->SetSprite(GetPortrait(stars[posterIndex]));
        posterName->SetText(stars[posterIndex].name);
    }

    void FillShelf() {
        UiList<TileDragHandler> tiles(tilePattern, shelf);
        for (const Star& star : stars) {
            const Ref<TileDragHandler> tile = tiles.Create();
            SceneObject& object = tile->GetObject();
            object.SetName(star.name);
            object.FindByName("portrait")->GetComponent<Image>()->SetSprite(GetPortrait(star));
            object.FindByName("piece")->GetComponent<Image>()->SetSprite(
                Sprite::Load(fmt::format("gems/{}", star.piece)));
            object.GetComponentInChildren<Label>()->SetText(star.name);
            // Connected for each tile as it is made, so a tile sent home from a slot finds its way
            // to Shelve.
            tile->wentBackToList.Connect(this, &ButtonsPage::Shelve);
        }
    }

    void OnDropped(Ref<SceneObject> slot, Ref<SceneObject> tile) {
        // A slot holds one tile. The old one is looked up and sent back before the new one moves
        // in, or the search could find the newcomer.
        const Ref<TileDragHandler> holder = slot->GetComponentInChildren<TileDragHandler>();
        if (holder) holder->BackTileToList();
        tile->SetParent(slot);
        // The position is relative to the parent, so it is set to zero only after the tile belongs
        // to the slot.
        tile->GetRect().SetAnchoredPosition(Vec2(0));
        tile->GetComponent<TileDragHandler>()->isEquipped = true;
        Say(fmt::format("{} is in the line-up", tile->GetName()));
    }

    void Shelve(Ref<SceneObject> tile) {
        // A tile that never left the shelf keeps its place in the row and brings no message.
        if (tile->GetParent() == shelf) return;
        tile->SetParent(shelf);
        tile->SetAsFirstSibling();
        Say(fmt::format("{} takes a rest", tile->GetName()));
    }

    Ref<ScrollTextObject> marquee;
    Ref<Label> ticketCount;
    Ref<UIButtonArtSpawner> buyTickets;
    Ref<SceneObject> poster;
    Ref<Image> posterPortrait;
    Ref<Label> posterName;
    Ref<UITweenController> posterTween;
    std::vector<Ref<TileDropTargetSlot>> slots;
    Ref<SceneObject> shelf;
    Ref<TileDragHandler> tilePattern;
    Ref<Label> status;

    int tickets = 0;
    int posterIndex = 0;
};
COMPONENT(ButtonsPage);
