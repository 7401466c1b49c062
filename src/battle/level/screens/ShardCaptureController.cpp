#include "battle/level/screens/ShardCapture.h"
#include "engine/layout/Layout.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/ScrollView.h"
#include "loot/rules/RewardEntry.h"
#include "loot/tiles/CharacterRewardItem.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

constexpr std::string_view infoNumShardRewards = "NumShardRewards";

std::string GetRewardKey(int index) {
    return fmt::format("ShardReward{}", index);
}

bool CanBeRevealed(const RewardEntry& entry) {
    const CharacterRewardItem::CharacterData shard{.ID = entry.GetItemID()};
    const auto& before = GRResourceData::Current().LastShardCurrencies;
    const auto counted = before.find(shard.ID);
    return shard.FindPoster() && (counted == before.end() || counted->second >= 0);
}

/// Its parameters are "NumShardRewards", and for each of them a `RewardEntry` under "ShardReward0" and so on.
class ShardCaptureController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, characterShardContent, characterShardScroller);
        ACTIONS(f, SkipSequence, OnClickContinue);
    }

    Routine PushRoutine(ScreenInfo info) override {
        shardEntries.clear();
        for (int index = 0; index < info.TryGet<int>(infoNumShardRewards); ++index) {
            if (info.KeyExists(GetRewardKey(index))) shardEntries.push_back(info.Get<RewardEntry>(GetRewardKey(index)));
        }
        co_await UIScreen::PushRoutine(info);
    }

    void PostTween() override {
        UIScreen::PostTween();
        if (!shardEntries.empty()) reveal = StartRoutine(Populate(std::exchange(shardEntries, {})));
    }

private:
    Routine Populate(std::vector<RewardEntry> entries) {
        skipRewardSequence = false;
        for (const RewardEntry& entry : entries) {
            if (!CanBeRevealed(entry)) continue;
            co_await Answer([&](Completion done) { CreateShard(entry, std::move(done)); });
        }
    }

    void CreateShard(const RewardEntry& entry, Completion done) {
        currentCharacterTile = CharacterRewardItem::CreateCharacterRewardItemTile(
            characterShardContent, CharacterRewardItem::CreatedStatus::EndLevel);
        currentCharacterTile->Populate(entry, std::move(done));
        if (skipRewardSequence) currentCharacterTile->SkipToEnd();
        Layout::RebuildNow(*characterShardContent);
        characterShardScroller->SetNormalizedPosition({1, 0});
    }

    void SkipSequence() {
        if (!std::exchange(skipRewardSequence, true) && currentCharacterTile) currentCharacterTile->SkipToEnd();
    }

    // A shard that has not been revealed yet may still unlock its wrestler, so the first tap only hurries.
    void OnClickContinue() { reveal.IsActive() ? SkipSequence() : CloseScreen(); }

    Ref<SceneObject> characterShardContent;
    Ref<ScrollView> characterShardScroller;

    std::vector<RewardEntry> shardEntries;
    Ref<CharacterRewardItem> currentCharacterTile;
    RoutineHandle reveal;
    bool skipRewardSequence = false;
};

ScreenInfo MakeShardCaptureSample() {
    MakeSamplePlayer();
    return ShardCapture::MakeInfo({{"Shard_owl", 4}, {"Shard_yeti", 2}, {"Shard_robot", 3}});
}

}  // namespace

SCREEN("battle_shardcapture", ShardCaptureController, MakeShardCaptureSample);

ScreenInfo ShardCapture::MakeInfo(const std::vector<RewardEntry>& shards) {
    ScreenInfo info;
    info.Add(infoNumShardRewards, static_cast<int>(shards.size()));
    for (int index = 0; const RewardEntry& shard : shards) info.Add(GetRewardKey(index++), shard);
    return info;
}
