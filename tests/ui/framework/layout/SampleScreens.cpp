/*
 * Sets up a few small screens with fixed content and registers each of them under a "sample_"
 * name. Describe names the template fields and click actions of a class, and Setup, OnCreate or
 * PushRoutine then fills those fields. The screens lead to each other by name: a gym lists tiles,
 * a tile opens the rematch popup, and the locker takes its two tabs. OpenSample pushes a real
 * screen directly and puts anything else inside PreviewScreen, and FindOpenSample looks through
 * that wrapper again to return the widget itself.
 */
#include "ui/framework/layout/SampleScreens.h"

#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Toggle.h"
#include "ui/framework/lists/ScrollerController.h"
#include "ui/framework/menus/UITabManager.h"
#include "ui/framework/popups/PopupContentScreen.h"

namespace {

struct Wrestler {
    const char* id;
    const char* name;
};
// Static storage matters here: the list callbacks in GymScreen keep references to these entries
// long after the loop that made them.
constexpr std::array<Wrestler, 6> cast = {
    {{"lobster", "Lobster"}, {"oma", "Oma"}, {"yeti", "Yeti"}, {"diva", "Diva"}, {"chef", "Chef"}, {"robot", "Robot"}}};

// The id is part of the asset path, so "yeti" loads "wrestlers/yeti-portrait" and a new entry
// needs a sprite of that name.
SpritePtr LoadPortrait(const Wrestler& wrestler) {
    return Sprite::Load(fmt::format("wrestlers/{}-portrait", wrestler.id));
}

/// A tile with one action, which makes all of it a button.
class SparringTile : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, face, nameLabel);
        ACTIONS(f, OnClickTile);
    }

    // Gives the tile content as soon as it exists, so that it can be previewed without a list. A
    // list cell calls Show again with its own wrestler.
    void OnCreate() override { Show(cast.front()); }

    // Keeps a copy because OnClickTile needs the name later. The copy is two pointers to string
    // literals, which stay valid for the whole run.
    void Show(const Wrestler& shown) {
        wrestler = shown;
        face->SetSprite(LoadPortrait(wrestler));
        nameLabel->SetText(wrestler.name);
    }

private:
    // The key "Rival" must be the one that RematchPopup::PushRoutine reads.
    void OnClickTile() { UIManager::Instance()->QueuePush("sample_rematch", ScreenInfo().Add("Rival", wrestler.name)); }

    Ref<Image> face;
    Ref<Label> nameLabel;
    Wrestler wrestler{};
};

/// A popup whose buttons are objects that the code switches.
class RematchPopup : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, prizePicture, bodyText, warningText, ticketCount);
        FIELDS(f, buttonBuyObject, buyIcon, buyCostText, buttonFightObject);
        ACTIONS(f, OnClickFight, OnClickBuy, OnClickLater);
    }

    // Fills every widget before it awaits the base routine, so the popup already has its content
    // when the base push starts.
    Routine PushRoutine(ScreenInfo info) override {
        prizePicture->SetSprite(Sprite::Load("loot/trunk"));
        bodyText->SetText(fmt::format("{} says that the bell was early. Settle it?", info.Get<std::string>("Rival")));
        buyIcon->SetSprite(Sprite::Load("currency/diamond"));
        buyCostText->SetText("20");
        SetTickets(0);
        co_await PopupContentScreen::PushRoutine(info);
    }

private:
    // The ticket count decides the warning and both buttons together, so they can't disagree. With
    // 0 tickets the warning and the buy button show; with 1 only the fight button does.
    void SetTickets(int tickets) {
        ticketCount->SetText(std::to_string(tickets));
        warningText->SetText(tickets > 0 ? "" : "You need a ticket.");
        buttonBuyObject->SetActive(tickets == 0);
        buttonFightObject->SetActive(tickets > 0);
    }

    // Sets the count to 1 instead of adding to it, which also hides the buy button that was just
    // clicked.
    void OnClickBuy() { SetTickets(1); }
    void OnClickFight() { CloseScreen(); }
    void OnClickLater() { CloseScreen(); }

    Ref<Image> prizePicture, buyIcon;
    Ref<Label> bodyText, warningText, ticketCount, buyCostText;
    Ref<SceneObject> buttonBuyObject, buttonFightObject;
};

