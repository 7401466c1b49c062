/*
 * Reveals a text in a label over time. Type resets the clock, OnFrame turns the time that has
 * passed into a number of bytes, and ShowBytes moves this to the end of a character and writes the
 * label. Finish does the same with the whole length, after which OnFrame has nothing to do.
 */
#include "story/narrative/TypedText.h"

#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/audio/SoundEffect.h"

COMPONENT(TypedText);

namespace {

// In UTF-8 each byte after a character's first has the form 10xxxxxx, and a cut before it would
// split the character.
bool IsInsideCharacter(std::string_view text, size_t offset) {
    return offset < text.size() && (text[offset] & 0xC0) == 0x80;
}

}  // namespace

void TypedText::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, bytesPerSecond, voice, secondsBetweenSyllables);
}

void TypedText::Type(std::string newText, float newPitch) {
    text = std::move(newText);
    pitch = newPitch;
    time = 0;
    secondsToSyllable = 0;
    ShowBytes(0);
}

void TypedText::Finish() {
    ShowBytes(text.size());
}

void TypedText::OnFrame() {
    if (!IsTyping()) return;
    const float seconds = World::GetClock().GetRealFrameTime();
    time += seconds;
    secondsToSyllable -= seconds;
    if (secondsToSyllable <= 0) {
        // The melody repeats after a few syllables, but never sounds like a scale.
        constexpr std::array melody{1.0f, 1.12f, 0.94f, 1.06f, 0.89f};
        PlaySoundEffect(voice, pitch * melody[shownBytes % melody.size()]);
        secondsToSyllable = secondsBetweenSyllables;
    }
    // Counting from the whole time loses no fractions of a byte: 0.5 seconds at 55 give 27.
    ShowBytes(static_cast<size_t>(time * bytesPerSecond));
}

void TypedText::ShowBytes(size_t count) {
    count = std::min(count, text.size());
    while (IsInsideCharacter(text, count)) ++count;
    shownBytes = count;
    // The rest stays in the label, but transparent, so that words do not jump to another line
    // while they are written.
    GetComponent<Label>()->SetText(IsTyping() ? text.substr(0, count) + "<alpha=#00>" + text.substr(count) : text);
}
