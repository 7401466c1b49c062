#include "ui/framework/layout/Sections.h"

#include <algorithm>

namespace {

constexpr int gap = 14;
constexpr int plateHeight = 60;
constexpr int plateIconSize = 36;
constexpr int narrowestPlate = 150;
/// With more plates than this, three share a line in place of two.
constexpr size_t mostWidePlates = 6;
/// Three of them fit on a sheet. With more pieces than a narrow one holds, a tile is as wide as a popup allows.
constexpr int narrowTileWidth = 172;
constexpr int wideTileWidth = 480;
constexpr long mostPiecesOnNarrowTile = 5;
constexpr int tileMargin = 18;
constexpr int tileSpacing = 6;
constexpr int textHeight = 36;

constexpr std::string_view wordsOfPaper = "back cancel close exit filter help info later no skip sort";
constexpr std::string_view wordsOfDanger = "delete forfeit kick leave quit remove reset sell";
constexpr std::string_view wordsOfNextStep =
    "accept buy claim collect confirm continue fight go next ok play start yes";

std::string_view GetPlainStyle(const Piece& plate) {
    if (plate.stem.Mentions(wordsOfDanger)) return "red";
    return plate.stem.Mentions(wordsOfPaper) ? "paper" : "teal";
}

/// 0 for a plate that cannot be the gold one.
int RateAsNextStep(const Piece& piece) {
    if (!piece.IsPlainPlate() || piece.index || GetPlainStyle(piece) != "teal") return 0;
    if (piece.stem.Mentions(wordsOfNextStep)) return 3;
    return piece.node.contains("on") ? 2 : 1;
}

/// A label of the plate's own stem is its caption; other labels and pictures stand behind that.
JsonArray MakeFace(const Piece& plate, std::string_view labelStyle) {
    JsonArray face{JsonObject{{"label", plate.GetCaption()}, {"style", labelStyle}}};
    for (const Piece& piece : plate.inner) {
        JsonObject node{{"id", piece.node.at("id")}};
        if (!piece.node.contains("label")) {
            node.insert({{"image", ""}, {"fit", "KeepAspect"}, {"box", plateIconSize}, {"collapse", true}});
        } else if (piece.stem == plate.stem && !face[0].as_object().contains("id")) {
            face[0].as_object()["id"] = node["id"];
            continue;
        } else {
            node.insert({{"label", ""}, {"style", labelStyle}, {"collapse", true}});
        }
        face.push_back(std::move(node));
    }
    return face;
}

JsonObject MakePlate(const Piece& piece, std::string_view style, int width) {
    JsonObject node = piece.node;
    node["box"] = JsonArray{width, node.contains("box") ? node["box"].at(1) : plateHeight};
    if (!piece.IsPlainPlate()) return node;
    node["button"] = piece.inner.empty() ? piece.GetCaption() : "";
    node["style"] = style;
    if (piece.inner.empty()) return node;
    const JsonArray face = MakeFace(piece, style == "gold" || style == "paper" ? "button" : "buttonLight");
    node["children"].emplace_array().push_back(
        JsonObject{{"anchor", "fill"}, {"inset", JsonArray{24, 4, 24, 4}}, {"spacing", 6}, {"row", face}});
    return node;
}

int GetPlateWidth(float barWidth, size_t count) {
    const int perLine = std::clamp<int>(barWidth / narrowestPlate, 1, count > mostWidePlates ? 3 : 2);
    return (static_cast<int>(barWidth) - gap * (perLine - 1)) / perLine;
}

/// Pictures and tiles that follow each other share a shelf.
void AddToShelf(JsonArray& column, JsonObject node) {
    const auto isShelf = [](const JsonObject& last) { return last.contains("flow") && !last.contains("id"); };
    if (column.empty() || !isShelf(column.back().as_object())) {
        column.push_back(JsonObject{{"style", "shelf"}, {"flow", JsonArray()}});
    }
    column.back().at("flow").as_array().push_back(std::move(node));
}

/// Of a node that is filled, in a column of this width.
int EstimateHeight(const JsonValue& value, int width) {
    const JsonObject& node = value.as_object();
    const auto getSide = [](const JsonValue& item, size_t axis) {
        const JsonValue* box = item.as_object().if_contains("box");
        return box && box->is_array() ? box->at(axis).to_number<int>() : 0;
    };
    if (const int own = getSide(value, 1); own > 0) return own;

    int height = 0;
    if (const JsonValue* lines = node.if_contains("col")) {
        for (const JsonValue& line : lines->as_array()) height += EstimateHeight(line, width) + tileSpacing;
        return height;
    }
    if (!node.contains("flow")) return textHeight;
    int roomInLine = 0;
    for (const JsonValue& item : node.at("flow").as_array()) {
        if (getSide(item, 0) >= roomInLine) {
            height += EstimateHeight(item, width) + (height > 0 ? gap : 0);
            roomInLine = width + 1;
        }
        roomInLine -= getSide(item, 0) + gap;
    }
    return height;
}

}  // namespace

