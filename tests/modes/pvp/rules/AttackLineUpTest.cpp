#include <gtest/gtest.h>

#include "modes/pvp/rules/AttackLineUp.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/DemoTables.h"

namespace {

/// Owns wrestlers who are named like their groups.
class AttackLineUpTest : public testing::Test, public IWrestlerOwner {
protected:
    std::span<const WrestlerPtr> GetWrestlers() const override { return roster; }

    WrestlerPtr Get(std::string_view name) const { return FindWrestlerOfGroup(fmt::format("SS_{}", name)); }

    std::string Renew(std::initializer_list<std::string_view> names) const {
        std::vector<WrestlerPtr> lineUp;
        for (const std::string_view name : names)
            lineUp.push_back(name == "-" ? nullptr : std::make_shared<WrestlerItem>(fmt::format("CH_{}", name)));
        std::string text;
        for (const WrestlerPtr& member : RenewAttackLineUp(lineUp, *this))
            text += (text.empty() ? "" : " ") + member->Form->ID.substr(3);
        return text;
    }

    const DemoTables tables;
    std::vector<WrestlerPtr> roster;
};

TEST_F(AttackLineUpTest, OnlyWhoeverCannotAttackIsReplaced) {
    for (const char* name : {"comet", "diva", "yeti", "oma"})
        roster.push_back(std::make_shared<WrestlerItem>(fmt::format("CH_{}", name)));
    EXPECT_EQ(Renew({"yeti", "-", "diva"}), "yeti diva");
    EXPECT_EQ(Renew({"yeti", "yeti", "diva"}), "yeti comet diva");
    EXPECT_EQ(Renew({"chef", "oma"}), "comet oma") << "The chef has gone";

    Get("diva")->SetCurrentHP(0);
    Get("comet")->InFactionFeud = Get("oma")->InFightCard = true;
    EXPECT_EQ(Renew({"diva", "oma", "comet"}), "diva yeti") << "The injured stay, and nobody is left for the third";
    EXPECT_EQ(Renew({}), "");
}

}  // namespace
