/*
 * Plays the show for an activation, a promotion or a level-up. PushRoutine builds the form before
 * a promotion and one hidden tile for each kind of gain. Whether that earlier form exists decides
 * if Perform starts with the old stars and the flying shards. Tokens fly under the base class's
 * flying root, which is emptied at the end of the show. The count of shown gains lets ShowEnd go
 * on where a skipped Perform stopped.
 */
#include "engine/canvas/Image.h"
#include "engine/effects/Effect.h"
#include "engine/routines/Waits.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolder.h"
#include "loot/evolution/EvoSequenceController.h"
#include "loot/screens/PresentationScreen.h"
#include "loot/screens/WrestlerRecruitDisplayController.h"
#include "profile/EconomyEvents.h"
#include "profile/tables/CurrencyData.h"
#include "resources/loading/ShowPicture.h"
#include "roster/rules/EnhanceInfo.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/stage/FrontEndWrestlerController.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

// At 0.11 seconds apart, 15 tokens take 1.65 seconds to set out.
constexpr int tokenCount = 15;
constexpr float burstInterval = 0.11f;
/// The tokens form an oval of this size around the figure.
constexpr Vec2 ringRadius{240, 215};

/// One shard of a promotion. It flies to its place around the figure, swells there, and shoots into the stars. Later,
/// others fly back from the stars.
class EvoSequenceTokenTileScript : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, tokenImage, streak, glowAndSplodeTween);
    }

    void Populate(const CurrencyData& shard, Color color) {
        ShowPicture(shard.IconTexture, tokenImage, {.fadeInTime = 0});
        streak->SetColor(color);
    }

    // The token is not destroyed at the end. Its image is merely hidden and its streak stopped,
    // and the object remains until the flying root is emptied.
    Routine SpawnBurst(Vec3 place, Vec3 target, Callback<> arrived) {
        co_await FlyTo(place, 0.35f, 0);
        co_await glowAndSplodeTween->PlayAndWait();
        streak->GetObject().SetActive(true);
        // A token on the left of the target bends further left, and one on the right further
        // right, so the paths bow outwards.
        co_await FlyTo(target, 0.2f, place.x < target.x ? -50.0f : 50.0f);
        tokenImage->GetObject().SetActive(false);
        streak->Stop();
        arrived();
    }

    Routine FlyBack(Vec3 target) {
        co_await FlyTo(target, 0.35f, target.x < 0 ? -90.0f : 90.0f);
        // Nothing follows this flight, so the token removes itself.
        Destroy(GetObject());
    }

private:
    /// The way bends sideways by `bend` units.
    Routine FlyTo(Vec3 to, float seconds, float bend) {
        const Vec3 from = GetTransform().GetPosition();
        const Callback<float> move(this, [=, this](float time) {
            // The factor 4t(1 - t) is 0 at both ends and 1 halfway, so "bend" is the greatest
            // deviation. With a bend of 50, it is 37.5 at a quarter of the time and 50 at half.
            const Vec3 sideways(4 * time * (1 - time) * bend, 0, 0);
            GetTransform().SetPosition(glm::mix(from, to, glm::smoothstep(0.0f, 1.0f, time)) + sideways);
        });
        co_await Ramp(0, 1, seconds, move);
    }

    Ref<Image> tokenImage;
    Ref<Effect> streak;
    Ref<UITweenController> glowAndSplodeTween;
};

/// One kind of gain that a promotion has brought, with a badge if it has brought several of them.
class UnlockFeatureTileController : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, icon, title, stack, showEvoTween);
    }

    void Populate(const EnhanceInfo& gain, int count) {
        icon->SetSprite(SharedSpritesHolder::Instance()->GetSSEnhanceTypeIcon(static_cast<int>(gain.Type)));
        // A new move shows its title, while the other kinds show their body text.
        title->SetText(gain.Type == EnhanceInfo::InfoType::NewMove ? gain.Title : gain.Body);
        stack->SetText(std::to_string(count));
        // The badge is the label's parent, so a count of 1 hides its background as well.
        stack->GetObject().GetParent()->SetActive(count > 1);
    }

    /// It is hidden until then, but keeps its place.
    void Show() { showEvoTween->Play(); }

