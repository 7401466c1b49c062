/*
 * Checks how a table of gates and a player segment together decide which features are on. Each
 * test loads both and then asks for one gate or for the whole list of active ones.
 */
#include "core/gates/FeatureGateManager.h"

#include <gmock/gmock.h>

#include "core/gates/FeatureGateData.h"

namespace {

struct Segment : IGateSegmentation {
    std::vector<std::string> gates;

    bool IsSegmentationReady() const override { return true; }
    const std::vector<std::string>& GetSegmentationGates() override { return gates; }
};

class FeatureGateManagerTest : public testing::Test {
protected:
    // The table manager is shared by the whole process, so rows left in it would reach the next
    // test.
    ~FeatureGateManagerTest() override { FeatureGateDataManager::Instance().Unload(); }

    void Set(std::string_view rows, std::vector<std::string> gates) {
        FeatureGateDataManager::Instance().LoadText(fmt::format("[{}]", rows));
        segment.gates = std::move(gates);
    }

    Segment segment;
    // Declared after the segment, so it is destroyed first and lets go while the segment still
    // exists.
    Hold use = FeatureGateManager::UseSegment(segment);
};

TEST_F(FeatureGateManagerTest, TableAndSegmentDecideTogether) {
    const struct {
        const char* row;
        std::vector<std::string> segment;
        bool isOn;
    } cases[] = {
        {"", {}, false},
        {"", {"gate_mail"}, true},
        {"", {"GATE_MAIL"}, false},
        {R"({"id": "gate_mail", "a": true})", {}, true},
        {R"({"id": "gate_mail", "a": true})", {"gate_mail", "!gate_mail"}, false},
        {R"({"id": "gate_mail", "a": true, "f": true})", {"!gate_mail"}, true},
        {R"({"id": "gate_mail", "f": true})", {"gate_mail"}, false},
    };
    // A "!" entry beats both the table's "a" and a plain entry. With "f" the segment has no say:
    // the gate stays on despite "!gate_mail", and without "a" it stays off despite "gate_mail".
    for (const auto& [row, gates, isOn] : cases) {
        // The name asked for is trimmed and its case ignored, but segment entries must match
        // exactly: "GATE_MAIL" there turns nothing on.
        Set(row, gates);
        EXPECT_EQ(FeatureGateManager::IsFeatureActive(" GATE_mail "), isOn) << row << testing::PrintToString(gates);
    }
}

TEST_F(FeatureGateManagerTest, ActiveListHoldsOnlyRealGatesThatAreOn) {
    Set(R"({"id": "gate_mail", "a": true}, {"id": "city", "a": true}, {"id": "none", "a": true})",
        {"chatV2", "!city", "no gate"});
    // Gates from the table come before those from the segment. "!city" takes out a row that is on,
    // and "none" and "no gate" do not count as gates.
    EXPECT_THAT(FeatureGateManager::GetActiveFeatureGates(), testing::ElementsAre("gate_mail", "chatV2"));
}

}  // namespace