/// A full screen with groups, a list and many actions.
class GymScreen : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, wrestlerName, bioText, levelValue, healthBar, injuryRoot, injuryIcon, injuryText);
        FIELDS(f, partnerList, partnerTile, healButton);
        ACTIONS(f, OnClickTrain, OnClickHeal, OnClickLocker, OnClickReset);
    }

    void Setup() override {
        wrestlerName->SetText("Mothwing");
        bioText->SetText("Drawn to the spotlight, and to every other lamp in the building.");
        injuryIcon->SetSprite(Sprite::Load("currency/health"));
        injuryText->SetText("Flew into the scoreboard. Heal him before he trains again.");
        // Starts at level 1 with health 2 of 3, so both training and healing do something visible
        // from the first click.
        OnClickReset();
        ListPartners();
    }

private:
    // Makes one record for each wrestler, and the record's callback fills whichever cell the list
    // hands to it. Cells are reused for other records, so the callback must set everything that
    // the tile shows.
    void ListPartners() {
        ScrollerController::Records records;
        for (const Wrestler& partner : cast) {
            records.push_back(std::make_shared<ScrollerDataBase>());
            records.back()->dataPopulateCallback.Connect(this,
                                                         [&partner](ScrollerTileCellView& cell, ScrollerDataBase&) {
                                                             cell.GetComponent<SparringTile>()->Show(partner);
                                                         });
        }
        // The cell template and the tile size go in before the data, and Reset comes last because
        // it lays out the list from all three.
        partnerList->SetCellViewTemplate(*partnerTile.FindPrototype());
        partnerList->SetTileSize({0, 140});
        partnerList->SetData(std::move(records));
        partnerList->Reset();
    }

    // The one place that changes level and health; each action goes through it so that the widgets
    // always match the two numbers.
    void Show(int newLevel, int newHealth) {
        level = newLevel;
        health = newHealth;
        levelValue->SetText(std::to_string(level));
        // Without the cast this would be an integer division, and health 2 of 3 would give an
        // empty bar instead of two thirds.
        healthBar->SetFillAmount(static_cast<float>(health) / fullHealth);
        injuryRoot->SetActive(health == 0);
        healButton->SetInteractable(health < fullHealth);
    }

    // The comparison adds 1 or 0 to the level. From level 1 and health 2, two clicks lead to level
    // 3 and health 0; further clicks change nothing until he is healed.
    void OnClickTrain() { Show(level + (health > 0), std::max(health - 1, 0)); }
    void OnClickHeal() { Show(level, fullHealth); }
    void OnClickReset() { Show(1, fullHealth - 1); }
    void OnClickLocker() { UIManager::Instance()->QueuePush("sample_locker"); }

    static constexpr int fullHealth = 3;

    Ref<Label> wrestlerName, bioText, levelValue, injuryText;
    Ref<Image> healthBar, injuryIcon;
    Ref<SceneObject> injuryRoot;
    Ref<ScrollerController> partnerList;
    TemplateRef<SparringTile> partnerTile;
    Ref<Button> healButton;
    int level = 0;
    int health = 0;
};

/// A screen that is all tab bar.
class LockerScreen : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, tabBar);
    }

    void Setup() override {
        std::vector<UITabManager::TabConfig> tabs(2);
        tabs[0].isOn = true;
        tabs[0].tabLocString = "Gear";
        // Both template names must match the SCREEN registrations at the end of the file. Only the
        // first tab is switched on.
        tabs[0].tabScreenTemplateName = "sample_locker_gear";
        tabs[1].tabLocString = "Entrance";
        tabs[1].tabScreenTemplateName = "sample_locker_entrance";
        tabBar->SetTabs(std::move(tabs));
    }

private:
    Ref<UITabManager> tabBar;
};

/// A tab with a list of records, and with sprites that nobody has chosen yet.
class GearTab : public UITabScreen {
public:
    struct Slot {
        Ref<Image> icon;
        Ref<Label> description;
        Ref<Button> wearButton;

        // Lets FIELDS in GearTab take the whole array of slots, with each slot naming its own
        // three parts.
        void Describe(Fields& f) { FIELDS(f, icon, description, wearButton); }
    };

    void Describe(Fields& f) override {
        UITabScreen::Describe(f);
        FIELDS(f, header, slots, gearSprites);
        ACTIONS(f, OnClickSlot);
    }

    void Setup() override {
        header->SetText("What will you wear?");
        for (size_t i = 0; i < slots.size(); ++i) {
            // The sprites come from the template and not from code, so a slot shows whatever the
            // template has set at the same index.
            slots[i].icon->SetSprite(gearSprites.at(i));
            slots[i].description->SetText(gearNames.at(i));
        }
    }

private:
    // Its length sets the size of both arrays below, so it has to be declared before them. A fifth
    // name would also need a fifth slot and sprite in the template.
    static constexpr std::array gearNames = {"Big glove", "Blue boot", "Corner pad", "Lucky star"};

