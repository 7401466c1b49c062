#include "social/factions/tiles/FactionMessageTiles.h"

#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolder.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/rules/CountdownTexts.h"
#include "resources/loading/ShowPicture.h"
#include "roster/tiles/Portraits.h"
#include "social/chat/ChatChannel.h"
#include "social/chat/ChatChannelManager.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/FactionActions.h"
#include "social/factions/SampleFaction.h"
#include "social/factions/protocol/AllianceHelpChat.h"
#include "social/factions/protocol/FactionChatEntry.h"
#include "social/factions/protocol/MileStoneChatEntry.h"
#include "social/factions/protocol/TrainerBuildsChatEntry.h"
#include "social/factions/tiles/FactionMemberTileController.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

using EType = ChatEntryInfo::EType;

void ShowPortraitOf(std::string_view formId, Image& image) {
    const WrestlerData* form = WrestlerDataManager::Instance().GetData(formId, AllowNull);
    image.GetObject().SetActive(form != nullptr);
    if (form) ShowPortrait(image, form->SSGroup->PortraitTexture);
}

/// "Comet and Diva"
std::string JoinNames(const std::vector<std::string>& formIds) {
    std::string names;
    for (const std::string& id : formIds) {
        const WrestlerData* form = WrestlerDataManager::Instance().GetData(id, AllowNull);
        if (!form) continue;
        names = names.empty() ? form->Name() : FillText("!!FACTION_NAMES_AND", {names, form->Name()});
    }
    return names;
}

/// Only the leader's words carry his role.
std::string GetShownRole(const ChatEntryInfo& entry) {
    const AllianceUserPtr author = AllianceManager::Instance()->GetAllianceUserData(entry.UDID);
    return author && author->Role == FactionRoles::Leader ? author->GetRoleName() : "";
}

std::string DescribeMilestone(const MileStoneChatEntry& entry) {
    const std::string level = QelLocalization::Get(entry.LevelName);
    const std::string event = QelLocalization::Get(entry.EventName);
    return FillText(entry.Message, {{"player_name", entry.UserName},
                                    {"size", entry.RosterSize},
                                    {"boss_ss_name", FillText("!!NAME_WITH_NOTE", {JoinNames(entry.SSIDs), level})},
                                    {"book_name", event},
                                    {"player_ss_name", JoinNames(entry.SSIDs_Player)},
                                    {"fc_name", event},
                                    {"fc_score", entry.Score}});
}

/// The shared superstar with those trainers. It is null if this game does not know him.
WrestlerPtr BuildShared(const TrainerBuildsChatEntry& build) {
    const WrestlerData* form = WrestlerDataManager::Instance().GetData(build.SSID, AllowNull);
    if (!form) return nullptr;
    const auto wrestler = std::make_shared<WrestlerItem>(*form);
    wrestler->ResetTrainerSlot();
    const std::vector<std::string> trainers = Split(build.Message, ',');
    for (size_t slot = 0; slot < std::min(trainers.size(), wrestler->Trainers.size()); ++slot) {
        const std::vector<std::string> parts = Split(trainers[slot], ':');
        if (parts.size() == 2)
            wrestler->Trainers[slot] = Trainer{parts[0], QZUtils::ParseInvariantDefault<int>(parts[1])};
    }
    return wrestler;
}

/// Fills the tile with the first entry of the sample's chat that it can show.
template <class Entry, class Tile>
void FillFromSampleChat(Tile& tile) {
    MakeSampleFaction();
    for (const ChatChannel::Entry& entry :
         ChatChannelManager::Instance()->GetChannel(ChatChannelType::FACTION).GetEntries()) {
        if (typeid(*entry) == typeid(Entry)) return tile.Populate(static_cast<const Entry&>(*entry));
    }
}

void FillHelpSample(FactionHelpTileController& tile) {
    MakeSampleFaction();
    tile.Populate(std::make_shared<AllianceHelpChat>(AllianceManager::Instance()->GetHealRequests().front(), "me"));
}

}  // namespace

SCREEN("frontEnd_faction_noticeTile", FactionNoticeTileController,
       (FillFromSampleChat<FactionChatEntry, FactionNoticeTileController>));
SCREEN("frontEnd_faction_helpTile", FactionHelpTileController, FillHelpSample);
SCREEN("frontEnd_faction_achievementTile", FactionAchievementTileController,
       (FillFromSampleChat<MileStoneChatEntry, FactionAchievementTileController>));
SCREEN("frontEnd_faction_trainerBuildTile", FactionTrainerShareTileScript,
       (FillFromSampleChat<TrainerBuildsChatEntry, FactionTrainerShareTileScript>));

// The class of the entry decides, because a message may name a type that its channel does not read as such.
std::string_view FactionMessageTileData::GetTemplateName() const {
    const ChatEntryInfo* entry = chatInfo.get();
    if (dynamic_cast<const AllianceHelpChat*>(entry)) return "frontEnd_faction_helpTile";
    if (dynamic_cast<const TrainerBuildsChatEntry*>(entry)) return "frontEnd_faction_trainerBuildTile";
    if (dynamic_cast<const MileStoneChatEntry*>(entry)) return "frontEnd_faction_achievementTile";
    const auto saidByPlayers = {EType::Chat, EType::FactionFeud_Chat, EType::TrainerBuilds_v2};
    const bool isSaid = std::ranges::count(saidByPlayers, entry->Type) > 0;
    return isSaid ? "frontEnd_chatEntry_tile" : "frontEnd_faction_noticeTile";
}

