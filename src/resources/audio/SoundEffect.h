#pragma once

#include "engine/sound/AudioClip.h"

/// Plays a clip once, over whatever else is playing. A scene without a `QelSoundPlayer` stays silent.
void PlaySoundEffect(const AudioClip& clip, float pitch = 1);
