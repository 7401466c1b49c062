#include "modes/pve/tiles/ModeSelectTiles.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "effects/ParticleCanvasController.h"
#include "engine/canvas/Image.h"
#include "engine/layout/LayoutElement.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "icons/ItemIcons.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/LimitedTimeLeagueManager.h"
#include "modes/pve/rules/CampaignRoute.h"
#include "modes/pve/screens/ModeSelectPVEController.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tiles/LeaguePostcard.h"
#include "profile/PlayerInfoScript.h"
#include "resources/audio/QelSoundPlayer.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/Countdown.h"

COMPONENT(PVEChapterTileScript);
COMPONENT(PVEEventTileScript);

namespace {

using Campaign::GetDifficultyName;

int GetTileDifficulty() {
    return GRPlayerData::Current().SelectedDifficulty;
}

std::string FormatStars(StarProgress stars) {
    return FillText("{0} / {1}", {stars.CurrentStars, stars.TotalStars});
}

void SpawnEffect(const TemplateRef<>& effect, Ref<SceneObject> place) {
    const Ref<ParticleCanvasController> canvas = ParticleCanvasController::Instance();
    if (const Ref<SceneObject> prototype = effect.FindPrototype(); prototype && canvas)
        canvas->SpawnVFX(*prototype, place, false);
}

}  // namespace

void PVEChapterTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, button, postcard, chapterNameText, recPowerText, progressText, lockedReasonText, hardStampText);
    FIELDS(f, progressBar, unlockedGroupObj, lockedGroupObj, nextMark);
    FIELDS(f, introTween, rattleTween, unlockTween, unlockHardTween, unlockVFXTemplate);
    ACTIONS(f, OnClickTile);
}

void PVEChapterTileScript::Populate(const LeagueData& shown, StarProgress progress, bool next) {
    league = &shown;
    isNext = next;
    postcard->Show(shown);
    chapterNameText->SetText(QelLocalization::Get(shown.Name));
    const QuestData* first = CampaignRoute::GetFirstQuest(shown, GetTileDifficulty());
    recPowerText->SetText(FillText("{0}", {first ? first->GetRecommendedTalentScore(true) : 0}));
    progressText->SetText(FormatStars(progress));
    progressBar->SetFillAmount(progress.GetRate());
    lockedReasonText->SetText(GetLockedReason());
    SetLocked(!Campaign::Progress().IsLeagueUnlocked(GetTileDifficulty(), league));
}

std::string PVEChapterTileScript::GetLockedReason() const {
    if (GetTileDifficulty() > 0)
        return FillText("!!PVE_CHAPTER_LOCKED_HARD", {GetDifficultyName(GetTileDifficulty() - 1)});
    const QuestData* gate = QuestDataManager::Instance().FindQuestThatUnlocks(league->ID);
    if (!gate) return QelLocalization::Get("!!LEAGUE_LOCKED");
    return FillText("!!PVE_CHAPTER_LOCKED_NORMAL", {QelLocalization::Get(gate->League->Name)});
}

void PVEChapterTileScript::SetLocked(bool locked) {
    button->SetInteractable(!locked);
    lockedGroupObj->SetActive(locked);
    unlockedGroupObj->SetActive(!locked);
    nextMark->SetActive(isNext && !locked);
}

void PVEChapterTileScript::OnClickTile() {
    if (!lockedGroupObj->IsActiveSelf()) ModeSelectPVEController::ProceedToCylinderMap(*league, GetTileDifficulty());
}

void PVEChapterTileScript::PlayIntro() {
    introTween->Play();
}

Routine PVEChapterTileScript::PlayUnlockTween() {
    co_await rattleTween->PlayAndWait();
    SetLocked(false);
    FireUnlockVFX();
    co_await unlockTween->PlayAndWait();
}

Routine PVEChapterTileScript::PlayUnlockHardTween(int difficulty) {
    hardStampText->SetText(FillText("!!PVE_DIFFICULTY_OPEN", {GetDifficultyName(difficulty)}));
    FireUnlockVFX();
    co_await unlockHardTween->PlayAndWait();
}

