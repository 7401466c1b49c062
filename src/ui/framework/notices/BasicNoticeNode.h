#pragma once

#include <memory>

#include "core/json/Json.h"
#include "engine/base/Completion.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Hold.h"

enum class GameNoticeTriggerContext {
    Immediately,
    InitialGameLoad,
    LoadingScreen,
    MainMenuEnter,
    PrePuzzleEnter,
    PuzzleEnter
};
ENUM_NAMES(GameNoticeTriggerContext, Immediately, InitialGameLoad, LoadingScreen, MainMenuEnter, PrePuzzleEnter,
           PuzzleEnter);

/// What every notice has, whatever its kind.
struct GameNoticeData {
    /// The queue refuses a notice with the id of the one being shown, and lets it replace a waiting one.
    std::string ID;
    /// Saved, but without a say in the order.
    int priority = 1;
    bool shouldNoticePersist = false;
    GameNoticeTriggerContext triggerContext = GameNoticeTriggerContext::Immediately;
    /// Dropped if the notice is refused, replaced or cleared.
    Completion onNoticeComplete;
};

/// Base of what the notice queue plays: a screen, a function, a server step, a presentation. A node is shared:
/// make it with `std::make_shared`, then hand it in with `PopulateAndContinue`.
class BasicNoticeNode : public std::enable_shared_from_this<BasicNoticeNode> {
public:
    using Pointer = std::shared_ptr<BasicNoticeNode>;

    virtual ~BasicNoticeNode() = default;

    const GameNoticeData& GetNoticeData() const { return noticeData; }
    void PopulateAndContinue(GameNoticeData data);
    /// Its turn has come. False if it cannot be shown; it is then completed at once.
    virtual bool VerifyShowNotice() = 0;
    /// Only the first call counts, so a late answer cannot end the next notice.
    void NoticeComplete();

    /// While it is shown: whether a screen that is asked for now opens at once, in place of waiting its turn.
    virtual bool LetsScreensIn() const { return false; }
    /// While it is shown: whether it lasts as long as this screen, which is about to open.
    virtual bool LastsWithScreen(std::string_view /*shortName*/) const { return false; }
    /// It completes when the last of these holds is let go.
    Hold ClaimScreen();
    bool HasScreens() const { return screenCount > 0; }
    /// Whether a request of its own is under way.
    virtual bool AwaitsServer() const { return false; }
    /// Whether it lasts until a server message of this type is in.
    virtual bool AwaitsMessage(std::string_view /*type*/) const { return false; }

    /// Empty unless it persists.
    JsonObject Serialize() const;
    /// Null for an entry whose "Type" has no `NOTICE_KIND` line, or whose context is unknown.
    static Pointer Deserialize(const JsonObject& json);
    static bool RegisterKind(std::string_view type, Pointer (*create)());

protected:
    /// Before the creator and the queue hear of it.
    virtual void OnNoticeComplete() {}
    virtual void WriteOwnKeys(JsonObject&) const {}
    virtual void ReadOwnKeys(const JsonObject&) {}

private:
    friend class GameNoticeManager;

    /// It will not be shown, or no longer is. Whoever still holds it cannot complete it.
    void Drop();

    GameNoticeData noticeData;
    bool isComplete = false;
    int screenCount = 0;
};

/// Lets saved notices of this class be read back.
#define NOTICE_KIND(Class)                              \
    [[maybe_unused]] static const bool Class##IsAKind = \
        BasicNoticeNode::RegisterKind(#Class, []() -> BasicNoticeNode::Pointer { return std::make_shared<Class>(); })
