/*
 * Checks what happens to references, event listeners and completions when objects die or change at
 * awkward moments. Ears note what they hear and may come, go or be destroyed while an event is
 * being raised. A completion reports one outcome, and one that was dropped waits for a separate
 * call to be delivered.
 */
#include "engine/base/Event.h"

#include <gmock/gmock.h>

#include "engine/base/Completion.h"
#include "engine/base/Ref.h"
#include "support/LogCapture.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

struct Ear : Object {
    std::vector<int> heard;
    void Hear(int value) { heard.push_back(value); }
};

TEST(RefTest, ReadsEmptyAfterItsObjectAndKeepsItsIdentity) {
    auto ear = std::make_unique<Ear>();
    const Ref ref(*ear);
    const Ref<Object> sameObject = ref;
    EXPECT_EQ(sameObject.As<Ear>().Get(), ear.get());
    ear.reset();
    // Created right after the first one's death, it must not be taken for it, even if it gets the
    // same place.
    Ear reusesTheSlot;
    EXPECT_FALSE(ref);
    EXPECT_THROW(ref->Hear(1), std::runtime_error);
    // Two references to the same dead object remain equal, although both read as empty.
    EXPECT_TRUE(ref == sameObject);
    EXPECT_FALSE(ref == Ref(&reusesTheSlot));
}

TEST(EventTest, ConnectingTwiceIsOnceAndDisconnectingEndsIt) {
    Event<int> event;
    Ear ear;
    event.Connect(&ear, &Ear::Hear);
    event.Connect(&ear, &Ear::Hear);
    event.Raise(1);
    event.Disconnect(&ear, &Ear::Hear);
    event.Raise(2);
    EXPECT_THAT(ear.heard, ElementsAre(1));
    EXPECT_FALSE(event.HasListeners());
}

TEST(EventTest, ListenersComeGoAndFailDuringARaise) {
    LogCapture log;
    Event<int> event;
    Ear first, leaving, coming, last;
    auto dying = std::make_unique<Ear>();
    // Runs first and changes the list it is called from. After disconnecting itself it still uses
    // its captures, so the event must keep the function alive until it returns.
    event.Connect(&first, [&](int) {
        event.Disconnect(&first);
        event.Disconnect(&leaving);
        event.Connect(&coming, &Ear::Hear);
        dying.reset();
        Throw("broken");
    });
    for (Ear* ear : {&leaving, dying.get(), &last}) event.Connect(ear, &Ear::Hear);
    // The ears that have left or died are skipped, the new one waits for the next raise, and the
    // last one is reached in spite of the exception. The second raise adds no error, as the
    // failing listener is gone.
    event.Raise(1);
    event.Raise(2);
    EXPECT_THAT(leaving.heard, IsEmpty());
    EXPECT_THAT(coming.heard, ElementsAre(2));
    EXPECT_THAT(last.heard, ElementsAre(1, 2));
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("Ear: broken")));
}

TEST(EventTest, MayBeDestroyedByItsOwnListener) {
    auto event = std::make_unique<Event<int>>();
    Ear ear;
    // The raise that is under way must stop here without touching the event again or calling the
    // second listener.
    event->Connect(&ear, [&](int) { event.reset(); });
    event->Connect(&ear, &Ear::Hear);
    event->Raise(1);
    EXPECT_THAT(ear.heard, IsEmpty());
}

TEST(CompletionTest, FiresOnceAndIsDroppedOnlyAtTheSafePoint) {
    std::vector<Outcome> outcomes;
    const auto listen = [&](Outcome outcome) { outcomes.push_back(outcome); };
    {
        const Completion answered(listen), forgotten(listen);
        // A copy shares the answer: failing through it settles the original, and the later Done is
        // ignored.
        Completion(answered).Fail();
        answered.Done();
        const Ear gone;
        // Dropped without an answer like the forgotten one, but its owner is gone by the time of
        // delivery, so its listener hears nothing.
        const Completion ownerless(&gone, listen);
    }
    EXPECT_THAT(outcomes, ElementsAre(Outcome::Failed));
    Completion::DeliverDropped();
    EXPECT_THAT(outcomes, ElementsAre(Outcome::Failed, Outcome::Dropped));
}

}  // namespace
