#include "story/compendium/CompendiumBadges.h"

#include "core/events/GlobalEvent.h"
#include "engine/scene/ComponentClass.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/PlayerInfoScript.h"
#include "story/compendium/GRCompendiumData.h"
#include "story/quests/QuestProgression.h"
#include "story/quests/StoryProgress.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"
#include "ui/framework/menus/UiBadgeImage.h"

namespace {

int SumOpenTasks(const QuestData& quest) {
    const QuestProgression::Ids open = StoryProgress::Get().GetActiveTaskIDsForQuest(quest.ID);
    int cost = 0;
    for (const TaskData* task : quest.Tasks) {
        if (std::ranges::find(open, task->ID) != open.end()) cost += task->Cost;
    }
    return cost;
}

void SaveAndCheckBadges() {
    PlayerInfoScript::SaveGR();
    GlobalEvent::Invoke("CHECK_BADGES");
}

/// Answers the badges outside the book for as long as the game runs.
class CompendiumLogicController : public Component, public ICompendiumBadges {
public:
    bool HasBadge(BadgeTabType type) const override {
        if (!PlayerInfoScript::IsReady()) return false;
        switch (type) {
        case BadgeTabType::Any:
            return HasBadge(BadgeTabType::Quests) || HasBadge(BadgeTabType::Friends) ||
                   !GRCompendiumData::Current().NewFeedIdList.empty() || CompendiumBadges::CountNewPhotos() > 0;
        case BadgeTabType::Quests: return CompendiumBadges::CountPayableQuests() > 0;
        case BadgeTabType::Friends: return CompendiumBadges::CountNewFriends() > 0;
        case BadgeTabType::NeverUsedFriends: return CompendiumBadges::CountNeverUsedFriends() > 0;
        case BadgeTabType::None: break;
        }
        return false;
    }
    bool HasNeverUsedFriendBadge(std::string_view groupId) const override {
        return !GRCompendiumData::Holds(GRCompendiumData::Current().NeverUsedFriends, groupId);
    }
    void RemoveNewFriendInPuzzleBadge(std::string_view groupId) override {
        if (GRCompendiumData::AddTo(GRCompendiumData::Current().NeverUsedFriends, groupId)) SaveAndCheckBadges();
    }
};
COMPONENT(CompendiumLogicController);

}  // namespace

int CompendiumBadges::CountNewFriends() {
    return static_cast<int>(std::ranges::count_if(GRResourceData::Current().Wrestlers, [](const WrestlerPtr& wrestler) {
        const PosterData* poster = PosterDataManager::Instance().GetPosterBySSGroupId(wrestler->Form->SSGroupID);
        return poster && IsNewFriend(poster->ID);
    }));
}

bool CompendiumBadges::IsNewFriend(const std::string& posterId) {
    return !GRCompendiumData::Holds(GRCompendiumData::Current().Friends, posterId);
}

void CompendiumBadges::MarkFriendsSeen(const std::vector<std::string>& posterIds) {
    bool isNews = false;
    for (const std::string& id : posterIds) isNews |= GRCompendiumData::AddTo(GRCompendiumData::Current().Friends, id);
    if (isNews) SaveAndCheckBadges();
}

int CompendiumBadges::CountNeverUsedFriends() {
    return static_cast<int>(std::ranges::count_if(GRResourceData::Current().Wrestlers, [](const WrestlerPtr& wrestler) {
        return !GRCompendiumData::Holds(GRCompendiumData::Current().NeverUsedFriends, wrestler->Form->SSGroupID);
    }));
}

// The cheapest come first, so that as many as possible count. A quest that has not begun yet counts with all its tasks.
int CompendiumBadges::CountPayableQuests() {
    const QuestProgression& story = StoryProgress::Get();
    std::vector<int> costs;
    for (const std::string& id : story.ActiveQuestIDs) {
        const QuestData* quest = QuestDataManager::Instance().GetData(id, AllowNull);
        if (const int cost = quest ? SumOpenTasks(*quest) : 0; cost > 0) costs.push_back(cost);
    }
    if (const QuestData* next = story.ActiveQuestIDs.empty() ? story.GetNextQuest() : nullptr) {
        int cost = 0;
        for (const TaskData* task : next->Tasks) cost += task->Cost;
        costs.push_back(cost);
    }
    std::ranges::sort(costs);
    int budget = GRResourceData::Current().HardCurrency();
    return static_cast<int>(std::ranges::count_if(costs, [&budget](int cost) { return (budget -= cost) >= 0; }));
}

int CompendiumBadges::CountNewSideQuests() {
    return static_cast<int>(std::ranges::count_if(StoryProgress::Get().GetActiveSideQuestIDs(), [](const auto& id) {
        return !GRCompendiumData::Holds(GRCompendiumData::Current().Quests, id);
    }));
}

void CompendiumBadges::MarkQuestsSeen() {
    if (CountNewSideQuests() == 0) return;
    GRCompendiumData::Current().Quests = StoryProgress::Get().ActiveQuestIDs;
    SaveAndCheckBadges();
}

int CompendiumBadges::CountNewPhotos() {
    const auto& photos = GRCompendiumData::Current().Badged;
    return photos ? static_cast<int>(photos->size()) : 0;
}

void CompendiumBadges::MarkPhotoSeen(const std::string& photoId) {
    auto& photos = GRCompendiumData::Current().Badged;
    if (photos && std::erase(*photos, photoId) > 0) SaveAndCheckBadges();
}

void CompendiumBadges::Reset() {
    GRCompendiumData& book = GRCompendiumData::Current();
    book.Friends.reset();
    book.Quests.reset();
    book.Badged = book.Unlocked.value_or(GRCompendiumData::Ids());
    SaveAndCheckBadges();
}
