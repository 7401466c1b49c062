#include <gmock/gmock.h>

#include "core/json/TextValues.h"
#include "net/protocol/Envelope.h"
#include "net/protocol/RequestForm.h"
#include "support/LogCapture.h"

namespace {

using Fields = std::map<std::string, std::string>;

struct Order {
    std::string beltId;
    int count = 0;
    bool isGift = false;
    int win = 0;
    std::map<std::string, int> payment;
    int discount = -1;
    float share = 0;

    void Describe(WireFields& f) {
        f("belt_id", beltId);
        f("count", count);
        f("is_gift", isGift);
        f.Within("win", win, -1, 1);
        f("payment", payment);
        f.Optional("discount", discount, -1);
        f.Optional("share", share);
    }
    bool operator==(const Order&) const = default;
};

struct Delivery {
    static constexpr MessageType type = "77";
    std::optional<std::string> note;
    std::vector<int> sizes;
    std::map<std::string, int> totals;

    void Describe(WireFields& f) {
        f("note", note);
        f.JsonText("sizes", sizes);
        f.Rest("totals", totals);
    }
    bool operator==(const Delivery&) const = default;
};

const Order order{.beltId = "Gold & Grün=1", .count = 2, .isGift = true, .win = -1, .payment = {{"Coins", 5}}};

TEST(RequestFormTest, ARecordTravelsAsTextsAndComesBackWhole) {
    const RequestForm form = RequestForm::Of(order);
    EXPECT_EQ(form.fields, (Fields{{"belt_id", "Gold & Grün=1"},
                                   {"count", "2"},
                                   {"is_gift", "1"},
                                   {"win", "-1"},
                                   {"payment", R"({"Coins":5})"}}));
    EXPECT_EQ(RequestForm::Decode(form.Encode()).value().Read<Order>(), order);
}

TEST(RequestFormTest, BadNumbersAreRefused) {
    const Fields::value_type cases[] = {{"count", "-1"},
                                        {"count", "1000000001"},
                                        {"count", "99999999999999999999"},
                                        {"count", ""},
                                        {"count", "1.5"},
                                        {"count", "2x"},
                                        {"payment", R"({"Coins":-5})"},
                                        {"payment", "[5]"},
                                        {"win", "2"},
                                        {"is_gift", "2"},
                                        {"discount", "-2"},
                                        {"share", "nan"},
                                        {"share", "-0.5"}};
    for (const auto& [key, text] : cases) {
        RequestForm form = RequestForm::Of(order);
        form.fields[key] = text;
        EXPECT_THROW(form.Read<Order>(), FieldError) << key << "=" << text;
    }
    RequestForm incomplete = RequestForm::Of(order);
    incomplete.fields.erase("count");
    EXPECT_THROW(incomplete.Read<Order>(), FieldError);
}

TEST(RequestFormTest, MalformedBodiesAreNoForms) {
    for (const char* body : {"a", "a=%", "a=%4", "a=%zz", "a=%-1", "a=1&a=2", "a=%FF", "a=1&"}) {
        EXPECT_FALSE(RequestForm::Decode(body)) << body;
    }
    EXPECT_EQ(RequestForm::Decode("a=x+y%21&b=").value().fields, (Fields{{"a", "x y!"}, {"b", ""}}));
}

TEST(RequestFormTest, TheSignatureCoversEveryFieldTheKeyAndTheSession) {
    RequestForm form{{{"b", "2"}, {"a", "1"}}};
    form.Sign("key", "nonce1");
    EXPECT_EQ(form.Get("signature"), "N-vr5yQ2lfas4_MSVkmviJOLmkbHlH2wkeK5R6G7rkQ=");
    EXPECT_TRUE(form.IsSignedWith("key", "nonce1"));
    EXPECT_FALSE(form.IsSignedWith("other", "nonce1"));
    EXPECT_FALSE(form.IsSignedWith("key", "other"));
    form.fields["c"] = "3";
    EXPECT_FALSE(form.IsSignedWith("key", "nonce1"));
}

TEST(EnvelopeTest, AMessageTravelsByPosition) {
    const Delivery delivery{.sizes = {1, 2}, .totals = {{"Coins", -5}, {"Stars", 3}}};
    const std::string body = Envelope{.messages = {YKMessageResponse::Of(delivery)}}.Write();
    EXPECT_EQ(body, R"({"success":true,"data":[["77",0,null,"[1,2]","Coins",-5,"Stars",3]]})");
    EXPECT_EQ(Envelope::Parse(body).value().Read<Delivery>(), delivery);
}

TEST(EnvelopeTest, AReplyMayLeaveFieldsOutAndWriteNumbersInItsOwnWay) {
    const auto read = [](const char* data) {
        return Envelope::Parse(fmt::format(R"({{"success": true, "data": {}}})", data)).value().Read<Delivery>();
    };
    EXPECT_EQ(read("[[77, 0]]"), Delivery());
    EXPECT_EQ(read(R"([[77], [77, "x"], 5, [77, 0, [], [1, 1e19], "Coins", "x", "Stars", 3]])"),
              (Delivery{.sizes = {1}, .totals = {{"Stars", 3}}}));
    EXPECT_EQ(read(R"([77, 0, "Thanks", [1.5, -1.5, true], "Coins"])"),
              (Delivery{.note = "Thanks", .sizes = {2, -1, 1}, .totals = {{"Coins", 0}}}));
}

struct Team {
    std::string name;
    std::vector<int> scores;
    std::vector<std::optional<Order>> places;
    int shirt = 0;

