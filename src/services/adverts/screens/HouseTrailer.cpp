#include "services/adverts/screens/HouseTrailer.h"

#include <cmath>

#include "engine/canvas/Image.h"
#include "engine/routines/Waits.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/audio/SoundEffect.h"
#include "ui/framework/input/BackButtonManager.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(HouseTrailer);

namespace {

constexpr double secondsPerCard = 2;

}  // namespace

void HouseTrailer::Card::Describe(Fields& f) {
    FIELDS(f, picture, text);
}

void HouseTrailer::Film::Describe(Fields& f) {
    FIELDS(f, ground, cards);
}

void HouseTrailer::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, films, ground, picture, text, countdown, premiere, rewardNote, cardTween, cardSound);
    ACTIONS(f, OnClickLeave);
}

void HouseTrailer::OnDisable() {
    bypass.reset();
}

Routine HouseTrailer::Play(int filmNumber, bool earnsReward) {
    const Film& film = films[filmNumber % films.size()];
    ground->SetColor(film.ground);
    rewardNote->SetActive(earnsReward);
    bypass.emplace();
    BackButtonManager::SetTakesBackKey({this, &HouseTrailer::OnClickLeave}, true);

    const double end = World::GetClock().GetRealTime() + film.cards.size() * secondsPerCard;
    size_t cardsLeft = film.cards.size() + 1;
    while (!hasLeft && World::GetClock().GetRealTime() < end) {
        const double secondsLeft = end - World::GetClock().GetRealTime();
        countdown->SetText(std::to_string(static_cast<int>(std::ceil(secondsLeft))));
        const auto left = static_cast<size_t>(std::ceil(secondsLeft / secondsPerCard));
        if (left < cardsLeft) {
            cardsLeft = left;
            premiere->SetActive(cardsLeft == 1);
            Show(film.cards[film.cards.size() - cardsLeft]);
        }
        co_await NextFrame();
    }
}

void HouseTrailer::Show(const Card& card) {
    picture->SetSprite(Sprite::Load(card.picture));
    text->SetTemplateText(card.text);
    cardTween->Play();
    PlaySoundEffect(cardSound);
}
