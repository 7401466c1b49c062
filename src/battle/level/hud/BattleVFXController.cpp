#include "battle/level/hud/BattleVFXController.h"

#include "battle/board/view/BoardView.h"
#include "battle/board/view/GoalPictures.h"
#include "battle/board/view/effects/BoardEffects.h"
#include "battle/board/view/marks/BoardLighting.h"
#include "battle/board/view/pieces/BlockView.h"
#include "battle/level/controller/GRGame.h"
#include "battle/level/hud/BoosterIcons.h"
#include "battle/level/hud/TempAbilityHelp.h"
#include "battle/level/rules/LevelRun.h"
#include "battle/level/rules/powers/DWPowerScripts.h"
#include "battle/level/rules/powers/DWPowerupScripts.h"
#include "battle/level/rules/tables/PowerData.h"
#include "core/text/QelLocalization.h"
#include "core/util/Strings.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "icons/SharedSpritesHolderDW.h"
#include "resources/audio/SoundEffect.h"
#include "resources/loading/QelResourceManager.h"

COMPONENT(BattleVFXController);

namespace {

constexpr float smallPropSize = 62;
constexpr float propSize = 96;
constexpr float lonePropSize = 116;
constexpr float largePropSize = 150;
constexpr float shortestFlight = 0.1f;
/// The trails of a volley leave one after the other during this fraction of their time, and land together.
constexpr float volleySpread = 0.45f;
/// More trails than this would hide each other, so one large one flies instead.
constexpr size_t largestVolley = 10;
constexpr float acceleration = 1.6f;
/// The gifts of a win streak wait in a row above the banner.
constexpr float giftSpacing = 110;
constexpr float giftRowHeight = 130;

/// Where the sweep along the first line of targets begins.
CellIndex GetSweepStart(const PowerShot& shot) {
    using enum AbilityLineClearDir;
    const AbilityLineClearDir direction = shot.row->LineClearDir;
    const CellIndex first = std::ranges::min(shot.targets);
    CellIndex start = first;
    for (const CellIndex cell : shot.targets) {
        const bool isBehind = (direction == ToLeft && GetRow(cell) == GetRow(first)) ||
                              (direction == ToUp && GetColumn(cell) == GetColumn(first));
        if (isBehind) start = std::max(start, cell);
    }
    return start;
}

/// One picture for each gem of a list such as "Power_ClearLine:2,Power_ClearColor:1".
std::vector<SpritePtr> GetGiftPictures(std::string_view gifts, const BoardContent& content) {
    std::vector<SpritePtr> pictures;
    for (const std::string& entry : SplitTrimmed(gifts, ',')) {
        const auto names = [&](std::string_view kind) { return entry.find(kind) != entry.npos; };
        GemType gem = GemType::Power_ClearWhite;
        if (names("ClearArea")) gem = GemType::Power_ClearArea;
        if (names("ClearLine") || names("ClearHorizontal")) gem = GemType::Power_ClearHorizontal;
        if (names("ClearVertical")) gem = GemType::Power_ClearVertical;
        pictures.insert(pictures.end(), DWPowerScripts::GetNumberOfDrops(entry),
                        GoalPictures::Get(*content.FindGemTemplate(gem)));
    }
    return pictures;
}

}  // namespace

void BattleVFXController::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, view, moveCounter, boosterTrailSet, shuffleTrailSet, winStreakTrailSet, throwSound);
}

void BattleVFXController::OnCreate() {
    Singleton::OnCreate();
    view->gameChanged.Connect(this, &BattleVFXController::OnGameChanged);
}

void BattleVFXController::OnGameChanged() {
    StopAllRoutines();
    GetObject().DestroyChildren();
    shot = {};
    LevelRun& run = GRGame::Instance()->GetRun();
    FetchPowerIcon(run.power.state.powerData);
    run.power.fired.Connect(this, &BattleVFXController::OnPowerFired);
    run.power.winStreakFired.Connect(this, &BattleVFXController::PlayWinStreakVFXSeq);
    run.boosters.used.Connect(this, &BattleVFXController::OnBoosterUsed);
}

