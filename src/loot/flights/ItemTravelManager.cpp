#include "loot/flights/ItemTravelManager.h"

#include "core/params/MiscParams.h"
#include "engine/routines/Waits.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "loot/flights/DooberNoticeNode.h"
#include "loot/flights/TravelIcon.h"
#include "profile/tables/CurrencyData.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(ItemTravelManager);

struct ItemTravelManager::Flight {
    RewardEntry reward;
    Vec3 start;
    Vec3 end;
    OnCollect onCollect;
};

namespace {

constexpr std::string_view starCurrency = "PresentationStarCurrency";
/// All icons of one reward leave within this time, unless they would crowd each other.
constexpr float sendSeconds = 1.25f;
/// Icons that land faster than this would rattle, so only some of them are heard.
constexpr float leastSoundGap = 0.08f;

/// What one icon carries, and how large it is.
struct Share {
    int amount = 0;
    float scale = 1;
};

std::vector<Share> SplitIntoCoins(int amount) {
    std::vector<Share> coins;
    for (const MiscParams::TravelCoin& pile : MiscParams::GetTravelCoinCount2(amount)) {
        coins.insert(coins.end(), pile.coinAmount, {pile.coinValue, pile.coinScale});
        amount -= pile.coinAmount * pile.coinValue;
    }
    if (!coins.empty()) coins.back().amount += amount;
    return coins;
}

std::vector<Share> SplitIntoIcons(const RewardEntry& reward) {
    int left = reward.GetItemCount();
    if (reward.GetItemID() == CurrencyIds::SoftCurrency) return SplitIntoCoins(left);
    // A boost's amount is its time in seconds.
    const int most = reward.ItemRewarded.Boost ? 1 : ItemTravelManager::maxVisibleIcons;
    std::vector<Share> icons;
    for (int count = std::min(left, most); count > 0; --count) {
        icons.push_back({left / count});
        left -= icons.back().amount;
    }
    return icons;
}

}  // namespace

void ItemTravelManager::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, iconTemplate);
}

void ItemTravelManager::AddReward(const RewardEntry& reward, Ref<SceneObject> source) {
    const Vec3 start = (source ? source->GetTransform() : GetTransform()).GetPosition();
    StartRoutine(Send({reward, start, GetDesTransform(reward.GetItemID())->GetTransform().GetPosition(), {}}));
}

void ItemTravelManager::AddRewards(std::vector<RewardEntry> rewards, Ref<SceneObject> source) {
    StartRoutine(AddRewardsSequence(std::move(rewards), source));
}

Routine ItemTravelManager::AddRewardsSequence(std::vector<RewardEntry> rewards, Ref<SceneObject> source) {
    std::erase_if(rewards, [this](const RewardEntry& reward) { return !FindTarget(reward.GetItemID()); });
    for (const RewardEntry& reward : rewards) {
        AddReward(reward, source);
        co_await RealSeconds(0.3f);
    }
    if (!rewards.empty()) co_await RealSeconds(1);
}

void ItemTravelManager::AddRewards(std::string_view itemId, int count, Vec3 start, Vec3 end, OnCollect onCollect) {
    StartRoutine(Send({RewardEntry(itemId, count), start, end, std::move(onCollect)}));
}

Hold ItemTravelManager::TakeNoticeTurn(Ref<UITweenController> tween, Completion begun) {
    const auto notice = std::make_shared<DooberNoticeNode>(std::move(tween), std::move(begun));
    notice->PopulateAndContinue({.ID = "Doober_Display"});
    return Hold([waiting = std::weak_ptr(notice)] {
        if (const auto node = waiting.lock()) node->NoticeComplete();
    });
}

Ref<SceneObject> ItemTravelManager::GetDesTransform(std::string_view itemId) const {
    const Ref<SceneObject>* target = FindTarget(itemId);
    return target && *target ? *target : Ref<SceneObject>(GetObject());
}

const Ref<SceneObject>* ItemTravelManager::FindTarget(std::string_view itemId) const {
    if (itemId.empty()) return nullptr;
    if (itemId == CurrencyIds::HealthPack || itemId == MiscParams::InfiniteHeartsBoostID()) return &TargetLife;
    if (itemId == CurrencyIds::SoftCurrency) return &TargetSoft;
    if (itemId == CurrencyIds::HardCurrency) return &TargetHard;
    return itemId == starCurrency ? &TargetStar : nullptr;
}

Routine ItemTravelManager::Send(Flight flight) {
    const std::vector<Share> shares = SplitIntoIcons(flight.reward);
    const float interval = std::clamp(sendSeconds / static_cast<float>(shares.size() + 1), 0.02f, 0.12f);
    const auto heardOneIn = static_cast<size_t>(std::ceil(leastSoundGap / interval));
    RoutineHandle last;
    for (size_t i = 0; i < shares.size(); ++i) {
        // Stepping by the golden angle fans the icons out evenly, and leaves the game's dice alone.
        const float bow = std::cos(2.4f * static_cast<float>(i));
        last = StartRoutine(SendIcon(flight, shares[i].amount, shares[i].scale, bow, i % heardOneIn == 0));
        co_await RealSeconds(interval);
    }
    co_await EndOf(last);
    co_await RealSeconds(0.4f);
    flight.onCollect(true, flight.reward.GetItemCount());
}

Routine ItemTravelManager::SendIcon(Flight flight, int amount, float scale, float bow, bool isAloud) {
    const Ref<TravelIcon> icon = iconTemplate.Instantiate(GetObject());
    icon->isAloud = isAloud;
    co_await icon->Fly(flight.reward, flight.start, flight.end, scale, bow);
    flight.onCollect(false, amount);
}