void FactionMessageTileData::Fill(SceneObject& tile) const {
    if (const auto chat = tile.GetComponent<GXUIChatEntryItem>()) {
        // Not every server adds the author's picture to his words.
        const AllianceUserPtr author = AllianceManager::Instance()->GetAllianceUserData(chatInfo->UDID);
        return chat->Show(chatInfo, GetShownRole(*chatInfo), author ? author->ProfilePicID : "");
    }
    if (const auto help = tile.GetComponent<FactionHelpTileController>())
        return help->Populate(std::static_pointer_cast<const AllianceHelpChat>(chatInfo));
    if (const auto milestone = tile.GetComponent<FactionAchievementTileController>())
        return milestone->Populate(static_cast<const MileStoneChatEntry&>(*chatInfo));
    if (const auto build = tile.GetComponent<FactionTrainerShareTileScript>())
        return build->Populate(static_cast<const TrainerBuildsChatEntry&>(*chatInfo));
    tile.GetComponent<FactionNoticeTileController>()->Populate(*chatInfo);
}

void FactionNoticeTileController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, systemMessage, systemTimeStamp);
}

void FactionNoticeTileController::Populate(const ChatEntryInfo& entry) {
    systemMessage->SetText(entry.Message);
    systemTimeStamp->SetText(CountdownTexts::BuildTimeAgoString(entry.TimeOfSubmission));
}

void FactionHelpTileController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, helpProfileIcon, helpProgressBar, helpMessage, helpProgress, helpTimeStamp, helpButtonRoot,
           helpAcceptedRoot, heartsHeld);
    ACTIONS(f, OnClickHelp);
}

void FactionHelpTileController::Populate(const std::shared_ptr<const AllianceHelpChat>& newRequest) {
    request = newRequest;
    const WrestlerData* form = WrestlerDataManager::Instance().GetData(request->WrestlerId, AllowNull);
    const char* text = request->isUser ? "!!FACTION_HELP_YOU_ASK" : "!!FACTION_HELP_ASKS";
    helpMessage->SetText(FillText(text, {{"player", request->UserName}, {"wrestler", form ? form->Name() : ""}}));
    const AllianceUserPtr asker = AllianceManager::Instance()->GetAllianceUserData(request->UDID);
    ShowPicture(asker ? PlayerPictures::GetPath(*asker) : "", helpProfileIcon);
    helpProgress->SetText(FillText("{0} / {1}", {request->ProgressCurrent, request->ProgressMax}));
    helpProgressBar->SetFillAmount(static_cast<float>(request->ProgressCurrent) /
                                   static_cast<float>(std::max(request->ProgressMax, 1)));
    helpTimeStamp->SetText(CountdownTexts::BuildTimeAgoString(request->TimeOfSubmission));
    helpButtonRoot->SetActive(request->CanClick());
    helpAcceptedRoot->SetActive(request->SelfClicked || request->IsComplete());
    GRResourceData::Current().onProcessInventoryUpdate.Connect(this, &FactionHelpTileController::ShowHearts);
    ShowHearts(false);
}

void FactionHelpTileController::ShowHearts(bool /*isPartial*/) {
    heartsHeld->SetText(FillText("!!HEARTS_HELD", {GRResourceData::Current().HealthPack()}));
}

void FactionHelpTileController::OnClickHelp() {
    if (GRResourceData::Current().HealthPack() < 1) return ToolTip::Show(*helpButtonRoot, "!!GUILD_NO_HEART_WARNING");
    FactionActions::AcceptHealRequest(request->UDID, request->WrestlerId);
}

void FactionAchievementTileController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, msSSImage, msIcon, message, timeStamp);
}

void FactionAchievementTileController::Populate(const MileStoneChatEntry& entry) {
    ShowPortraitOf(entry.SSID, *msSSImage);
    const Ref<SharedSpritesHolder> sprites = SharedSpritesHolder::Instance();
    const SpritePtr ownIcon = sprites->GetFactionMileStoneSprite(entry.TextureName);
    msIcon->SetSprite(ownIcon ? ownIcon : sprites->GetFactionMileStoneSprite("icons/trophy"));
    message->SetText(DescribeMilestone(entry));
    timeStamp->SetText(CountdownTexts::BuildTimeAgoString(entry.TimeOfSubmission));
}

void FactionTrainerShareTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, mainSSPortrait, trainerSSPortraits, lockIcons, titleText, userName, timeStamp);
    ACTIONS(f, OnClickInfo);
}

void FactionTrainerShareTileScript::Populate(const TrainerBuildsChatEntry& build) {
    const std::string role = GetShownRole(build);
    userName->SetText(role.empty() ? build.UserName : fmt::format("{} [{}]", build.UserName, role));
    timeStamp->SetText(CountdownTexts::BuildTimeAgoString(build.TimeOfSubmission));
    mMainWrestler = BuildShared(build);
    titleText->SetText(
        FillText("!!TRAINERS_SHARE_BUILD_V2", {{"ss_name", mMainWrestler ? mMainWrestler->Form->Name() : ""}}));
    ShowPortraitOf(build.SSID, *mainSSPortrait);
    for (size_t slot = 0; slot < trainerSSPortraits.size(); ++slot) {
        const Trainer* trainer = mMainWrestler ? mMainWrestler->GetTrainerAt(static_cast<int>(slot)) : nullptr;
        ShowPortraitOf(trainer ? trainer->wrestlerID() : "", *trainerSSPortraits[slot]);
        // They tell the reader which slots he has not opened yet.
        lockIcons[slot]->SetActive(
            MiscParams::IsTrainerSlotLocked(static_cast<int>(slot), GRResourceData::Current().GetRankLevel()));
    }
}

void FactionTrainerShareTileScript::OnClickInfo() {
    if (mMainWrestler)
        UIManager::Instance()->QueuePush("frontEnd_ss_trainers_info", ScreenInfo().Add("wrestler", mMainWrestler));
}