// Until it comes, the gem that charges the power stands for it.
void BattleVFXController::FetchPowerIcon(const PowerData* power) {
    powerIcon = power ? Sprite::Find(power->Icon) : nullptr;
    if (!power || powerIcon) return;
    powerIcon = SharedSpritesHolderDW::Instance()->GetGemSprite(power->ChargeGemType);
    const auto keep = [this](const SpritePtr& icon) {
        if (icon) powerIcon = icon;
    };
    QelResourceManager::Instance()->LoadOnDemandLooseTextureToImage(power->Icon, nullptr, {.loaded = {this, keep}});
}

Vec2 BattleVFXController::GetPoint(CellIndex cell) const {
    return view->GetWorldPoint(BoardGeometry::GetPlace(cell));
}

Ref<SceneObject> BattleVFXController::SpawnVFX(const TemplateRef<>& effect, Vec2 position) {
    if (!effect) return nullptr;
    const Ref<SceneObject> spawned = effect.Instantiate(GetObject());
    spawned->GetTransform().SetPosition(Vec3(position, 0));
    for (const Ref<Image> image : spawned->GetComponentsInChildren<Image>()) {
        if (!image->GetSprite()) image->SetSprite(powerIcon);
    }
    return spawned;
}

void BattleVFXController::PlaySingleTrail(const TrailVFXSet& set, SpritePtr picture, float size) {
    if (!set.TrailVFX || !picture) return;
    const Ref<Flight> flight = set.TrailVFX.Instantiate(GetObject())->GetComponent<Flight>();
    if (set.useTrailColor) flight->SetTrailColor(set.TrailColor);
    const Vec2 from = set.StartPos;
    const Vec2 to = set.DestPos;
    std::vector<Vec2> wayPoints;
    if (set.curveType != TrailVFXSet::CurveType::Original) {
        for (const Vec3 point : set.CalculateSplineControlPoints()) wayPoints.emplace_back(point);
        wayPoints.pop_back();  // the destination
    }
    flight->Launch(std::move(picture),
                   {.from = from,
                    .to = to,
                    .bend = {0, set.CurveHeight * glm::distance(from, to)},
                    .wayPoints = std::move(wayPoints),
                    .delay = set.MoveDelay,
                    .seconds = set.FlyTime,
                    .acceleration = acceleration,
                    .size = Vec2(size),
                    .scales = set.scaleValues,
                    .turn = set.SpinSpeed * set.FlyTime},
                   {this, [this, landing = set.DestVFX, to] { SpawnVFX(landing, to); }});
}

void BattleVFXController::OnPowerFired(const PowerShot& fired) {
    shot = fired;
    impactTime = view->GetGame().GetTime() + shot.windUpSeconds + shot.flightSeconds;
    view->GetComponent<BoardEffects>()->sweepSprite = powerIcon;
    CellSet targets;
    for (const CellIndex cell : shot.targets) targets |= CellSet::Of(cell);
    if (!targets.IsEmpty()) StartRoutine(ShowImpact(targets));
}

Routine BattleVFXController::Spotlight(CellSet cells, double endTime) {
    const Ref<BoardLighting> lighting = view->GetComponent<BoardLighting>();
    const CellSet all = view->GetGeometry().GetInsideCells();
    lighting->SetHighlighted(cells, true);
    lighting->SetFaded(all, true);
    // The board may be paused for any time, so this is no wait for the log to hear of.
    while (view->GetGame().GetTime() < endTime) co_await NextFrame();
    lighting->SetHighlighted(all, false);
    lighting->SetFaded(all, false);
}

Routine BattleVFXController::ShowImpact(CellSet targets) {
    co_await Spotlight(targets, impactTime);
    for (const CellIndex cell : shot.shakesTargets ? targets : CellSet()) {
        const Ref<BlockView> piece = view->FindBlockViewAt(cell);
        if (piece) piece->Play(Gesture::Kind::Wiggle, impactTime);
    }
}

std::vector<Vec2> BattleVFXController::GetTrailTargets(bool spawnOneAtCenter) const {
    if (shot.aimsAtMoveCounter) return {Vec2(moveCounter->GetPosition())};
    if (shot.targets.empty()) return {view->GetWorldPoint(view->GetGeometry().GetMiddlePlace())};
    if (shot.row->LineClearDir != AbilityLineClearDir::None) return {GetPoint(GetSweepStart(shot))};

    std::vector<Vec2> points;
    for (const CellIndex cell : shot.centers.empty() ? shot.targets : shot.centers) points.push_back(GetPoint(cell));
    const bool throwsOne = shot.centers.empty() && (spawnOneAtCenter || points.size() > largestVolley);
    return throwsOne ? std::vector{points[points.size() / 2]} : points;
}

