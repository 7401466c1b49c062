// The form of a faction: on a tab for a player without one, who founds his own there, and on a screen for members.

#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/PlayerText.h"
#include "core/text/ProfanityFilterData.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/InputField.h"
#include "profile/tables/CurrencyData.h"
#include "resources/loading/ShowPicture.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/FactionActions.h"
#include "social/factions/FactionEvents.h"
#include "social/factions/RecruitmentStatus.h"
#include "social/factions/SampleFaction.h"
#include "social/factions/rules/FactionName.h"
#include "social/factions/tables/AllianceLogoData.h"
#include "social/factions/tables/FactionPermissionData.h"
#include "store/Upsell.h"
#include "ui/framework/menus/UITabScreen.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/PricePlate.h"

namespace {

/// Founds a faction. A member changes his own with it, as far as his role allows.
class FactionEditView : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, logo, logoButton, logoPencil, factionName, messageOfTheDay, recruitingMessage, factionNameValidation);
        FIELDS(f, messageOfTheDayCharCount, recruitingMessageCharCount, recruitmentStatusTitle);
        FIELDS(f, recruitmentStatusSubtitle, prevButton, nextButton, createButton, confirmButton);
        ACTIONS(f, OnClickLogo, OnClickStatus, OnClickCreate, OnClickConfirm);
    }

    void OnFirstFrame() override {
        const AlliancePtr own = AllianceManager::Instance()->GetPlayerAlliance();
        if (own) before = faction = *own;
        factionName->SetText(faction.Name);
        messageOfTheDay->SetText(faction.Headline);
        recruitingMessage->SetText(faction.Description);
        const std::array fields{factionName, messageOfTheDay, recruitingMessage};
        for (size_t i = 0; i < fields.size(); ++i) {
            fields[i]->validator = PlayerText::KeepAllowed;
            fields[i]->onValueChanged.Connect(this, [this](const std::string&) { ShowRules(); });
            fields[i]->onSubmit.Connect(this, [next = fields[(i + 1) % fields.size()]](const std::string&) {
                if (next->GetText().empty() && next->IsInteractable()) next->Focus();
            });
        }
        const auto isFree = [&](const AllianceLogoData& logo) { return faction.IsLogoAvailable(logo.Filename); };
        const AllianceLogoData* firstLogo = AllianceLogoDataManager::Instance().Find(isFree);
        if (!own && firstLogo) faction.Symbol = firstLogo->Name;
        ShowRules();
        ShowLogo();
        ShowStatus();
        ShowRights(own != nullptr);
    }

