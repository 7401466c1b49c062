/*
 * Explains which class beats which. ListAdvantages follows the tables from each winner to its
 * loser, and the popup then checks whether the result closes into one ring with a single bonus. If
 * it does, the fixed badges are filled in list order; otherwise a row is made for each advantage.
 * The order of the list therefore matters as much as its content.
 */
#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateRef.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolder.h"
#include "superstars/rules/WrestlerClass.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/RPSData.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

struct Advantage {
    GemType winner;
    GemType loser;
    std::string bonus;
};

/// Who is beaten comes next as the winner, as far as the table has it so.
std::vector<Advantage> ListAdvantages() {
    std::vector<Advantage> advantages;
    for (GemType winner : gemColors) {
        // `winner` is the loop's own copy, so moving it along the chain doesn't disturb the outer
        // loop. If A beats B, B beats C and C beats A, starting from A lists all three in that
        // order, and the passes for B and C add nothing.
        while (!std::ranges::count(advantages, winner, &Advantage::winner)) {
            const std::string id = fmt::format("Color_{}", GetEnumName(winner));
            const GemType loser = EraAndStableDataManager::GetGemTypeForClass(RPS::GetStrongAgainstColor(id));
            // A class that beats none ends the chain and gets no entry as a winner.
            if (loser == GemType::None) break;
            const long percent = std::lround(RPSDataManager::Instance().GetRPSBonus(id));
            advantages.push_back({winner, loser, FillText("!!CLASS_WHEEL_BONUS", {percent})});
            winner = loser;
        }
    }
    return advantages;
}

/// One class with its icon and name.
class ClassBadge : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, icon, caption);
    }

    void Show(GemType color) {
        icon->SetSprite(SharedSpritesHolder::Instance()->GetClassIcon(color));
        caption->SetText(WrestlerClass::GetClassName(color));
    }

private:
    Ref<Image> icon;
    Ref<Label> caption;
};

/// A class, the one that it beats, and what that is worth.
class AdvantageRow : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, winner, loser, bonus);
    }

    void Show(const Advantage& advantage) {
        winner->Show(advantage.winner);
        loser->Show(advantage.loser);
        bonus->SetText(advantage.bonus);
    }

private:
    Ref<ClassBadge> winner;
    Ref<ClassBadge> loser;
    Ref<Label> bonus;
};

/// Shows all classes in a ring, each followed by the one that it beats. Where they make no such ring, or gain
/// different bonuses, each has a row.
class ClassWheelPopup : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, ring, places, bonus, rows, rowTemplate);
    }

    void Setup() override {
        const std::vector<Advantage> advantages = ListAdvantages();
        const bool isRing = FitsRing(advantages);
        ring->SetActive(isRing);
        rows->SetActive(!isRing);
        if (!isRing) {
            for (const Advantage& advantage : advantages) rowTemplate.Instantiate(rows)->Show(advantage);
            return;
        }
        // FitsRing has made sure that there are as many advantages as places.
        for (size_t i = 0; i < places.size(); ++i) places[i]->Show(advantages[i].winner);
        bonus->SetText(advantages.front().bonus);
    }

private:
    bool FitsRing(const std::vector<Advantage>& advantages) const {
        if (advantages.size() != places.size()) return false;
        // Starting with the last loser makes the first comparison check that the ring closes. For
        // A-B, B-C, C-A the expected winner is A, then B, then C; each step compares it and puts
        // the current loser in its place.
        GemType next = advantages.back().loser;
        return std::ranges::all_of(advantages, [&](const Advantage& advantage) {
            return std::exchange(next, advantage.loser) == advantage.winner &&
                   advantage.bonus == advantages.front().bonus;
        });
    }

    Ref<SceneObject> ring;
    // Their number decides how many advantages a ring must have; with any other number the rows
    // are used.
    std::vector<Ref<ClassBadge>> places;
    Ref<Label> bonus;
    Ref<SceneObject> rows;
    TemplateRef<AdvantageRow> rowTemplate;
};

}  // namespace

COMPONENT(ClassBadge);
COMPONENT(AdvantageRow);
SCREEN("all_rps_popup", ClassWheelPopup);