void PVEChapterTileScript::FireUnlockVFX() {
    SpawnEffect(unlockVFXTemplate, GetObject());
}

void PVEEventTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, button, postcard, eventNameText, eventDescText, powerText, progressText, hardModeText, lockedText);
    FIELDS(f, timerText, featuredItems, hardModeBadge, timerGroup, lockedGroup, progressGroup, newBadgeObj);
    FIELDS(f, chapterGroup, chapterRoom, chapterTileTemplate, chapterHeight, ExpandTime, ExpandSound, CollapseSound);
    FIELDS(f, eventKind, details, rattleTween, unlockTween, unlockVFXTemplate);
    ACTIONS(f, OnClickTile);
}

// A tile that is switched off halfway would otherwise come back half unfolded.
void PVEEventTileScript::OnDisable() {
    activeTween.Stop();
    if (chapterRoom) SetUnfolded(isExpanded ? 1 : 0);
}

void PVEEventTileScript::Populate(const CircuitTileCell& cell) {
    tileData = cell;
    activeTween.Stop();
    for (const Ref<PVEChapterTileScript>& chapter : std::exchange(chapters, {})) Destroy(chapter->GetObject());
    isExpanded = isEnded = false;
    SetUnfolded(0);

    const int difficulty = GetTileDifficulty();
    const auto info = cell.ProgressInfo.find(difficulty);
    const bool isUnlocked = info != cell.ProgressInfo.end() && info->second.Unlocked;
    postcard->ShowBook(*cell.GetLeagues().back());
    ShowTexts(difficulty);
    ShowTimer();
    SetLocked(!isUnlocked);
    if (isUnlocked && cell.League->IsBook()) BuildChapters(info->second, difficulty);

    const bool isNew = LimitedTimeLeagueManager::IsNew(*cell.League);
    progressGroup->SetActive(!isNew);
    newBadgeObj->SetActive(isNew);
    if (isNew && isUnlocked) LimitedTimeLeagueManager::LogLastSeenTime(*cell.League);
}

void PVEEventTileScript::ShowTexts(int difficulty) {
    const LeagueData& league = *tileData.League;
    eventNameText->SetText(QelLocalization::Get(league.IsBook() ? league.BookName : league.Name));
    eventDescText->SetText(league.IsBook() ? QelLocalization::Get(league.BookDescription) : "");
    progressText->SetText(FormatStars(tileData.Progress));
    const TalentRange talent = tileData.GetRecommendedTalent(difficulty);
    powerText->SetText(FillText("{0} – {1}", {talent.min, talent.max}));
    hardModeBadge->SetActive(difficulty > 0);
    hardModeText->SetText(GetDifficultyName(difficulty));
    if (difficulty > 0) {
        lockedText->SetText(FillText("!!PVE_BOOK_LOCKED_HARD", {GetDifficultyName(difficulty - 1)}));
    } else if (!tileData.LeagueNameForUnlock.empty()) {
        lockedText->SetText(FillText("!!PVE_BOOK_LOCKED_NORMAL", {tileData.LeagueNameForUnlock}));
    } else {
        lockedText->SetText(QelLocalization::Get("!!ROSTER_SEC_COMING_SOON"));  // The server does not offer it yet.
    }
    for (size_t place = 0; place < featuredItems.size(); ++place) {
        const bool isFilled = place < league.BookFeatureItems.size();
        featuredItems[place]->GetObject().GetParent()->SetActive(isFilled);
        if (isFilled) ItemIcons::LoadTileIcon(featuredItems[place], league.BookFeatureItems[place]);
    }
}