private:
    Ref<Image> icon;
    Ref<Label> title;
    Ref<Label> stack;
    Ref<UITweenController> showEvoTween;
};

/// Celebrates that its parameter "wrestler" has been activated, promoted or levelled up, as its "mode" says. In a
/// promotion his shards charge his old stars, which then come back with one more, and send a shard to each gain.
class EvoSequenceScreen : public PresentationScreen {
public:
    void Describe(Fields& f) override {
        PresentationScreen::Describe(f);
        FIELDS(f, panel, tokenTemplate, tokenSource, featureTemplate, slotParent);
    }

    Routine PushRoutine(ScreenInfo info) override {
        wrestler = info.Get<WrestlerPtr>("wrestler");
        mode = info.Get<EvoSequenceMode>("mode");
        const WrestlerData& form = *wrestler->Form;
        // The same superstar with one star less. If there is no such form, "previous" stays null,
        // and the show skips the old stars, the shards and the gains, even in a promotion.
        const WrestlerData* formBefore = WrestlerDataManager::Instance().GetForm(form.SSGroupID, form.Rarity - 1);
        if (mode == EvoSequenceMode::Promote && formBefore) {
            previous = std::make_shared<WrestlerItem>(*formBefore);
            // The earlier form gets the real owner before its gains are worked out from it.
            previous->SetOwner(&wrestler->Owner());
            AddGains(GetSSEnhanceInfoAtNextRarity(*previous));
        }
        panel->Populate(*wrestler);
        stage->SpawnWrestlerModel(wrestler);
        co_await PresentationScreen::PushRoutine(info);
    }

private:
    Routine Perform() override {
        stage->ConvertToClassColor();
        // From here on, "previous" tells a promotion apart. He guards himself while the shards
        // fly, and otherwise waves for longer before the leap.
        stage->PlayWrestlerFuseEvoAnim(previous ? "Guard" : "Wave");
        co_await Seconds(previous ? 0.4f : 1.2f);
        if (previous) {
            co_await panel->StampStars(previous.get(), 0.12f);
            co_await ShootTokens();
        }

        // He crouches for this long before he leaps.
        stage->PlayWrestlerFuseEvoAnim("Enhance");
        co_await Seconds(0.75f);
        Flash();
        Announce(GetHeadline());
        co_await panel->StampStars(wrestler.get(), 0.3f);
        co_await panel->EnterLines();
        // The index moves on after the token has landed. If a skip interrupts the flight, ShowEnd
        // still finds this tile unshown. There are no tiles without "previous", so FlyTokenBack
        // can rely on it.
        while (shownGains < gainTiles.size()) {
            co_await FlyTokenBack(gainTiles[shownGains]->GetTransform().GetPosition());
            gainTiles[shownGains++]->Show();
        }
    }

    void ShowEnd() override {
        Announce(GetHeadline());
        panel->ShowAll(*wrestler);
        while (shownGains < gainTiles.size()) gainTiles[shownGains++]->Show();
        // Undoes the class colour that Perform put on at its start.
        stage->ConvertBackToDefaultColor();
        stage->PlayWrestlerFuseEvoAnim("Victory");
        FireConfetti();

        ITutorial& tutorial = Neighbour<ITutorial>();
        if (tutorial.IsFTUEComplete()) return;
        // During the first-time tutorial, the first of the two blocks that is still incomplete
        // moves on, and the return keeps the second one from moving too.
        if (!tutorial.IsBlockComplete("Meta1_v2")) return tutorial.AdvanceToState("Meta1_v2_TapContinueAfterActivate");
        if (!tutorial.IsBlockComplete("Meta3_v2")) tutorial.AdvanceToState("Meta3_v2_WaitPresentation");
    }

    void OnAdvance() override {
        if (mode == EvoSequenceMode::Activate)
            Analytics::TriggerSuperstarInterstitial("trigger.interstitial_recruit", *wrestler);
    }

    // The base class awaits this before it closes the screen, so the stars fade while it is still
    // visible.
    Routine Finish() override { return panel->FadeStars(); }

