/*
 * Passes a fight's messages to the banners and numbers that show them. Headlines wait in a queue
 * and share one banner, which `OnFrame` refills once it is free; the move's card, the turn line,
 * the gem counters and the numbers have their own and appear at once. Counters and numbers are
 * kept per side, with `PlayerType` as the index.
 */
#include "battle/fight/hud/messages/BattleMessagesController.h"

#include "battle/fight/hud/messages/BattleBanner.h"
#include "battle/fight/hud/messages/StatusDisplayController.h"
#include "battle/fight/rules/records/TurnRecords.h"
#include "core/text/FillText.h"
#include "core/text/TextFormat.h"
#include "engine/input/HitTest.h"
#include "engine/templates/Fields.h"
#include "icons/SharedSpritesHolderDW.h"
#include "resources/audio/SoundEffect.h"

COMPONENT(BattleMessagesController);

namespace {

/// The places of a number, in units from the middle towards its side. The first is the best.
constexpr std::array numberOffsets{130.f, 90.f, 45.f, 0.f, -45.f};
/// A head whose middle is within these radii of a number would be covered by it, or by its reason.
const Vec2 numberRoom(130, 100);

}  // namespace

void BattleMessagesController::Headline::Describe(Fields& f) {
    FIELDS(f, title, detail, picture, sound, seconds);
}

void BattleMessagesController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, Wave, WaveCleared, ExtraTurn, WildCard, Stunned, Reshuffle, SpecialPlayerSwitch, CalledOut);
    FIELDS(f, Pinned, Count, KickOut, CloseKickOut, SubmissionShow, SubmissionBreak, SubmissionSurvived, PartnerSave);
    FIELDS(f, Knockout, Pinfall, TapOut, Victory, Defeat, TitleMatch, NewChampion, belt);
    FIELDS(f, statusDisplay, headlineBanner, moveBanner, turnLine, GemCounters, numbers, numberDrop);
    FIELDS(f, moveSound, healSound);
}

void BattleMessagesController::Announce(const Headline& headline, PlayerType goodFor, std::string_view value) {
    // The queue keeps a pointer to the headline, which must therefore outlive its wait, but copies
    // the value, whose text may be gone by then.
    bannerQueue.push_back({&headline, goodFor, std::string(value)});
    // With an idle banner, the headline shows at once instead of a frame later.
    OnFrame();
}

void BattleMessagesController::OnFrame() {
    // Waits until the last headline has faded out completely, not just begun to.
    if (bannerQueue.empty() || !headlineBanner->IsGone()) return;
    // The item is moved out before the pop destroys it. The filled texts below live until the end
    // of the call to `Show`, which is enough, as the banner hands them to its labels there.
    const auto [headline, goodFor, value] = std::move(bannerQueue.front());
    bannerQueue.pop_front();
    headlineBanner->Show({FillText(headline->title, {value}), FillText(headline->detail, {value}), headline->picture},
                         goodFor == PlayerType::User, headline->seconds);
    PlaySoundEffect(headline->sound);
}

bool BattleMessagesController::IsAnnouncing() const {
    return !bannerQueue.empty() || headlineBanner->IsShown();
}

Hold BattleMessagesController::ShowBannerPowerMove(PlayerType side, std::string_view name, std::string_view description,
                                                   SpritePtr icon) {
    moveBanner->Show({name, description, std::move(icon)}, side == PlayerType::User);
    PlaySoundEffect(moveSound);
    // The card has no time limit, so this hides it. The check covers a hold that outlasts the
    // banner.
    return Hold([card = moveBanner] {
        if (card) card->Hide();
    });
}

void BattleMessagesController::Skip() {
    // Without this, the next headline in the queue would follow as soon as the current one had
    // faded.
    bannerQueue.clear();
    headlineBanner->Hide();
    moveBanner->Hide();
}

void BattleMessagesController::ShowTurnLine(PlayerType side, std::string_view text) {
    // A repeated text changes nothing, so callers may send it again without making the line slide
    // in anew.
    if (std::exchange(turnText, text) == text) return;
    text.empty() ? turnLine->Hide() : turnLine->Show({text}, side == PlayerType::User);
}

void BattleMessagesController::ShowGemCounter(const HaulRecord& haul) {
    if (haul.gemCount < 1) return;
    // `gemsByColor` must have the order of `gemColors`. On a tie the earlier colour wins: 3, 5, 5
    // picks index 1.
    const GemType mainColor = gemColors[std::ranges::max_element(haul.gemsByColor) - haul.gemsByColor.begin()];
    const std::string combo = haul.comboMultiplier > 1 ? EngineUtils::FormatMultiplier(haul.comboMultiplier) : "";
    GemCounters[static_cast<size_t>(haul.side)]->Show(
        {std::to_string(haul.gemCount), combo, SharedSpritesHolderDW::Instance()->GetGemSprite(mainColor)},
        haul.side == PlayerType::User);
}

void BattleMessagesController::HideGemCounters() {
    for (const Ref<BattleBanner> counter : GemCounters) counter->Hide();
}

void BattleMessagesController::MakeRoomForPin(bool isPinned) {
    // Applies to numbers spawned from now on; one already placed stays where it is.
    numberHeight = isPinned ? -numberDrop : 0;
    statusDisplay->SetRaised(isPinned);
}

Ref<DamageIndicator> BattleMessagesController::SpawnDamageLabel(PlayerType side, DamageIndicator::Kind kind,
                                                                std::span<const Vec2> heads, float fontSize,
                                                                std::string_view reason) {
    // The other side's number gives way, so that the new one stands out.
    numbers[static_cast<size_t>(!side)]->MakeWay();
    const Ref<DamageIndicator> number = numbers[static_cast<size_t>(side)];
    // Offsets point towards the side's own half, which is the left for the user: 130 becomes -130
    // for him and stays 130 for the opponent. The last offset, -45, lies across the middle.
    const auto getPlace = [&](float offset) { return Vec2(side == PlayerType::User ? -offset : offset, numberHeight); };
    // All places that are clear of every head count the same, so the first of them is taken.
    const auto getClearance = [&](float offset) {
        // Clearance is capped at 1, the edge of an ellipse around the place. A head 65 units to
        // the side at the same height gives 65 / 130 = 0.5, so it is in the way.
        float least = 1;
        for (const Vec2 head : heads) {
            const Vec2 gap = ScreenToLocalPoint(*number->GetObject().GetParent(), head) - getPlace(offset);
            least = std::min(least, glm::length(gap / numberRoom));
        }
        return least;
    };
    // If no place is clear, the one whose nearest head is farthest wins. Without heads, it is the
    // first offset.
    number->Setup(kind, getPlace(std::ranges::max(numberOffsets, {}, getClearance)), fontSize, reason);
    if (kind == DamageIndicator::Kind::Healed) PlaySoundEffect(healSound);
    return number;
}
