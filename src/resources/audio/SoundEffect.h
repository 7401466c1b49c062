#pragma once

#include "engine/sound/AudioClip.h"

/// Plays a clip once, over whatever else is playing. A scene without a `QelSoundPlayer` stays silent.
void PlaySoundEffect(const AudioClip& clip, float pitch = 1);
/// A little higher or lower each time, for noises that are heard again and again.
void PlayVariedSoundEffect(const AudioClip& clip);
