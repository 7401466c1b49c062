#include "server/events/EventRivals.h"

#include <random>

#include "core/time/ServerClock.h"
#include "modes/events/tables/RBEEventData.h"
#include "server/players/People.h"

namespace {

constexpr int64_t secondsAnHour = 60 * 60;
/// The chance that a rival plays in an hour.
constexpr double diligence = 0.2;
constexpr int pointStep = 5;

}  // namespace

std::vector<EventStanding> ListRivals(const RunningEvent& running, int topPoints) {
    const int64_t now = std::min(QZUtils::EpochTime(), running.end);
    const double hours = std::max<double>(running.end - running.start, secondsAnHour) / secondsAnHour;
    const std::vector<const CastMember*>& cast = Cast::Instance().GetDatabase();
    std::vector<EventStanding> rivals;
    for (const CastMember* rival : cast) {
        // Each has dice of his own, which fall the same way whenever somebody looks.
        std::minstd_rand dice(static_cast<uint32_t>(running.start / secondsAnHour * cast.size() + rivals.size()));
        const auto roll = [&dice] { return std::generate_canonical<double, 24>(dice); };
        dice.discard(10);
        const double skill = roll() * roll() * 1.3;
        double score = 0;
        for (int64_t hour = running.start; hour < now; hour += secondsAnHour) {
            const double form = roll();
            if (roll() < diligence) score += 2 * form * skill * topPoints / (hours * diligence);
        }
        rivals.push_back({rival->Name, rival->ID, static_cast<int>(score) / pointStep * pointStep});
    }
    return rivals;
}
