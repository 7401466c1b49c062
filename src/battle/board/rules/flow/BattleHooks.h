#pragma once

#include <optional>

class BattleEffects;
class PZGame;
class PZGameBlock;
struct BlockTemplate;
struct Hit;

/// The few questions that a board asks the battle around it. As it stands it lets a board run alone: one player,
/// no items, and a new turn for as long as the level is neither won nor lost.
class BattleHooks {
public:
    struct ItemDrop {
        const BlockTemplate* blockTemplate;
        int spawnItemIndex;
    };

    virtual ~BattleHooks() = default;

    /// 0 the user, 1 the opponent. Asked when a turn begins.
    virtual int GetCurrentPlayerIndex() const { return 0; }
    /// The turns that this player has had.
    virtual int GetPlayerTurnCount(const PZGame& game) const;
    /// Asked for each coloured gem that a spawner is about to bring forth: an item may come in its place.
    virtual std::optional<ItemDrop> CheckForItemDrop() { return std::nullopt; }
    virtual bool IsCharacterShard(int /*spawnItemIndex*/) const { return false; }
    /// The timed effects that change the score and the colours that spawn; null for none.
    virtual const BattleEffects* GetBattleEffects() const { return nullptr; }
    /// A piece has been tallied as destroyed, which charges the power of the player whose turn it is. Unlike the
    /// record this comes at once, so the charge is there when the turn is over.
    virtual void OnBlockDestroyed(const PZGameBlock&, const Hit&) {}
    /// Whether a finger may make a move now. The computer's moves do not ask.
    virtual bool CanAcceptUserInput() const { return true; }
    /// A tap or a swap has made a match, and nothing is destroyed yet.
    virtual void OnMoveMade() {}
    /// The board is filled, or a turn is over. It stays `Ready` until `BeginTurn` and `AcceptMoves` are called.
    virtual void OnReady(PZGame& game);
    /// Work that spent no move is over: an ability, a power, a booster or a shuffle. The board stays `Ready` until
    /// `AcceptMoves` is called.
    virtual void OnSettled(PZGame& game);
    /// No move is possible, and a shuffle makes none.
    virtual void OnStuck() {}
};
