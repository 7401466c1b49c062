#include "battle/fight/scene/WrestlerFightController.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Toggle.h"
#include "icons/SharedSpritesHolder.h"
#include "icons/SharedSpritesHolderDW.h"
#include "resources/loading/QelResourceManager.h"
#include "resources/loading/ShowPicture.h"
#include "resources/quality/QelLODManager.h"

namespace {

constexpr std::array shownCast{"comet", "yeti", "diva", "lobster", "owl", "chef", "phantom"};
constexpr float slowSeconds = 2.5f;
constexpr float breathSeconds = 1.2f;

/// Pictures that come on demand, the shared icons, and the tiers of quality on a ring. The page itself plays the
/// server, on which one bundle at a time is slow.
class ResourcesPage : public Component, public IBundleSource {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, ring, high, low, tiles, icon, icons);
        ACTIONS(f, OnLowQuality, LoadNext);
    }

    void OnCreate() override {
        QelResourceManager::Instance()->useLocalResources = false;
        LoadNext();
    }

    void OnFirstFrame() override {
        (QelLODManager::IsLowEndForced() ? low : high)->SetOn(true);
        ShowSharedIcons();
        StartRoutine(Spar());
    }

    bool HoldsResource(std::string_view) const override { return false; }

    void LoadAssetBundle(const BundleRequest& bundle, Completion loaded) override {
        CallLater(bundle.name == slowBundle ? slowSeconds : 0, loaded);
    }

private:
    enum Tile { Quick, Slow, Reused, Missing };

    void OnLowQuality(bool isLow) { QelLODManager::SetLowEndForced(isLow); }

    void LoadNext() {
        const std::string slowPortrait = TakePortrait();
        slowBundle = QelResourceManager::MakeLooseRequest(slowPortrait).bundle.name;
        Load(Quick, TakePortrait());
        Load(Slow, slowPortrait);
        Load(Reused, slowPortrait);
        Load(Reused, TakePortrait());
        Load(Missing, "wrestlers/nobody-portrait");
    }

    std::string TakePortrait() {
        return fmt::format("wrestlers/{}-portrait", shownCast[nextPortrait++ % shownCast.size()]);
    }

    void Load(Tile tile, std::string path) {
        const Ref<Image> portrait = tiles[tile]->FindByName("portrait")->GetComponent<Image>();
        ShowPicture(std::move(path), portrait);
    }

    void ShowSharedIcons() {
        const SharedSpritesHolder& shared = *SharedSpritesHolder::Instance();
        const SharedSpritesHolderDW& gems = *SharedSpritesHolderDW::Instance();
        for (const GemType color : gemColors) AddIcon(gems.GetGemSprite(color));
        for (const char* boost : {"LineClear", "AreaClear", "ColorClear"}) AddIcon(shared.GetPowerupIcon(boost));
        for (int type = 1; type <= 6; ++type) AddIcon(shared.GetSSEnhanceTypeIcon(type));
        for (int section = 0; section < 4; ++section) AddIcon(shared.GetInventorySectionIcon(section));
        for (const int state : {0, 1, 2, 3, 6}) AddIcon(shared.GetGearStateIcon(state));
        for (int type = 0; type < 2; ++type) AddIcon(shared.GetFactionMileStoneIconSprite(type));
        for (const SpritePtr& single :
             {shared.iconMissionMenu, shared.goldLootIcon, shared.noTierContainerTemplateTexture,
              shared.mapStarFilledSprite, shared.mapStarEmptySprite}) {
            AddIcon(single);
        }
        for (const char* picture : {"class-wheel", "mystery", "feud-trophy"}) {
            AddIcon(Sprite::Load(fmt::format("UI/Misc/{}", picture)));
        }
        AddIcon(gems.GetIconGemSprite(GemType::Red, IconGemSpriteType::ColorClear));
        AddIcon(gems.GetObjectiveSprite(GemType::Power_ClearVertical));
        for (const GemType color : gemColors) AddIcon(gems.GetGemOutlineIconSprite(color));
        for (const GemType color : gemColors) AddIcon(gems.GetGemFillIconSprite(color));
        AddIcon(shared.GetCardFrame(GemType::Red));
        AddIcon(shared.GetRarityStarSprite(1));
        AddIcon(Sprite::Load("3D/Arena/Arena_Default_D"));
    }

    void AddIcon(SpritePtr sprite) { icon.Instantiate(icons)->SetSprite(std::move(sprite)); }

    Routine Spar() {
        ring->LoadTeam(PlayerType::User, {{"oma"}});
        ring->LoadTeam(PlayerType::Opponent, {{"robot"}});
        for (RingAttack blow;; std::swap(blow.attacker, blow.target)) {
            co_await Seconds(breathSeconds);
            co_await Answer([&](Completion done) { ring->PlayDamageSequence(blow, done); });
        }
    }

    Ref<WrestlerFightController> ring;
    Ref<Toggle> high;
    Ref<Toggle> low;
    std::array<Ref<SceneObject>, 4> tiles;
    TemplateRef<Image> icon;
    Ref<SceneObject> icons;

    size_t nextPortrait = 0;
    std::string slowBundle;
};
COMPONENT(ResourcesPage);

}  // namespace
