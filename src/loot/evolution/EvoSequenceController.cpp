#include "loot/evolution/EvoSequenceController.h"

#include <fmt/format.h>

#include <set>

#include "core/json/FieldReaders.h"
#include "core/util/Strings.h"
#include "engine/scene/World.h"
#include "engine/storage/Preferences.h"
#include "net/api/MessageHandlers.h"
#include "net/protocol/PromotionRecords.h"
#include "profile/EconomyEvents.h"
#include "profile/PlayerInfoScript.h"
#include "profile/account/OfPlayer.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/screens/UIManager.h"

namespace {

constexpr std::string_view screenName = "frontEnd_evoSequence";
/// It holds group ids between commas.
constexpr std::string_view activatesKey = "qel_new_activates";
/// It holds a JSON object of records by group id.
constexpr std::string_view promotesKey = "qel_new_promotes";

/// The promotions that have been presented since the game began. Their records stay stored until the details tab has
/// shown them too.
struct PresentedPromotions {
    std::set<std::string> groupIds;
};

void Store(std::string_view key, std::string_view text) {
    Preferences::SetString(OfPlayer(key), text);
    Preferences::Save();
}

std::vector<std::string> ReadActivates() {
    const std::string text = Preferences::GetString(OfPlayer(activatesKey));
    return text.empty() ? std::vector<std::string>() : Split(text, ',');
}

void WriteActivates(const std::vector<std::string>& groupIds) {
    Store(activatesKey, fmt::to_string(fmt::join(groupIds, ",")));
}

JsonObject ReadPromotes() {
    const std::optional<JsonValue> json = ParseJson(Preferences::GetString(OfPlayer(promotesKey)));
    return json && json->is_object() ? json->as_object() : JsonObject();
}

void OnWrestlerPromoted(const WrestlerPromotedMessage& message) {
    GRResourceData& inventory = GRResourceData::Current();
    const WrestlerItem promoted(message.wrestler, nullptr);
    const WrestlerPtr previous = inventory.GetWrestlerBySSGroupID(promoted.Form->SSGroupID);
    if (previous && previous->Form != promoted.Form) EvoSequenceController::QueuePromotePresentation(*previous);

    const WrestlerPtr wrestler = inventory.ProcessEvoWrestler(message.wrestler);
    Analytics::TrackCharacterPromote(*wrestler, inventory.OnGoingTransactionID);
    // The save names the selected superstar and the line-ups by their forms.
    PlayerInfoScript::SaveGR();
}
MESSAGE_HANDLER(OnWrestlerPromoted);

}  // namespace

void EvoSequenceController::QueueActivatePresentation(const std::string& groupId) {
    std::vector<std::string> groupIds = ReadActivates();
    if (std::ranges::count(groupIds, groupId) > 0) return;
    groupIds.push_back(groupId);
    WriteActivates(groupIds);
}

void EvoSequenceController::RemoveActivate(const std::string& groupId) {
    std::vector<std::string> groupIds = ReadActivates();
    if (std::erase(groupIds, groupId) > 0) WriteActivates(groupIds);
}

void EvoSequenceController::QueuePromotePresentation(const WrestlerItem& previous) {
    JsonObject promotes = ReadPromotes();
    promotes[previous.Form->SSGroupID] = previous.SaveToDict();
    Store(promotesKey, WriteJson(promotes));
    WorldService<PresentedPromotions>().groupIds.erase(previous.Form->SSGroupID);
}

void EvoSequenceController::RemovePromote(const std::string& groupId) {
    JsonObject promotes = ReadPromotes();
    if (!promotes.contains(groupId)) return;
    promotes.stable_erase(groupId);
    Store(promotesKey, WriteJson(promotes));
}

EvoSequenceMode EvoSequenceController::ShouldShowPresentation(const std::string& groupId) {
    if (std::ranges::count(ReadActivates(), groupId) > 0) return EvoSequenceMode::Activate;
    const bool isPresented = WorldService<PresentedPromotions>().groupIds.contains(groupId);
    return !isPresented && ReadPromotes().contains(groupId) ? EvoSequenceMode::Promote : EvoSequenceMode::None;
}

WrestlerPtr EvoSequenceController::TryGetPrevWrestler(const std::string& groupId) {
    const JsonObject records = ReadPromotes();
    const JsonObject* record = QZUtils::TryLoadDict(records, groupId);
    // The device may have kept a record through a change of the tables.
    if (!record || !WrestlerDataManager::Instance().GetData(QZUtils::LoadString(*record, "ID", ""), AllowNull))
        return nullptr;
    return std::make_shared<WrestlerItem>(*record, nullptr);
}

void EvoSequenceController::StartEvoEnhanceSequence(WrestlerPtr wrestler, EvoSequenceMode mode, Completion closed) {
    if (!wrestler) wrestler = GRResourceData::Current().GetCurrentWrestler();
    const std::string& groupId = wrestler->Form->SSGroupID;
    if (mode == EvoSequenceMode::Activate) RemoveActivate(groupId);
    if (mode == EvoSequenceMode::Promote) WorldService<PresentedPromotions>().groupIds.insert(groupId);

    ScreenInfo info;
    info.Add("wrestler", wrestler).Add("mode", mode).Add("callback", std::move(closed));
    UIManager::Instance()->QueuePush(screenName, info, true);
}

bool EvoSequenceController::IsEvoActive() {
    return UIManager::Instance()->IsOpen(screenName);
}