void BattleVFXController::PlayAbilityTrailVFXs(TrailVFXSet set, bool spawnOneAtCenter, int only) {
    if (!shot.row) return;
    const std::vector<Vec2> targets = GetTrailTargets(spawnOneAtCenter);
    const float seconds = std::max(static_cast<float>(impactTime - view->GetGame().GetTime()), shortestFlight);
    set.TrailColor = SharedSpritesHolderDW::Instance()->GetGemColor(shot.row->ChargeGemType);
    SpawnVFX(set.BurstVFX, set.StartPos);
    PlaySoundEffect(throwSound);

    for (int index = 0; index < std::ssize(targets); ++index) {
        if (only >= 0 && index != only) continue;
        set.DestPos = Vec3(targets[index], 0);
        set.MoveDelay = seconds * volleySpread * static_cast<float>(index) / static_cast<float>(targets.size());
        set.FlyTime = seconds - set.MoveDelay;
        PlaySingleTrail(set, powerIcon, targets.size() == 1 ? lonePropSize : smallPropSize);
    }
}

void BattleVFXController::OnBoosterUsed(const Booster& booster, CellIndex target, float seconds) {
    const SpritePtr picture = BoosterIcons::Get(booster);
    view->GetComponent<BoardEffects>()->sweepSprite = picture;
    if (target == noCell || seconds <= 0) return;

    const PZGame& game = view->GetGame();
    const CellSet reach = DWPowerupScripts::Find(booster.script)->getReach(game.GetBoard(), target);
    StartRoutine(Spotlight(reach, game.GetTime() + seconds));

    // A sweep begins at the edge of the board, and a shuffle whirls around its middle.
    const BoardGeometry& geometry = view->GetGeometry();
    const bool shuffles = booster.script == "Shuffle";
    Vec2 place = shuffles ? geometry.GetMiddlePlace() : BoardGeometry::GetPlace(target);
    if (booster.script == "DestroyRow") place.x = geometry.GetFirstPlace().x;
    if (booster.script == "DestroyColumn") place.y = geometry.GetFirstPlace().y;

    TrailVFXSet set = shuffles ? shuffleTrailSet : boosterTrailSet;
    set.StartPos = Vec3(currentPowerUpItemPos, 0);
    set.DestPos = Vec3(view->GetWorldPoint(place), 0);
    set.FlyTime = seconds;
    PlaySingleTrail(set, picture, shuffles ? largePropSize : propSize);
    PlaySoundEffect(throwSound);
}

void BattleVFXController::PlayWinStreakVFXSeq(const PowerShot& gift) {
    const std::vector<SpritePtr> pictures = GetGiftPictures(gift.row->Param1, view->GetGame().GetBoard().GetContent());
    const int count = static_cast<int>(std::min(pictures.size(), gift.targets.size()));
    const Vec2 middle = view->GetWorldPoint(view->GetGeometry().GetMiddlePlace());
    const float spacing =
        std::min(giftSpacing, view->GetGeometry().GetSize().x / static_cast<float>(std::max(count, 1)));

    TrailVFXSet set = winStreakTrailSet;
    set.MoveDelay = std::max(gift.windUpSeconds + gift.flightSeconds - set.FlyTime, 0.f);
    TempAbilityHelp::Instance()->StartBoardHelpSequence(QelLocalization::Get("!!HUD_WIN_STREAK"), "",
                                                        set.MoveDelay - set.FlyTime);
    StartRoutine(Spotlight({}, view->GetGame().GetTime() + set.MoveDelay));
    for (int index = 0; index < count; ++index) {
        set.StartPos = Vec3(middle + Vec2(spacing * static_cast<float>(2 * index + 1 - count) / 2, giftRowHeight), 0);
        set.DestPos = Vec3(GetPoint(gift.targets[index]), 0);
        SpawnVFX(set.BurstVFX, set.StartPos);
        PlaySingleTrail(set, pictures[index], propSize);
    }
}
