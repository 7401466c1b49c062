/*
 * Stands in for the stage of a FightDirector and keeps its own copy of health, meters, pin notch,
 * ring and hold. ShowWave seeds the copy from the director; after that each record's old values
 * are checked against it and its new ones stored. ShowWaveCleared compares the copy with the real
 * state through CheckEnd. Every record is answered once, at once or by way of owed, unless the
 * turn limit throws.
 */
#pragma once

#include <gmock/gmock.h>

#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/FightDirector.h"

/// Follows a fight by its records alone, as the bars of a HUD do, and complains where they do not add up.
class Auditor : public FightStage {
public:
    // Counted across waves and never reset.
    int turns = 0;
    int mostTurns = 200;
    /// The answers that it has held back.
    std::vector<Completion> owed;
    // When set, answers pile up in owed and the test has to give them itself.
    bool isSlow = false;

    // Keeps a reference, so the director must outlive the auditor.
    explicit Auditor(const FightDirector& fight) : fight(fight) {}

    void CheckEnd() const {
        for (const auto& [player, shown] : health) EXPECT_EQ(shown, player->HP);
        // Covers only moves that some record has named since the last clearing.
        for (const auto& [move, shown] : meters) EXPECT_EQ(shown, move->CostFilled);
        EXPECT_EQ(notch, fight.GetPinMeter().GetCurrentNotchIndex());
        EXPECT_FALSE(held);
    }

    void ShowWave(const WaveRecord&, Completion done) override {
        for (const PlayerState* player : fight.GetState().teams.AllPlayers) health[player] = player->HP;
        // The order must match the values of PlayerType, which InRing uses as indices.
        inRing = {&fight.GetActive(PlayerType::User), &fight.GetActive(PlayerType::Opponent)};
        notch = fight.GetPinMeter().GetCurrentNotchIndex();
        Reply(done);
    }
    void ShowWaveCleared(const WaveRecord&, Completion done) override {
        CheckEnd();
        health.clear();
        meters.clear();
        Reply(done);
    }
    void ShowRevival(const HealthChange& change, Completion done) override { Follow(change, done); }
    void ShowTurn(const TurnRecord& turn, Completion done) override {
        // While somebody is held, only that wrestler's side may have the turn.
        EXPECT_TRUE(!held || held->Type == turn.side);
        // With a limit of 200, the 201st turn throws, which stops an endless fight from hanging
        // the test.
        if (++turns > mostTurns) throw std::runtime_error("The fight does not end");
        Reply(done);
    }
    void ShowBlow(const BlowRecord& blow, Completion done) override {
        EXPECT_FALSE(held);
        EXPECT_GT(health[blow.attacker], 0);
        EXPECT_EQ(blow.target.who, InRing(!blow.attacker->Type));
        Follow(blow.target, done);
    }
    void ShowMove(const MoveRecord& move, Completion done) override {
        // Passive moves may come from a wrestler outside the ring.
        EXPECT_TRUE(move.kind == MoveKind::Passive || move.owner == InRing(move.owner->Type));
        Follow(move.target, done);
    }
    void ShowHealth(const HealthRecord& record, Completion done) override { Follow(record.change, done); }
    void ShowMeters(const MeterRecord& record, Completion done) override {
        for (const MeterRecord::Meter& meter : record.meters) {
            // A move's first record sets its own starting value: 0 to 3 is accepted and stored as
            // 3, and the next must then start from 3.
            EXPECT_EQ(meters.try_emplace(meter.move, meter.before).first->second, meter.before);
            meters[meter.move] = meter.after;
        }
        Reply(done);
    }
    void ShowPinMeter(const PinMeterRecord& record, Completion done) override {
        // Stores the new notch and compares the old one in a single step.
        EXPECT_EQ(std::exchange(notch, record.after), record.before);
        Reply(done);
    }
    void ShowPin(const PinRecord& pin, Completion done) override {
        // Steps other than these two must find the same wrestler still held.
        FollowHeld(pin.who, pin.step == PinRecord::Step::Cover, pin.step == PinRecord::Step::KickOut);
        Reply(done);
    }
    void ShowHold(const HoldRecord& hold, Completion done) override {
        FollowHeld(hold.who, hold.step == HoldRecord::Step::Grip, hold.step == HoldRecord::Step::Escape);
        // Follow also gives the answer, so no Reply may be added here.
        Follow(hold.health, done);
    }
    void ShowTag(const TagRecord& tag, Completion done) override {
        EXPECT_FALSE(held);
        EXPECT_GT(health[tag.entering], 0);
        EXPECT_EQ(std::exchange(InRing(tag.side), tag.entering), tag.leaving);
        Reply(done);
    }
    void ShowElimination(const EliminationRecord& fall, Completion done) override {
        // A pinfall can take out a wrestler who has health left; any other fall needs health at 0
        // first.
        EXPECT_TRUE(health[fall.who] == 0 || fall.cause == FallCause::Pinfall);
        EXPECT_EQ(fall.wasInRing, fall.who == InRing(fall.who->Type));
        health[fall.who] = 0;
        // A pin that ends in a fall is released here, not by a kick-out.
        if (held == fall.who) held = nullptr;
        Reply(done);
    }

private:
    const PlayerState*& InRing(PlayerType side) { return inRing[static_cast<size_t>(side)]; }
    void Reply(const Completion& done) { isSlow ? owed.push_back(done) : done.Done(); }

    void Follow(const HealthChange& change, const Completion& done) {
        // After a change from 40 to 25, the next one for that wrestler must start at 25. A
        // wrestler not seeded by ShowWave counts as 0.
        EXPECT_EQ(std::exchange(health[change.who], change.after), change.before);
        EXPECT_THAT(change.after, testing::AllOf(testing::Ge(0), testing::Le(change.who->MaxHP)));
        Reply(done);
    }
    void FollowHeld(const PlayerState* who, bool begins, bool ends) {
        EXPECT_EQ(who, InRing(who->Type));
        // A hold can begin only when nobody is held, and can go on or end only for the one who is.
        EXPECT_EQ(held, begins ? nullptr : who);
        held = ends ? nullptr : who;
    }

    const FightDirector& fight;
    std::map<const PlayerState*, int> health;
    std::map<const AbilityState*, int> meters;
    std::array<const PlayerState*, 2> inRing = {};
    const PlayerState* held = nullptr;
    int notch = 0;
};
