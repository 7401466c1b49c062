#include "engine/animation/ClipPlayer.h"

#include "engine/templates/Fields.h"

COMPONENT(ClipPlayer);

void ClipPlayer::Describe(Fields& f) {
    AnimationDriver::Describe(f);
    FIELDS(f, clip, playsOnEnable);
    ACTIONS(f, Replay, Stop);
}

void ClipPlayer::OnEnable() {
    if (playsOnEnable) Replay();
}

void ClipPlayer::Play(std::shared_ptr<const AnimationClip> newClip, float blendSeconds) {
    clip = std::move(newClip);
    isPlaying = clip != nullptr;
    StartClip(0, clip, blendSeconds);
    Show();
}

void ClipPlayer::Stop() {
    isPlaying = false;
}

void ClipPlayer::Advance(float seconds) {
    if (!isPlaying) return;
    AdvanceClip(0, seconds);
    isPlaying = clip->loops || GetPlayback(0).GetProgress() < 1;
    Show();
}