private:
    void ShowRights(bool isMember) {
        const FactionPermissionData& rights = AllianceManager::Instance()->GetPermissions();
        const bool mayEditDetails = !isMember || rights.EditFactionDetails;
        logoButton->SetInteractable(mayEditDetails);
        logoPencil->SetActive(mayEditDetails);
        factionName->SetInteractable(!isMember);
        factionNameValidation->GetObject().SetActive(!isMember);
        messageOfTheDay->SetInteractable(mayEditDetails);
        recruitingMessage->SetInteractable(mayEditDetails);
        prevButton->SetActive(!isMember || rights.EditFactionStatus);
        nextButton->SetActive(!isMember || rights.EditFactionStatus);
        createButton->GetObject().SetActive(!isMember);
        createButton->SetPrice(CurrencyIds::SoftCurrency, MiscParams::AllianceCreateCost());
        confirmButton->SetActive(isMember);
    }

    std::string GetName() const { return PlayerText::Clean(factionName->GetText()); }

    /// The rules that the name keeps turn green.
    void ShowRules() {
        const std::string name = GetName();
        const int length = PlayerText::GetLength(name);
        const std::pair<const char*, bool> rules[] = {
            {"!!FACTION_NAME_VALIDATE_LENGTH", length >= FactionName::shortest && length <= FactionName::longest},
            {"!!FACTION_NAME_VALIDATE_NO_SPECIAL", !name.empty() && FactionName::IsPlain(name)},
            {"!!FACTION_NAME_VALIDATE_PROFANITY",
             !name.empty() && !ProfanityFilterDataManager::Instance().ContainsProfanity(name)}};
        std::string lines;
        for (const auto& [rule, isKept] : rules) {
            const std::string text = FillText(rule, {FactionName::shortest, FactionName::longest});
            lines += fmt::format("<color={}>{}</color>\n", isKept ? "greenShade" : "inkSoft", text);
        }
        factionNameValidation->SetText(Trim(lines));
        ShowCount(*messageOfTheDay, *messageOfTheDayCharCount);
        ShowCount(*recruitingMessage, *recruitingMessageCharCount);
    }

    static void ShowCount(const InputField& field, Label& count) {
        const int length = PlayerText::GetLength(field.GetText());
        const char* color = length < longestFactionMessage ? "inkSoft" : "red";
        count.SetText(fmt::format("<color={}>{}</color> / {}", color, length, longestFactionMessage));
    }

    void SetLogo(const AllianceLogoData* chosen) {
        faction.Symbol = chosen->Name;
        ShowLogo();
    }

    void ShowLogo() { ShowPicture(AllianceLogoDataManager::Instance().GetPicture(faction.Symbol), logo); }

    void ShowStatus() {
        const RecruitmentStatus& status = RecruitmentStatus::Of(faction);
        recruitmentStatusTitle->SetTemplateText(status.title);
        recruitmentStatusSubtitle->SetTemplateText(status.subtitle);
    }

    void OnClickStatus(int direction) {
        const auto count = std::ssize(recruitmentStatuses);
        const auto index = &RecruitmentStatus::Of(faction) - recruitmentStatuses.data();
        faction.RecruitmentStatus = recruitmentStatuses[(index + direction + count) % count].serverParam;
        ShowStatus();
    }

    void OnClickLogo() {
        const Callback<const AllianceLogoData*> chosen(this, &FactionEditView::SetLogo);
        const AllianceLogoDataManager& logos = AllianceLogoDataManager::Instance();
        const AllianceLogoData* current = logos.GetDataByName(faction.Symbol);
        if (!current) current = logos.GetData(0);
        if (!current) return;
        UIManager::Instance()->QueuePush("frontEnd_allianceChooseLogo",
                                         ScreenInfo().Add("logoData", current).Add("chooseLogoCallback", chosen));
    }

    /// Says at the field what is wrong with a text that others must not read.
    static bool CheckText(InputField& field, bool isFit, const char* fault) {
        if (isFit) return true;
        ToolTip::Show(field.GetObject(), fault);
        SimplePopupController::PlayErrorSound();
        return false;
    }

    bool CheckTexts() {
        const ProfanityFilterDataManager& words = ProfanityFilterDataManager::Instance();
        const auto isPolite = [&](const Ref<InputField>& field) { return !words.ContainsProfanity(field->GetText()); };
        return CheckText(*factionName, FactionName::IsFit(GetName()), "!!GUILD_REQUIREMENT_WARN_NAME") &&
               CheckText(*messageOfTheDay, isPolite(messageOfTheDay), "!!CREATE_ALLIANCE_FAILED_PROFANITY") &&
               CheckText(*recruitingMessage, isPolite(recruitingMessage), "!!CREATE_ALLIANCE_FAILED_PROFANITY");
    }

    void OnClickCreate() {
        if (!CheckTexts()) return;
        const UpsellJob price{CurrencyIds::SoftCurrency, MiscParams::AllianceCreateCost()};
        price.Start(Completion(this, [this](Outcome outcome) {
            if (outcome == Outcome::Done && !sending.IsActive()) sending = StartRoutine(Create());
        }));
    }

    Routine Create() {
        const auto op = FactionActions::MakeChange(CreateAllianceRequest{.name = GetName(),
                                                                         .description = recruitingMessage->GetText(),
                                                                         .headline = messageOfTheDay->GetText(),
                                                                         .symbol = faction.Symbol,
                                                                         .status = faction.RecruitmentStatus,
                                                                         .tag = GetName()});
        co_await op->SendAndBlock();
        if (op->succeeded) Analytics::TrackAllianceDataV2("Create");
    }

    void OnClickConfirm() {
        if (CheckTexts() && !sending.IsActive()) sending = StartRoutine(SendChanges());
    }

    /// The changes go one by one, each after the last reply. If one is refused, the form stays open.
    Routine SendChanges() {
        std::vector<std::pair<ServerOp, const char*>> changes;
        if (faction.Symbol != before.Symbol)
            changes.emplace_back(FactionActions::MakeChange(SetAllianceSymbolRequest{faction.Symbol}),
                                 "edit_faction_logo");
        if (messageOfTheDay->GetText() != before.Headline)
            changes.emplace_back(FactionActions::MakeChange(SetAllianceHeadlineRequest{messageOfTheDay->GetText()}),
                                 "edit_day_message");
        if (recruitingMessage->GetText() != before.Description)
            changes.emplace_back(
                FactionActions::MakeChange(SetAllianceDescriptionRequest{recruitingMessage->GetText()}),
                "edit_recruiting _message");
        if (faction.RecruitmentStatus != before.RecruitmentStatus)
            changes.emplace_back(FactionActions::MakeChange(SetAllianceStatusRequest{faction.RecruitmentStatus}),
                                 "edit_joiner_policy");
        for (const auto& [op, type] : changes) {
            co_await op->SendAndBlock();
            if (!op->succeeded) co_return;
            Analytics::TrackAllianceDataV2("attribute", {{"attribute_type", type}});
        }
        UIManager::Instance()->QueuePop();
    }

    Ref<Image> logo;
    Ref<Button> logoButton;
    Ref<InputField> factionName, messageOfTheDay, recruitingMessage;
    Ref<Label> factionNameValidation, messageOfTheDayCharCount, recruitingMessageCharCount;
    Ref<Label> recruitmentStatusTitle, recruitmentStatusSubtitle;
    Ref<SceneObject> logoPencil, prevButton, nextButton, confirmButton;
    Ref<PricePlate> createButton;

    /// The faction when the form was opened.
    AllianceData before;
    /// What the form says now, but for the texts in its fields.
    AllianceData faction;
    RoutineHandle sending;
};
COMPONENT(FactionEditView);

class FactionEditController : public UIScreen {};
class FactionEditViewController : public UITabScreen {};

ScreenInfo MakeFoundingSample() {
    MakeSampleFaction();
    AllianceManager::Instance()->SetPlayerAlliance({});
    return {};
}

}  // namespace

SCREEN("frontEnd_allianceCreate", FactionEditController, MakeFactionSample);
SCREEN("frontEnd_allianceCreate_tab", FactionEditViewController, MakeFoundingSample);
