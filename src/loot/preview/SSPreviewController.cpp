#include "loot/preview/SSPreviewController.h"

#include "battle/fight/scene/acts/Performer.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/util/ElementAt.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolder.h"
#include "profile/SamplePlayer.h"
#include "resources/loading/QelResourceManager.h"
#include "resources/quality/QelLODManager.h"
#include "roster/tiles/Portraits.h"
#include "roster/tiles/RarityStars.h"
#include "superstars/WrestlerDisplay.h"
#include "superstars/rules/TrainerBuffs.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "superstars/stage/CharacterLoader.h"
#include "superstars/stage/CharacterModelScript.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// The acts of the ring turn him towards his opponent by themselves; the stage's own clips do not.
constexpr float yawOfActs = -64;

void FillSample(SSPreviewController& preview) {
    MakeSamplePlayer();
    preview.Show(SSPreviewList::GetAdvertised(true));
}

/// The move that the loot machine points out, or else his first. Like his talent, it is shown at its best.
std::string DescribeMove(const SSPreviewEntry& entry, const WrestlerItem& wrestler) {
    const std::vector<WrestlerItem::AbilityResult> moves = wrestler.GetAllAbilities();
    if (moves.empty()) return "";
    const auto named = std::ranges::find(entry.features, FeatureType::MOVE, &GachaFeaturedFeature::type);
    AbilityPtr move = named == entry.features.end() ? nullptr : ElementAt(moves, named->move_index).ability;
    if (!move) move = moves.front().ability;
    move->storedLevel = AbilityItem::levelCap;
    return FillText("!!NAMED_VALUE",
                    {fmt::format("<b>{}</b>", QelLocalization::Get(move->Form->Name)), move->GetParsedDescription()});
}

/// A picture and what it stands for. What the panel always shows needs none.
std::string DescribeFeature(const GachaFeaturedFeature& feature, const WrestlerItem& wrestler) {
    const auto write = [](std::string_view picture, std::string_view text) {
        return picture.empty() ? "" : fmt::format("<sprite=\"{}\">\u00a0{}", picture, text);
    };
    const EraAndStableData* era = wrestler.Form->GetEraData();
    switch (feature.type) {
    case FeatureType::HP: return write("icons/heart", QelLocalization::GetFormattedNumber(wrestler.HP()));
    case FeatureType::GEM:
        return write(SharedSpritesHolder::Instance()->GetInlineClassIconName(feature.stats_type),
                     QelLocalization::GetFormattedNumber(wrestler.GetStatForGemType(feature.stats_type)));
    case FeatureType::ERA: return era ? write(era->LogoTexture, QelLocalization::Get(era->Name)) : "";
    case FeatureType::SS_LINK:
    case FeatureType::LT_BOOST: return write(feature.logo_texture, "");
    case FeatureType::TRAINER_SKILL: {
        const std::string& groupId = wrestler.Form->SSGroupID;
        const auto buffs = TrainerBuffs::GetActiveBuffsAsTrainer(groupId, feature.trainer_talent, true);
        return buffs.empty() ? "" : buffs.front().Desc;
    }
    default: return "";
    }
}

std::string DescribeFeatures(const SSPreviewEntry& entry, const WrestlerItem& wrestler) {
    std::string text;
    for (const GachaFeaturedFeature& feature : entry.features) {
        const std::string fact = DescribeFeature(feature, wrestler);
        if (!fact.empty()) text += (text.empty() ? "" : "  ") + fact;
    }
    return text;
}

}  // namespace

SCREEN("loot_superstar_preview", SSPreviewController, FillSample);

void SSPreviewController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, figure, poster, characterTexture, superstarName, nickname, talent, salesText, facts, firstMove, stars,
           classIcon, classColored, skinIcon, showTween, hideTween, previewDelay);
    ACTIONS(f, OnClickPoster);
}

bool SSPreviewController::ShowFeatured(const GachaEventData& event) {
    Show(SSPreviewList::GetFeatured(event));
    return !entries.empty();
}