void PVEEventTileScript::ShowTimer() {
    const LeagueData& league = *tileData.League;
    const bool hasTimer = league.QuestLine == QuestLineEnum::Event && league.IsLimitedTime();
    timerGroup->SetActive(hasTimer);
    eventKind->SetActive(hasTimer);
    if (!hasTimer) return timerText->Stop();
    const auto end = [this] {
        SetExpandCollapse(false);
        isEnded = true;
    };
    timerText->Start(QZUtils::EpochToDateTime(league.GetEndTimestamp()), {this, end});
}

void PVEEventTileScript::BuildChapters(const CircuitProgressInfo& info, int difficulty) {
    const GRPVEProgressionData& progress = Campaign::Progress();
    bool hasNext = false;
    for (const LeagueData* league : tileData.GetLeagues()) {
        const auto stars = info.Progress.find(league->ID);
        if (stars == info.Progress.end() || stars->second.TotalStars == 0) continue;
        const bool isNext = !hasNext && progress.IsLeagueUnlocked(difficulty, league) &&
                            progress.GetQuestStarCount(difficulty, league->GetBossQuest(difficulty)) < 1;
        hasNext |= isNext;
        chapters.push_back(chapterTileTemplate.Instantiate(chapterGroup));
        chapters.back()->Populate(*league, stars->second, isNext);
        chapters.back()->GetObject().SetActive(false);
    }
}

void PVEEventTileScript::OnClickTile() {
    if (IsLocked() || isEnded) return;
    if (chapters.empty()) {
        ModeSelectPVEController::ProceedToCylinderMap(*tileData.League, GetTileDifficulty());
    } else {
        SetExpandCollapse(!isExpanded);
    }
    OnClickEvent.Raise(this);
}

bool PVEEventTileScript::Holds(std::string_view id) const {
    if (!tileData.League || id.empty()) return false;
    return tileData.League->BookID == id || std::ranges::count(tileData.GetLeagues(), id, &LeagueData::ID) > 0;
}

Ref<PVEChapterTileScript> PVEEventTileScript::GetChapter(std::string_view leagueId) const {
    const auto found =
        std::ranges::find_if(chapters, [&](const auto& chapter) { return chapter->league->ID == leagueId; });
    return found == chapters.end() ? nullptr : *found;
}

bool PVEEventTileScript::IsLocked() const {
    return lockedGroup->IsActiveSelf();
}

void PVEEventTileScript::SetLocked(bool locked) {
    button->SetInteractable(!locked);
    lockedGroup->SetActive(locked);
    for (const Ref<SceneObject>& detail : details) detail->SetActive(!locked);
}

Routine PVEEventTileScript::PlayUnlockTween() {
    co_await rattleTween->PlayAndWait();
    SetLocked(false);
    SpawnEffect(unlockVFXTemplate, button->GetObject());
    co_await unlockTween->PlayAndWait();
}

void PVEEventTileScript::SetExpandCollapse(bool toExpand) {
    if (IsLocked() || IsTweening() || toExpand == isExpanded || chapters.empty() || isEnded) return;
    if (const auto sounds = QelSoundPlayer::Instance()) sounds->PlayOneShot(toExpand ? ExpandSound : CollapseSound);
    activeTween = StartRoutine(Unfold(toExpand));
}

Routine PVEEventTileScript::Unfold(bool toExpand) {
    isExpanded = toExpand;
    const Callback<float> apply(this, &PVEEventTileScript::SetUnfolded);
    co_await Ramp(toExpand ? 0 : 1, toExpand ? 1 : 0, ExpandTime, apply);
}

void PVEEventTileScript::SetUnfolded(float fraction) {
    const float shownChapters = fraction * static_cast<float>(chapters.size());
    chapterRoom->SetMin(Axis::Vertical, shownChapters * chapterHeight);
    for (size_t index = 0; index < chapters.size(); ++index) {
        if (!chapters[index]) continue;
        SceneObject& chapter = chapters[index]->GetObject();
        const bool wasShown = chapter.IsActiveSelf();
        chapter.SetActive(shownChapters > static_cast<float>(index) + 0.5f);
        if (!wasShown && chapter.IsActiveInHierarchy()) chapters[index]->PlayIntro();
    }
}