    const char* GetHeadline() const {
        if (mode == EvoSequenceMode::Promote) return "!!EVO_PROMOTED";
        // Any mode besides the two named ones gets the headline for a level-up.
        return mode == EvoSequenceMode::Activate ? "!!EVO_ACTIVATED" : "!!EVO_LEVELLED_UP";
    }

    // The source gives the starting position but does not become the parent. "previous" must exist
    // and have a shard type, which both callers check or rely on before they come here.
    Ref<EvoSequenceTokenTileScript> MakeToken(const SceneObject& source) {
        const Ref<EvoSequenceTokenTileScript> token = tokenTemplate.Instantiate(flyingRoot);
        token->GetTransform().SetPosition(source.GetTransform().GetPosition());
        token->Populate(*previous->Form->ShardType,
                        FrontEndWrestlerController::ClassColorAssign(wrestler->GetMainGemType()));
        return token;
    }

    Routine ShootTokens() {
        if (!previous->Form->ShardType) co_return;
        const Vec3 target = panel->GetStarRow().GetTransform().GetPosition();
        RoutineHandle last;
        for (int i = 0; i < tokenCount; ++i) {
            // They take turns on the left and on the right, from the feet up.
            const float angle = glm::radians(20.0f + 9.0f * static_cast<float>(i)) * (i % 2 == 0 ? 1 : -1);
            const Vec3 offset(Vec2(std::sin(angle), -std::cos(angle)) * ringRadius, 0);
            const Ref<EvoSequenceTokenTileScript> token = MakeToken(*tokenSource);
            last = token->StartRoutine(token->SpawnBurst(chest->GetTransform().GetPosition() + offset, target,
                                                         {this, &EvoSequenceScreen::OnEnergyArrived}));
            co_await Seconds(burstInterval);
        }
        // The tokens all run the same steps, so waiting for the one that started last covers the
        // earlier ones.
        co_await EndOf(last);
    }

    // Runs once for each token that lands, so the stars glow again with every hit.
    void OnEnergyArrived() {
        panel->GlowStars();
        SpawnEffect("energy-hit", panel->GetStarRow());
    }

    Routine FlyTokenBack(Vec3 target) {
        if (!previous->Form->ShardType) co_return;
        const Ref<EvoSequenceTokenTileScript> token = MakeToken(panel->GetStarRow());
        co_await token->FlyBack(target);
    }

    /// Makes one tile for all gains of a kind.
    void AddGains(std::vector<EnhanceInfo> gains) {
        while (!gains.empty()) {
            const EnhanceInfo gain = gains.front();
            // The count includes the front element itself, so each round removes at least one gain
            // and the loop ends. Two new moves and one health gain make two tiles, with counts 2
            // and 1. "gain" must be a copy, because the erasing shifts the elements.
            const auto count = std::erase_if(gains, [&](const EnhanceInfo& other) { return other.Type == gain.Type; });
            gainTiles.push_back(featureTemplate.Instantiate(slotParent));
            gainTiles.back()->Populate(gain, static_cast<int>(count));
        }
    }

    Ref<WrestlerRecruitDisplayController> panel;
    TemplateRef<EvoSequenceTokenTileScript> tokenTemplate;
    Ref<SceneObject> tokenSource;
    TemplateRef<UnlockFeatureTileController> featureTemplate;
    Ref<SceneObject> slotParent;

    WrestlerPtr wrestler;
    /// This is the form before a promotion, and null in the other modes.
    WrestlerPtr previous;
    EvoSequenceMode mode = EvoSequenceMode::None;
    std::vector<Ref<UnlockFeatureTileController>> gainTiles;
    // How many tiles are visible, and so also the index of the next one.
    size_t shownGains = 0;
};

ScreenInfo MakeEvoSequenceSample() {
    return ScreenInfo()
        .Add("wrestler", std::make_shared<WrestlerItem>("CH_oma_4"))
        .Add("mode", EvoSequenceMode::Promote);
}

}  // namespace

COMPONENT(EvoSequenceTokenTileScript);
COMPONENT(UnlockFeatureTileController);
SCREEN("frontEnd_evoSequence", EvoSequenceScreen, MakeEvoSequenceSample);