    void Describe(WireFields& f) {
        f("name", name);
        f.InPlace()("scores", scores);
        f.InPlace()("places", places);
        f.Optional("shirt", shirt, 7);
    }
};

TEST(WireFieldsTest, OneOddThingInAReplyCostsOnlyItselfAndIsNamedOnce) {
    using Amounts = std::map<std::string, int>;
    const LogCapture log;
    const WireValues::Document reading("the wardrobe");
    EXPECT_EQ(FromWire<Amounts>(*ParseJson(R"({"Coins": 5, "Stars": null, "Keys": "x"})")), (Amounts{{"Coins", 5}}));
    EXPECT_THAT(log.warnings, testing::ElementsAre(testing::HasSubstr("the wardrobe")));
    EXPECT_FALSE(reading.IsWhole());

    const auto teams = FromWire<std::vector<Team>>(*ParseJson(R"([
        {"name": "Socks", "scores": [1, "many", 3], "places": [{"count": 1}, {"count": "x"}, null], "shirt": []},
        {"name": 5}, "Hats", {"scores": [4]}])"));
    ASSERT_EQ(teams.size(), 2u);
    EXPECT_EQ(teams[0].scores, (std::vector{1, 0, 3})) << "Whose positions count";
    EXPECT_EQ(teams[0].places.size(), 3u);
    EXPECT_TRUE(teams[0].places[0] && !teams[0].places[1]);
    EXPECT_EQ(teams[0].shirt, 7);
    EXPECT_EQ(teams[1].scores, std::vector{4});
}

TEST(WireFieldsTest, OneOddThingSpoilsAWholeForm) {
    for (const char* text : {R"({"Coins": 5, "Stars": null})", R"({"Coins": "x"})"}) {
        EXPECT_ANY_THROW((FromWire<std::map<std::string, int>>(*ParseJson(text), WireSource::Form))) << text;
    }
    EXPECT_ANY_THROW(FromWire<std::vector<int>>(*ParseJson("[1, null]"), WireSource::Form));
}

TEST(EnvelopeTest, APayloadThatDoesNotFitItsRecordThrows) {
    for (const char* data : {R"([[77, 0, null, {}]])", "[[78, 0]]"}) {
        const Envelope envelope = Envelope::Parse(fmt::format(R"({{"success": true, "data": {}}})", data)).value();
        EXPECT_ANY_THROW(envelope.Read<Delivery>()) << data;
    }
}

TEST(EnvelopeTest, OnlyAGoodEnvelopeParses) {
    for (const char* body : {"", "<html>", "[]", R"({"error": "no"})", R"({"success": false, "data": []})"}) {
        EXPECT_FALSE(Envelope::Parse(body)) << body;
    }
}

}  // namespace
