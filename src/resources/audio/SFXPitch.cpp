#include "resources/audio/SFXPitch.h"

#include "engine/templates/Fields.h"
#include "resources/audio/QelSoundPlayer.h"

COMPONENT(SFXPitch);

void SFXPitch::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, pitchGroup);
}

void SFXPitch::OnEnable() {
    const Ref<AudioSource> source = GetComponent<AudioSource>();
    const Ref<QelSoundPlayer> player = QelSoundPlayer::Instance();
    if (source && player) source->SetPitch(player->GetSFXPitch(pitchGroup));
}