Sections::Sections(std::vector<Piece> pieces, float width, bool leads) {
    const int plateWidth = GetPlateWidth(width, std::ranges::count(pieces, Zone::Plate, &Piece::zone));
    const auto best = std::ranges::max_element(pieces, {}, RateAsNextStep);
    const Piece* nextStep = leads && best != pieces.end() && RateAsNextStep(*best) > 0 ? &*best : nullptr;

    for (Piece& piece : pieces) {
        switch (piece.zone) {
        case Zone::Group: piece.node["col"] = Sections(std::move(piece.inner), width, false).column; [[fallthrough]];
        case Zone::Text:
        case Zone::Control: column.push_back(std::move(piece.node)); break;
        case Zone::Tile:
            if (!piece.inner.empty()) FillTile(piece.node, std::move(piece.inner));
            [[fallthrough]];
        case Zone::Picture: AddToShelf(column, std::move(piece.node)); break;
        case Zone::Plate:
            if (&piece != nextStep) plates.push_back(MakePlate(piece, GetPlainStyle(piece), plateWidth));
            break;
        case Zone::Tabs: tabs.push_back(std::move(piece.node)); break;
        case Zone::List: lists.push_back(std::move(piece.node)); break;
        case Zone::Unseen: unseen.push_back(std::move(piece.node)); break;
        }
    }
    if (nextStep) plates.push_back(MakePlate(*nextStep, "gold", plateWidth));
}

JsonObject Sections::MakeFootBar() const {
    return {{"name", "FootBar"}, {"style", "shelf"}, {"flow", plates}};
}

JsonObject Sections::MakeRoom() const {
    JsonObject room{{"name", "Room"}};
    if (lists.empty()) return room;
    room["children"].emplace_array().push_back(JsonObject{{"anchor", "fill"}, {"spacing", gap}, {"col", lists}});
    return room;
}

void Sections::AddUnseenTo(JsonArray& children) const {
    if (unseen.empty()) return;
    children.push_back(
        JsonObject{{"name", "Unseen"}, {"anchor", "fill"}, {"ignoreLayout", true}, {"children", unseen}});
}

void Sections::FillTile(JsonObject& node, std::vector<Piece> pieces) {
    const auto isShown = [](const Piece& piece) { return piece.zone != Zone::Unseen; };
    const int width = std::ranges::count_if(pieces, isShown) > mostPiecesOnNarrowTile ? wideTileWidth : narrowTileWidth;
    const Sections sections(std::move(pieces), width - 2 * gap, false);
    JsonArray lines = sections.tabs;
    lines.insert(lines.end(), sections.column.begin(), sections.column.end());
    if (!sections.lists.empty() || !sections.tabs.empty()) {
        lines.emplace_back(sections.MakeRoom()).as_object()["box"] = JsonArray{0, narrowTileWidth};
    }
    if (!sections.plates.empty()) lines.push_back(sections.MakeFootBar());

    if (!lines.empty() || node.contains("button")) {
        const int height = EstimateHeight(JsonObject{{"col", lines}}, width - 2 * gap) + 2 * tileMargin;
        node.insert({{"style", "card"}, {"box", JsonArray{width, std::max(height, plateHeight)}}});
    }
    sections.AddUnseenTo(lines);
    if (!lines.empty()) node["col"] = std::move(lines);
}
