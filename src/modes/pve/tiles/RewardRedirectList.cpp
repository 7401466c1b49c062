/*
 * Lists the sources of an item and keeps the list in order while further ones arrive. Populate
 * shows at once what ItemFinder returns directly, then asks for PvP links, each of which is added
 * by a callback and shown by sorting and filling the list again. Each tile keeps a copy of its
 * link, from which its buttons act.
 */
#include "modes/pve/tiles/RewardRedirectList.h"

#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/QuestScreens.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tables/QuestLoadoutData.h"
#include "profile/SamplePlayer.h"
#include "roster/tiles/Portraits.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/screens/Screens.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

constexpr int starsPerSource = 3;

/// One place where an item can be won, with the plate that leads there. A quest can also be skipped from here.
class FindDialogueLinkTileScript : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, description, BGPlate, iconImage, ProgressStars, SimButton, goButton, lockButton, kindColors,
               kindIcons);
        ACTIONS(f, OnClickGo, OnClickSim, SayWhyLocked, SayHowToSkip);
    }

    void Populate(const FindDialogueLinkData& link) {
        Data = link;
        description->SetText(link.Description);
        // The link type is the index, and at() throws if the template lists too few colours.
        BGPlate->SetColor(kindColors.at(static_cast<size_t>(link.LinkType)));
        ShowIcon();
        goButton->SetActive(!link.bModeLocked);
        lockButton->SetActive(link.bModeLocked);

        // Stars and the skip button belong to quests that are open. Other links hide both and
        // return before the quest is read.
        const bool isOpenQuest = link.quest && !link.bModeLocked;
        SimButton->GetObject().SetActive(isOpenQuest);
        ProgressStars->GetObject().SetActive(isOpenQuest);
        if (!isOpenQuest) return;
        const int stars = Campaign::Progress().GetQuestStarCount(link.quest->Difficulty, link.quest);
        // The count is kept within what the row can show: -1 becomes 0, and 4 becomes 3.
        ProgressStars->SetStars(std::clamp(stars, 0, starsPerSource), starsPerSource);
        SimButton->SetInteractable(Campaign::CanSkip(*link.quest));
    }

private:
    void ShowIcon() {
        // The picture is chosen in this order: the quest's set opponent, the link's own icon, the
        // icon of its type.
        if (const QuestLoadoutData* opponent = Data.quest ? Data.quest->GetSetLoadout() : nullptr)
            return ShowPortrait(iconImage, *opponent->BuildOpponentWrestler());
        ShowPortrait(iconImage,
                     Data.iconPath.empty() ? kindIcons.at(static_cast<size_t>(Data.LinkType)) : Data.iconPath);
    }

    void OnClickGo() { Data.go(); }
    // The quest can be dereferenced because Populate shows this button only for a link that has
    // one.
    void OnClickSim() { QuestScreens::OpenLootInfo(*Data.quest, LootInfoMode::SIM_AVAILABLE); }
    void SayWhyLocked() { Screens::Refuse(Data.quest ? "!!MAP_QUEST_LOCKED" : "!!FIND_PLACE_CLOSED"); }
    void SayHowToSkip() { Screens::Refuse("!!FIND_SKIP_NEEDS_STARS"); }

    Ref<Label> description;
    Ref<Image> BGPlate, iconImage;
    Ref<Stars> ProgressStars;
    Ref<Button> SimButton;
    Ref<SceneObject> goButton, lockButton;
    /// Both have one entry for each `FindDialogueLinkType`.
    std::vector<Color> kindColors;
    std::vector<std::string> kindIcons;
    FindDialogueLinkData Data;
};

void FillSample(FindDialogueLinkTileScript& tile) {
    MakeSamplePlayer();
    FindDialogueLinkData link = ItemFinder::FindLinks("Poster_diva").back();
    // Opened by force, so that the sample shows the go button whatever the sample player has
    // reached.
    link.bModeLocked = false;
    tile.Populate(link);
}

}  // namespace

SCREEN("frontEnd_find_item_tile", FindDialogueLinkTileScript, FillSample);
COMPONENT(RewardRedirectList);

void RewardRedirectList::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, list);
}

void RewardRedirectList::Populate(const std::string& newItemId) {
    // The exchange stores the new id and yields the old one, so a second call with the same id
    // gives false and the scroll position is left alone.
    const bool isNewItem = std::exchange(itemId, newItemId) != newItemId;
    links = ItemFinder::FindLinks(itemId);
    ShowLinks();
    if (isNewItem && !links.empty()) list->ScrollTo(0);
    // The count is raised as the callback is made. If the first call captures 1 and a second call
    // raises the count to 2, an answer to the first finds 1 != 2 and is dropped, so it can't add
    // links of another item.
    ItemFinder::FindPvpLinks(itemId, {this, [this, asked = ++population](FindDialogueLinkData link) {
                                          if (asked != population) return;
                                          links.push_back(std::move(link));
                                          ShowLinks();
                                      }});
}

void RewardRedirectList::ShowLinks() {
    // Open links come first, and both groups keep their order: open A, locked B, open C become A,
    // C, B. A late open link therefore lands behind the earlier open ones but ahead of the locked.
    std::ranges::stable_partition(links, std::logical_not(), &FindDialogueLinkData::bModeLocked);
    list->Show<FindDialogueLinkTileScript>(links, &FindDialogueLinkTileScript::Populate);
}
