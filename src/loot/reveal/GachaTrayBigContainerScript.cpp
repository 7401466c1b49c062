#include "loot/reveal/GachaTrayBigContainerScript.h"

#include "engine/effects/Effect.h"
#include "engine/routines/Waits.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/tiles/ItemInfo.h"
#include "inventory/tiles/ItemTileScript.h"
#include "loot/rules/GachaRevealPlan.h"
#include "roster/tiles/PosterTileScript.h"
#include "roster/tiles/SkinTileScript.h"
#include "roster/tiles/TileButton.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(GachaTrayBigContainerScript);

namespace {

constexpr float flightSeconds = 0.42f;
constexpr float leaveSeconds = 0.16f;
constexpr float stampSeconds = 0.12f;
/// It turns so many times, and shows its back until the last quarter.
constexpr float turns = 1.5f;
constexpr float arcHeight = 150;

}  // namespace

void GachaTrayBigContainerScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, card, back, front, shine, posterTile, skinTile, paper, itemTile, amount, itemName, landTween,
           bigLandTween, stampTween, notNewMark, notNewTween);
}

void GachaTrayBigContainerScript::OnCreate() {
    SetTappable(*posterTile, false);
    SetTappable(*skinTile, false);
}

void GachaTrayBigContainerScript::Populate(const GachaRevealItem& item) {
    const RewardEntry& reward = item.rewardEntry;
    const bool isPoster = reward.ItemRewarded.Poster;
    const bool isSkin = reward.ItemRewarded.Skin;
    isPrecious = isPoster || isSkin;
    isCurtainClosed = isPoster;
    isDuplicate = isPrecious && item.awardedValue > 0;
    notNewMark->SetActive(false);
    posterTile->GetObject().SetActive(isPoster);
    skinTile->GetObject().SetActive(isSkin);
    paper->SetActive(!isPrecious);
    if (isPoster) {
        posterTile->Populate(reward, {.posterMode = PosterTileMode::DisplayOnly, .isGachaReveal = true});
        posterTile->PrepNewReveal();
        posterTile->StampRarity(0);
    } else if (isSkin) {
        skinTile->Populate(reward, {.isGachaReveal = true});
    } else {
        itemTile->Populate(reward, ItemNumberOrientation::None, {.suppressInfo = true});
        amount->SetText(ItemInfo::FormatCount(reward));
    }
    itemName->SetText(reward.GetItemName());
    Hide();
}

void GachaTrayBigContainerScript::Hide() {
    for (const Ref<SceneObject> part : {card, shine}) part->SetActive(false);
    itemName->GetObject().SetActive(false);
}

Routine GachaTrayBigContainerScript::Enter(Vec3 from) {
    card->SetActive(true);
    co_await Ramp(0, 1, flightSeconds, Callback<float>(this, [=, this](float share) { Fly(from, share); }));
    shine->SetActive(isPrecious);
    itemName->GetObject().SetActive(true);
    (isPrecious ? bigLandTween : landTween)->Play();
    Effect::Spawn(isPrecious ? "power-born" : "collected", GetObject(), GetTransform().GetPosition());
}

void GachaTrayBigContainerScript::Fly(Vec3 from, float share) {
    const float way = 1 - (1 - share) * (1 - share);
    const float turned = turns * way;
    const float side = std::cos(glm::two_pi<float>() * turned);
    const Vec3 arc(0, 4 * way * (1 - way) * arcHeight, 0);
    const float scale = glm::mix(0.15f, 1.0f, way);
    card->GetTransform().SetPosition(glm::mix(from, GetTransform().GetPosition(), way) + arc);
    card->GetTransform().SetLocalScale({std::max(std::abs(side), 0.03f) * scale, scale, 1});
    ShowSide(turned > turns - 0.25f);
}

void GachaTrayBigContainerScript::ShowSide(bool isFront) {
    front->SetActive(isFront);
    back->SetActive(!isFront);
}

void GachaTrayBigContainerScript::ShowPoster() {
    if (std::exchange(isCurtainClosed, false)) posterTile->ShowNewReveal();
}

Routine GachaTrayBigContainerScript::StampStars() {
    for (int count = 1; count <= posterTile->Poster->Rarity; ++count) {
        posterTile->StampRarity(count);
        stampTween->Play();
        co_await Seconds(stampSeconds);
    }
}

void GachaTrayBigContainerScript::ShowDuplicate() {
    notNewTween->Play();
    if (posterTile->GetObject().IsActiveSelf()) posterTile->ShowShatterOverlay();
    if (skinTile->GetObject().IsActiveSelf()) skinTile->PlayDuplicateTweens();
}

void GachaTrayBigContainerScript::ShowConversion() {
    skinTile->PlayDuplicateFlipOverTweens();
}

Routine GachaTrayBigContainerScript::Leave(Vec3 to) {
    shine->SetActive(false);
    itemName->GetObject().SetActive(false);
    const Vec3 from = GetTransform().GetPosition();
    const Callback<float> move(this, [=, this](float share) {
        card->GetTransform().SetPosition(glm::mix(from, to, share * share));
        card->GetTransform().SetLocalScale(Vec3(glm::mix(1.0f, 0.25f, share)));
    });
    co_await Ramp(0, 1, leaveSeconds, move);
    Hide();
}

void GachaTrayBigContainerScript::ShowEnd() {
    card->SetActive(true);
    itemName->GetObject().SetActive(true);
    shine->SetActive(isPrecious);
    Fly({}, 1);
    notNewMark->SetActive(isDuplicate);
    ShowPoster();
    if (posterTile->GetObject().IsActiveSelf()) posterTile->StampRarity(posterTile->Poster->Rarity);
    if (skinTile->GetObject().IsActiveSelf()) skinTile->ShowConvertedToCurrency();
}
