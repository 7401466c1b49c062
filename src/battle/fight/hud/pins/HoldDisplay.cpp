/*
 * Shows the state of a pin or a hold from its latest record. ShowPin and ShowSubmission set up
 * their own parts, AddBonus and UpdatePinnedIcon adjust them between records, and Hide puts both
 * away.
 */
#include "battle/fight/hud/pins/HoldDisplay.h"

#include "battle/fight/hud/sides/HealthGauge.h"
#include "battle/fight/rules/records/PinRecords.h"
#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolderDW.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(HoldDisplay);

void HoldDisplay::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, pinParts, submissionParts, countLights, breakoutGauge, breakoutDamageText, pinnedDamageModifier);
    FIELDS(f, submissionImage, submissionCounter, submissionDamageText, pinPulse, submissionPulse);
}

void HoldDisplay::Hide() {
    pinParts->SetActive(false);
    submissionParts->SetActive(false);
}

void HoldDisplay::ShowPin(const PinRecord& pin) {
    // Read before the parts are switched on, since the gauge is told whether they were already up.
    const bool wasShown = pinParts->IsActiveSelf();
    pinParts->SetActive(true);
    pinPulse->Play();
    for (int light = 0; light < std::ssize(countLights); ++light) countLights[light]->SetActive(light < pin.count);
    // Damage beyond the need counts as none left. With 1000 needed and 300 left the gauge stands
    // at 700; with -50 left it is full.
    const int damageLeft = std::max(pin.damageLeft, 0);
    breakoutGauge->SetHealth(pin.damageNeeded - damageLeft, pin.damageNeeded, wasShown);
    breakoutDamageText->SetText(FillText("!!FIGHT_PIN_DAMAGE_LEFT", {damageLeft}));
    // The record's bonus replaces the sum so far: after a record of 10, an added 15 shows 25, and
    // the next record starts over.
    bonusPercent = 0;
    AddBonus(pin.bonusPercent);
}

void HoldDisplay::AddBonus(int percent) {
    bonusPercent += percent;
    pinnedDamageModifier->SetText(bonusPercent > 0 ? FillText("!!PERCENT_BONUS", {bonusPercent}) : "");
}

void HoldDisplay::ShowSubmission(const HoldRecord& hold) {
    submissionParts->SetActive(true);
    const GemType color = hold.color == GemType::None ? GemType::Rainbow : hold.color;
    submissionImage->SetSprite(SharedSpritesHolderDW::Instance()->GetGemSprite(color));
    submissionDamageText->SetText(FillText("!!FIGHT_HOLD_DAMAGE", {hold.damagePerTurn}));
    UpdatePinnedIcon(hold.gemsLeft);
}

void HoldDisplay::UpdatePinnedIcon(int gemsLeft) {
    // An unchanged count neither rewrites the text nor pulses. The starting value of -1 lets the
    // first real count through.
    if (std::exchange(displayPinnedGemCount, gemsLeft) == gemsLeft) return;
    submissionCounter->SetText(fmt::format("× {}", gemsLeft));
    if (submissionParts->IsActiveSelf()) submissionPulse->Play();
}
