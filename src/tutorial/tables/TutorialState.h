#pragma once

#include "core/tables/LoadableData.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Math.h"
#include "tutorial/rules/TutorialCall.h"
#include "tutorial/rules/TutorialQuestOverrides.h"

/// A step of a lesson: one row of the tutorial table. A row with a `Block` column begins a lesson, and the rows after
/// it without one belong to that lesson.
class TutorialState : public LoadableData {
public:
    enum class PopupTypeEnum {
        /// The step shows nothing.
        None,
        /// Somebody speaks. Everything but the targets is behind a veil, and arrows point at the targets.
        Dialog,
        /// The hand taps at the targets, and only they can be tapped.
        Finger,
        /// Arrows point at the targets, and the player may do as he likes.
        Arrow,
        /// The hand shows a move on the board, and only that move can be played.
        PlayMove,
        /// A picture over the whole screen.
        FullScreenODL,
        /// A lesson's title over the whole screen.
        fullScreenText
    };
    enum class PopupLocationEnum { High, Mid, Low };
    /// Whether the next row follows: `Default` only if it belongs to the same lesson.
    enum class ContinueThroughType { Default, False, True };

    ContinueThroughType ContinueThrough = ContinueThroughType::Default;
    PopupTypeEnum PopupType = PopupTypeEnum::None;

    // What the panel shows. The texts are keys.
    std::string Text;
    std::string ButtonText;
    /// When it is empty, the panel names the speaker.
    std::string TextHeader;
    std::string TextSubHeader;
    /// The speaker's group of wrestlers.
    std::string ActorGroupID;
    /// The path of a picture that replaces the speaker's portrait.
    std::string CharacterTexture;
    /// The path of the picture of a `FullScreenODL` step, and whether a flash comes before it.
    std::string FullScreenODL;
    bool FullScreenODLFlash = false;
    /// Mirrored, with the speaker on the right.
    bool PanelReverse = false;
    /// With a larger portrait and larger words.
    bool BigPanel = false;
    PopupLocationEnum PopupLocation = PopupLocationEnum::Low;
    /// Moves the panel up by so much.
    int PopupY = 0;

    // What it points at, by names that `TutorialTargets` knows.
    std::vector<std::string> Targets;
    /// These are lit as well, but cannot be tapped.
    std::vector<std::string> Highlights;
    /// Seconds until the highlights are lit.
    float HighlightDelay = 0;
    /// Moves the hand and the arrows.
    Vec2 TargetOffset{0};
    /// With 1 the hand taps from above.
    int AnimationIndex = 0;

    // When it begins and ends, and what it does.
    float StartDelay = 0;
    std::vector<TutorialCall> ShouldStartFunctionCalls;
    std::vector<TutorialCall> ShouldSkipFunctionCalls;
    std::vector<TutorialCall> ShouldEndFunctionCalls;
    std::vector<TutorialCall> EntryFunctionCalls;
    std::vector<TutorialCall> DisplayFunctionCalls;
    std::vector<TutorialCall> ExitFunctionCalls;
    std::vector<TutorialCall> SkipFunctionCalls;

    // The lesson that it belongs to. The first row's next three columns hold for the lesson as a whole. A later row may
    // set its own, which also hold for the rows after it in that lesson.
    std::vector<std::string> PrerequisiteBlocks;
    /// The lesson starts only while this quest is the active one.
    std::string QuestID;
    /// How that quest is fought during the lesson; the first row's counts.
    TutorialQuestOverrides QuestOverrides;
    /// The short name of the screen on which the lesson plays, or "battle".
    std::string PlayerLocation;
    std::string BlockId;
    /// Only the first row's counts.
    bool IsFTUE = false;
    /// What starts the lesson by itself: "[PlayerLevel:2][Repeat:1]".
    std::string Condition;
    /// The lessons that this one makes obsolete, and in brackets the conditions under which it is obsolete itself.
    std::string Dependency;
    /// The lesson is only an arrow at the targets, without the panel.
    bool SimpleIndicator = false;

    /// The row's position in the table.
    int Index = 0;

    void Populate(const JsonObject& row) override;

    /// The step only runs its actions.
    bool ShouldAdvanceImmediately() const { return PopupType == PopupTypeEnum::None && ShouldEndFunctionCalls.empty(); }
    /// The whole screen is covered while the step is shown.
    bool UseFullScreenCollider() const;
    /// Nothing but the targets can be tapped while the step is shown.
    bool RestrictsTaps() const;
};
ENUM_NAMES(TutorialState::PopupTypeEnum, None, Dialog, Finger, Arrow, PlayMove, FullScreenODL, fullScreenText);
ENUM_NAMES(TutorialState::PopupLocationEnum, High, Mid, Low);
ENUM_NAMES(TutorialState::ContinueThroughType, Default, False, True);
