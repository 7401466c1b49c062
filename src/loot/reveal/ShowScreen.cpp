#include "loot/reveal/ShowScreen.h"

Routine ShowScreen::PushRoutine(ScreenInfo info) {
    closed = info.TryGet<Completion>("callback");
    co_await UIScreen::PushRoutine(info);
}

Routine ShowScreen::PopRoutine() {
    co_await UIScreen::PopRoutine();
    closed.Done();
}

// The screen history keeps a copy of the completion, so it would not be dropped by itself.
void ShowScreen::OnRemove() {
    closed.Finish(Outcome::Dropped);
    UIScreen::OnRemove();
}