void SSPreviewController::Show(std::vector<SSPreviewEntry> newEntries) {
    entries = std::move(newEntries);
    // The loot list fills itself again whenever the player comes back to it.
    if (currentIndex >= entries.size()) currentIndex = 0;
    GetObject().SetActive(!entries.empty());
    Restart();
}

void SSPreviewController::Restart() {
    turns.Stop();
    if (!entries.empty()) turns = StartRoutine(TakeTurns());
}

Routine SSPreviewController::TakeTurns() {
    for (;; currentIndex = (currentIndex + 1) % entries.size()) {
        const SSPreviewEntry& entry = entries[currentIndex];
        const WrestlerPtr wrestler = entry.MakeWrestler();
        co_await Answer([&](Completion shown) { ShowFigure(*wrestler, shown); });
        ShowPanel(entry, *wrestler);
        showTween->Play();
        do {
            co_await Seconds(previewDelay / 2);
            Perform(ToLower(wrestler->Look().IntroWrestlerAnimator));
            co_await Seconds(previewDelay / 2);
        } while (entries.size() == 1);
        co_await hideTween->PlayAndWait();
    }
}

void SSPreviewController::ShowFigure(const WrestlerItem& wrestler, Completion shown) {
    const bool isFlat = QelLODManager::IsLowEndDevice();
    poster->SetActive(isFlat);
    figure->GetObject().SetActive(!isFlat);
    ShowPortrait(characterTexture, wrestler.Look().PortraitTextureBig);
    if (isFlat) return shown.Done();
    figure->Load(wrestler, Completion(this, [this, shown](Outcome outcome) {
                     poster->SetActive(outcome == Outcome::Failed);
                     if (outcome == Outcome::Failed) figure->Clear();
                     if (outcome == Outcome::Done) Perform("entrance");
                     shown.Done();
                 }));
}

// In the ring he has an entrance of his own, so he leaves the stage's clips for the ring's acts. If these lack the one
// that is asked for, he taunts.
void SSPreviewController::Perform(std::string_view act) {
    const Ref<CharacterModelScript> model = figure->GetModel();
    if (!model) return;
    Ref<Performer> performer = model->GetComponent<Performer>();
    if (!performer) {
        model->GetAnimator().SetEnabled(false);
        figure->SetYaw(yawOfActs);
        performer = model->GetObject().AddComponent<Performer>();
        performer->Place({});
    }
    performer->Perform(performer->FindAct(act) ? act : "taunt");
}

void SSPreviewController::ShowPanel(const SSPreviewEntry& entry, WrestlerItem& wrestler) {
    const WrestlerData& form = *wrestler.Form;
    superstarName->SetText(form.Name());
    nickname->SetText(form.SSGroup->Title);
    salesText->SetText(entry.GetSalesText());
    classIcon->SetSprite(SharedSpritesHolder::Instance()->GetClassIcon(wrestler.GetMainGemType()));
    for (const Ref<Image> image : classColored) image->SetColor(WrestlerDisplay::GetClassColor(wrestler));
    SetEarnedStars(*stars, form.Rarity);
    talent->SetText(FillText("{0}", {wrestler.MaxOutWrestler()}));
    facts->SetText(DescribeFeatures(entry, wrestler));
    firstMove->SetText(DescribeMove(entry, wrestler));
    skinIcon->GetObject().GetParent()->SetActive(entry.skin != nullptr);
    if (entry.skin) ShowPortrait(skinIcon, entry.skin->SkinVisual->SkinIcon);
}

void SSPreviewController::OnClickPoster() {
    if (entries.empty()) return;
    const WrestlerData* form = entries[currentIndex].FindForm();
    const PosterDataManager& posters = PosterDataManager::Instance();
    // Of a superstar with several posters, the advertised one opens.
    const PosterData* poster = posters.GetPosterByWrestlerID(form->ID);
    if (!poster) poster = posters.GetPosterBySSGroupId(form->SSGroupID);
    UIManager::Instance()->QueuePush("frontEnd_poster_detail",
                                     ScreenInfo()
                                         .Add("poster", poster)
                                         .Add("wrestler", std::make_shared<WrestlerItem>(*form))
                                         .Add("showDetails", true));
}
