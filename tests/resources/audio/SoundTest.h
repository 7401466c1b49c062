#pragma once

#include "engine/files/Assets.h"
#include "engine/files/AtomicFile.h"
#include "engine/sound/AudioMixer.h"
#include "engine/storage/UserFolder.h"
#include "support/SceneTest.h"

/// A scene test that can make clips of one second and tell what is playing.
class SoundTest : public SceneTest {
protected:
    using Names = std::vector<std::string>;

    Hold ownAssets = Assets::AddRoot(UserFolder::GetPath());

    static AudioClip MakeClip(const std::string& name) {
        EXPECT_TRUE(
            WriteFileAtomically(UserFolder::Locate("sounds/" + name + ".json"), R"({"seconds": 1, "peak": 1})"));
        return AudioClip::Load(name);
    }

    static Names GetPlaying() {
        Names names;
        for (const std::shared_ptr<Voice>& voice : AudioMixer::Get().GetVoices()) {
            if (voice->playing) names.emplace_back(voice->clip.GetName());
        }
        return names;
    }

    static const Voice& GetNewestVoice() { return *AudioMixer::Get().GetVoices().back(); }
};
