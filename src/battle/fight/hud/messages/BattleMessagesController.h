#pragma once

#include <array>
#include <deque>
#include <span>

#include "battle/fight/hud/messages/DamageIndicator.h"
#include "core/util/PlayerType.h"
#include "engine/base/Hold.h"
#include "engine/canvas/Sprite.h"
#include "engine/sound/AudioClip.h"

class BattleBanner;
class StatusDisplayController;
struct HaulRecord;

/// All the words and numbers that come and go in a fight: the template battle/hud/messages. Headlines and the cards of
/// moves lie over the board, which rests meanwhile, so they hide nothing in the ring.
class BattleMessagesController : public Component {
public:
    /// A headline as the template describes it.
    struct Headline {
        /// Both are keys, in which "{0}" stands for the value given to `Announce`. `detail` may be empty.
        std::string title;
        std::string detail;
        SpritePtr picture;
        AudioClip sound;
        float seconds = 1;

        void Describe(Fields& f);
    };

    Headline Wave, WaveCleared, ExtraTurn, WildCard, Stunned, Reshuffle, SpecialPlayerSwitch, CalledOut;
    Headline Pinned, Count, KickOut, CloseKickOut, SubmissionShow, SubmissionBreak, SubmissionSurvived, PartnerSave;
    Headline Knockout, Pinfall, TapOut, Victory, Defeat;
    Headline TitleMatch, NewChampion;
    /// The champion's belt, which hangs over the ring once it is switched on.
    Ref<SceneObject> belt;
    Ref<StatusDisplayController> statusDisplay;

    void Describe(Fields& f) override;
    void OnFrame() override;

    /// Headlines follow each other and never overlap. One that is good news for the player is teal, any other red.
    void Announce(const Headline& headline, PlayerType goodFor, std::string_view value = {});
    bool IsAnnouncing() const;

    /// The card of a move stays while the result is held.
    Hold ShowBannerPowerMove(PlayerType side, std::string_view name, std::string_view description, SpritePtr icon);
    /// Takes away the headlines and the card.
    void Skip();

    /// The line on the board's frame, which says whose turn it is and what to do. An empty text hides it.
    void ShowTurnLine(PlayerType side, std::string_view text);
    /// Says how many gems have made the coming blows, and what their combo multiplies.
    void ShowGemCounter(const HaulRecord& haul);
    void HideGemCounters();

    /// During a pin, its display has the numbers' place, and faces lie where the notices are.
    void MakeRoomForPin(bool isPinned);

    /// The number of the side whose health changes. It appears once it is given an amount: below that side's bar, or
    /// nearer the middle if one of the `heads`, which are screen points, is in the way.
    Ref<DamageIndicator> SpawnDamageLabel(PlayerType side, DamageIndicator::Kind kind, std::span<const Vec2> heads,
                                          float fontSize, std::string_view reason);

private:
    struct BannerQueueItem {
        const Headline* headline = nullptr;
        PlayerType goodFor = PlayerType::User;
        std::string value;
    };

    Ref<BattleBanner> headlineBanner, moveBanner, turnLine;
    std::array<Ref<BattleBanner>, 2> GemCounters;
    std::array<Ref<DamageIndicator>, 2> numbers;
    /// How far the numbers move down for a pin, in units.
    float numberDrop = 0;
    AudioClip moveSound, healSound;

    std::deque<BannerQueueItem> bannerQueue;
    std::string turnText;
    float numberHeight = 0;
};
