#pragma once

#include <array>
#include <optional>
#include <vector>

#include "battle/board/rules/core/GemType.h"
#include "battle/fight/rules/buffs/CombatantBuffs.h"
#include "core/util/PlayerType.h"
#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "engine/templates/TemplateRef.h"
#include "superstars/rules/IWrestlerOwner.h"
#include "superstars/tables/WrestlerStat.h"

class BattleCharInfoPopupScroller;
class HealthBarScript;
class Image;
class Label;
class MovesTooltipItemScript;
class Stars;
class UITweenController;
struct Boost;

/// What a running fight knows of one of its wrestlers.
struct CombatantInfo {
    WrestlerPtr wrestler;
    PlayerType side = PlayerType::User;
    /// This is 0 for the one in the ring, and counts on along his side's bench.
    int place = 0;
    int hp = 0;
    int maxHP = 0;
    bool isEliminated = false;
    /// The damage of one gem of each colour, in the order of `statColors`.
    std::array<int, statColors.size()> gemDamage{};
    std::vector<BuffData> buffs = {};
    /// The numbers in the descriptions of his moves pass through these.
    std::optional<CombatantBuffs> moveBuffs = {};
    /// His place among all the fight's combatants, by which the strap knows his meters; -1 shows none.
    int allPlayersIndex = -1;
};

/// A row with a boost's picture, text and stars: "screens/battle_boost_tile".
class BattleSuperstarInfoBoostTileController : public Component {
public:
    void Describe(Fields& f) override;
    void Populate(const Boost& boost);

private:
    Ref<Label> BoostText;
    Ref<Image> BoostIcon;
    Ref<Stars> stars;
};

/// The flyout that shows one wrestler in full: health and damage above pages of moves, boosts and passives. A fight's
/// HUD makes it from "battle_char_info_popup", and `BattleSuperstarInfoPopupController` embeds it.
class BattleCharInfoPopupController : public Component {
public:
    Ref<UITweenController> introTween, outroTween;

    void Describe(Fields& f) override;

    void Populate(const CombatantInfo& combatant);
    /// Shows a wrestler outside a fight, with the boosts that the coming one would give him.
    void PopulateContent(WrestlerPtr wrestler, bool isOpponent);
    void ShowHealth(int current, int max);

    /// 0 to 4 are the player's side and 5 to 9 the opponent's, each beginning with the one in the ring.
    int GetCharIndex() const { return charIndex.value_or(0); }
    /// Plays the intro, with the pointer towards the combatant's portrait.
    void Show();
    void HideAndDestroy();

    void OnClickClose();
    /// In a fight, a tap anywhere on the flyout closes it.
    void OnClickPopup();

private:
    void Fill(const CombatantInfo& info, int startPage);
    void ListMoves(const CombatantInfo& info);
    void ListBoosts(const CombatantInfo& info);

    Ref<Label> charNameText, charTaglineText;
    Ref<SceneObject> statusGroupObj, movesGrid, passivesGrid, boostsGridP2, boostsGridP3, P3Obj, P4Obj;
    Ref<SceneObject> noBoostsMessageObj;
    Ref<Image> bgImage, portrait;
    Ref<RectTransform> pointer;
    Ref<HealthBarScript> healthBar;
    std::vector<Ref<Label>> gemDamageText;
    Ref<BattleCharInfoPopupScroller> scroller;
    TemplateRef<MovesTooltipItemScript> moveGridTile;
    TemplateRef<BattleSuperstarInfoBoostTileController> boostsTile;
    Color playerBGColor, enemyBGColor, elimBGColor;
    /// Where the pointer stands for each character index, from the flyout's middle.
    std::vector<float> pointerPlaces;

    /// There is none outside a fight.
    std::optional<int> charIndex;
    bool isClosing = false;
};