    // The index comes from the template's action. at() throws for an index outside the four names
    // instead of reading past them.
    void OnClickSlot(int index) { header->SetText(fmt::format("You wear: {}", gearNames.at(index))); }

    Ref<Label> header;
    std::array<Slot, gearNames.size()> slots;
    std::array<SpritePtr, gearNames.size()> gearSprites;
};

/// A tab with widgets that bring values.
class EntranceTab : public UITabScreen {
public:
    void Describe(Fields& f) override {
        UITabScreen::Describe(f);
        FIELDS(f, ringName, fireworksToggle, volumeText, volume, announcerText);
        ACTIONS(f, OnVolumeChanged, OnClickAnnounce);
    }

    // Writes "Music at 0 %" before the slider has reported a value; the slider itself is left as
    // it is.
    void Setup() override { OnVolumeChanged(0); }

private:
    // Takes a share from 0 to 1, so 0.5 reads "Music at 50 %".
    void OnVolumeChanged(float share) { volumeText->SetText(fmt::format("Music at {:.0f} %", share * 100)); }

    void OnClickAnnounce() {
        const std::string name = ringName->GetText().empty() ? "the great unknown" : ringName->GetText();
        // The name is typed by the player, so markup in it should appear as plain characters. This
        // comes before the text is set.
        announcerText->SetRichText(false);
        announcerText->SetText(fmt::format("Here comes {}!{}", name, fireworksToggle->IsOn() ? " Boom!" : ""));
    }

    Ref<InputField> ringName;
    Ref<Toggle> fireworksToggle;
    Ref<Slider> volume;
    Ref<Label> volumeText, announcerText;
};

/// Shows the widget that its parameter names.
class PreviewScreen : public UIScreen {
public:
    // Empty until PushRoutine has found the component. FindOpenSample reads it from outside.
    Ref<Component> widget;

    Routine PushRoutine(ScreenInfo info) override {
        const auto registration = info.Get<UITemplates::Registration>("Widget");
        const Ref<SceneObject> copy =
            Instantiate(*UITemplates::GetTemplate(registration.shortName), GetObject().FindByName("Room"));
        // Compares the exact class, so a component of a derived class doesn't count. If the copy
        // holds several of the class, the last one found is kept.
        for (const auto& component : copy->GetAllComponents()) {
            if (&component->GetClass() == registration.componentClass) widget = *component;
        }
        // A tab has no tab manager here to start it, so this screen calls Setup and then Populate.
        // "Sample" is read for tabs only, which is why MakePreviewSample can do without it.
        if (const auto tab = widget.As<UITabScreen>()) {
            tab->Setup();
            tab->Populate(info.Get<ScreenInfo>("Sample"));
        }
        co_await UIScreen::PushRoutine(info);
    }
};

ScreenInfo MakeRematchSample() {
    return ScreenInfo().Add("Rival", "Oma");
}

// Lets the preview screen be opened as a sample itself, with a tile in it. It dereferences the
// registration, so it depends on "sample_tile" being registered below.
ScreenInfo MakePreviewSample() {
    return ScreenInfo().Add("Widget", *UITemplates::FindRegistration(&ComponentClass::Of<SparringTile>()));
}

}  // namespace

// The optional third argument makes the parameters for a sample; OpenSample passes an empty
// ScreenInfo where there is none.
SCREEN("sample_gym", GymScreen);
SCREEN("sample_locker", LockerScreen);
SCREEN("sample_locker_entrance", EntranceTab);
SCREEN("sample_locker_gear", GearTab);
SCREEN("sample_preview", PreviewScreen, MakePreviewSample);
SCREEN("sample_rematch", RematchPopup, MakeRematchSample);
SCREEN("sample_tile", SparringTile);

void OpenSample(const UITemplates::Registration& registration) {
    const ScreenInfo sample = registration.makeSample ? registration.makeSample() : ScreenInfo();
    // The template decides the route: with a UIScreen component it is pushed under its own name,
    // and otherwise its registration travels to the preview screen as a parameter.
    if (UITemplates::GetTemplateComponent<UIScreen>(registration.shortName)) {
        return UIManager::Instance()->QueuePush(registration.shortName, sample);
    }
    UIManager::Instance()->QueuePush("sample_preview", ScreenInfo().Add("Widget", registration).Add("Sample", sample));
}

// Returns the top screen unless that is a preview. Opening "sample_preview" itself therefore gives
// the tile inside it.
Ref<Component> FindOpenSample() {
    const Ref<UIScreen> top = UIManager::Instance()->TopScreen();
    const Ref<PreviewScreen> preview = top.As<PreviewScreen>();
    return preview ? preview->widget : Ref<Component>(top);
}
