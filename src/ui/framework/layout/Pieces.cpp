#include "ui/framework/layout/Pieces.h"

#include <algorithm>

#include "engine/rendering/Camera.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Button.h"
#include "ui/framework/layout/AutoLayout.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

using Parameter = Action::Parameter;

/// They differ in colour and in shape, so a wrong index shows.
constexpr std::array placeholderSprites = {"gems/red",    "gems/blue",  "gems/green", "gems/yellow",
                                           "gems/purple", "gems/black", "gems/white"};
constexpr size_t platesOfNumberedAction = 3;

/// The template of the widget that has a `SCREEN` line for this class, or an empty text.
std::string FindRegisteredPath(const ComponentClass* componentClass) {
    const UITemplates::Registration* registration = UITemplates::FindRegistration(componentClass);
    return registration ? UITemplates::GetPath(registration->shortName) : "";
}

std::optional<FieldNode> MakeNode(const Gap& gap) {
    if (auto listed = FindFieldNode(GetTypeName(gap.type->target), Stem(gap.name))) return listed;
    const ComponentClass* targetClass = gap.type->GetTargetClass();
    if (!targetClass) return std::nullopt;
    if (const std::string path = FindRegisteredPath(targetClass); !path.empty()) {
        return FieldNode{Zone::Tile, {{"use", path}}};
    }
    JsonObject nested = AutoLayout::Generate(*targetClass);
    if (!nested.contains("box")) return FieldNode{Zone::Unseen, std::move(nested)};
    if (gap.type->kind == FieldType::Kind::Link && !gap.index && !nested.contains("button")) {
        // A single panel is no cell among others: it is as high as what it shows.
        nested["box"].at(1) = 0;
        nested["collapse"] = true;
    }
    return FieldNode{Zone::Tile, std::move(nested)};
}

std::optional<FieldNode> MakeLinkedNode(const Gap& gap) {
    if (gap.type->target == typeid(Camera)) {
        return FieldNode{Zone::Unseen, {{"class", "SharedCamera"}, {"field", gap.path}}};
    }
    const std::optional<FieldNode> made = MakeNode(gap);
    if (!made) return std::nullopt;
    JsonObject node{{"id", gap.path}};
    node.insert(made->json.begin(), made->json.end());
    return FieldNode{made->zone, std::move(node)};
}

JsonValue MakeTemplate(const Gap& gap) {
    std::optional<FieldNode> node = gap.type->GetTargetClass() ? MakeNode(gap) : std::nullopt;
    if (!node) return JsonObject();
    if (node->zone == Zone::Plate && !node->json.contains("use")) node->json["button"] = "";
    node->json.erase("collapse");
    return std::move(node->json);
}

bool IsClickable(const JsonObject& node) {
    const JsonValue* path = node.if_contains("use");
    return node.contains("button") || (path && Templates::Get(path->as_string()).GetComponent<Button>());
}

/// How well a piece suits an action of its stem; 0 for not at all.
int RateAsCaller(const Piece& piece, bool isClick) {
    if (piece.node.contains("on")) return 0;
    if (piece.zone == Zone::Plate || piece.zone == Zone::Control) return 2;
    return isClick && (piece.zone == Zone::Group || (piece.zone == Zone::Tile && !IsClickable(piece.node)));
}

std::string WriteCall(const Action& action, const Piece& caller) {
    const bool bringsValue = caller.zone == Zone::Control && !(caller.index && action.parameter == Parameter::Int);
    if (bringsValue || action.parameter == Parameter::None) return std::string(action.name);
    if (action.parameter == Parameter::Object) return fmt::format("{}($self)", action.name);
    if (action.parameter == Parameter::Text) return fmt::format("{}({})", action.name, caller.stem.ToCaption());
    return fmt::format("{}({})", action.name, caller.index.value_or(0));
}

/// A scene object becomes the button. A record has its own button take the click, if it has one.
void MakeCaller(Piece& piece, const std::string& call) {
    if (piece.zone == Zone::Group) {
        piece.zone = Zone::Plate;
        piece.node = JsonObject{{"id", piece.node.at("id")}};
    } else if (piece.zone == Zone::Tile) {
        const auto plate = std::ranges::find(piece.inner, Zone::Plate, &Piece::zone);
        if (plate != piece.inner.end()) return MakeCaller(*plate, call);
        piece.node["button"] = true;
    }
    piece.node["on"] = call;
}

/// 0 if the piece does not belong there. A plate takes only what begins with its whole stem.
size_t RateAsHome(const Piece& home, const Piece& piece) {
    if ((home.zone != Zone::Group && !home.IsPlainPlate()) || (home.index && home.index != piece.index)) return 0;
    const size_t common = home.stem.CountCommonWords(piece.stem);
    const bool isWhole = common > 0 && common == home.stem.GetSize();
    const bool fitsOnPlate = isWhole && (piece.node.contains("label") || piece.node.contains("image"));
    return home.zone == Zone::Group || fitsOnPlate ? 2 * common + isWhole : 0;
}

void MoveIntoGroups(std::vector<Piece>& pieces) {
    for (auto piece = pieces.begin(); piece != pieces.end();) {
        const auto rate = [&](const Piece& home) { return RateAsHome(home, *piece); };
        const auto home = std::ranges::max_element(pieces, {}, rate);
        if ((piece->zone == Zone::Text || piece->zone == Zone::Picture) && rate(*home) > 0) {
            home->inner.push_back(std::move(*piece));
            piece = pieces.erase(piece);
        } else {
            if (piece->zone == Zone::Tile) MoveIntoGroups(piece->inner);
            ++piece;
        }
    }
}

}  // namespace

std::string Piece::GetCaption() const {
    return index ? fmt::format("{} {}", stem.ToCaption(), *index + 1) : stem.ToCaption();
}

Pieces::Pieces(Component& component) {
    for (const Gap& gap : Gaps::FindFields(component)) Add(gap, all);
    for (const Action& action : Gaps::FindActions(component)) Bind(action);
    MoveIntoGroups(all);
}

void Pieces::Add(const Gap& gap, std::vector<Piece>& pieces) {
    switch (gap.type->kind) {
    case FieldType::Kind::List:
        for (const Gap& element : gap.inner) Add(element, pieces);
        return;
    case FieldType::Kind::Record:
        pieces.push_back({Stem(gap.name), Zone::Tile, {{"name", gap.path}}, gap.name, gap.index, {}});
        for (const Gap& member : gap.inner) Add(member, pieces.back().inner);
        return;
    case FieldType::Kind::Value:
        settings[gap.path] = placeholderSprites[gap.index.value_or(0) % placeholderSprites.size()];
        return;
    case FieldType::Kind::Template: settings[gap.path] = MakeTemplate(gap); return;
    case FieldType::Kind::Link:
        if (std::optional<FieldNode> made = MakeLinkedNode(gap)) {
            pieces.push_back({Stem(gap.name), made->zone, std::move(made->json), gap.name, gap.index, {}});
        }
    }
}

void Pieces::Bind(const Action& action) {
    const Stem stem(action.name);
    const bool isClick = Gaps::IsClick(action);
    const auto rate = [&](const Piece& piece) { return piece.stem == stem ? RateAsCaller(piece, isClick) : 0; };
    const auto best = std::ranges::max_element(all, {}, rate);
    if (best == all.end() || rate(*best) == 0) {
        if (isClick) AddPiecesFor(action);
        return;
    }
    for (Piece& piece : all) {
        if (&piece != &*best && (!best->index || piece.field != best->field)) continue;
        // The plate of one element is captioned in the singular.
        piece.stem = stem;
        MakeCaller(piece, WriteCall(action, piece));
    }
    // Plates stand in the order of their actions.
    std::ranges::stable_partition(all,
                                  [&](const Piece& piece) { return piece.zone != Zone::Plate || piece.stem != stem; });
}

void Pieces::AddPiecesFor(const Action& action) {
    const Stem stem(action.name);
    const FieldNode made = FindFieldNode(action.parameter == Parameter::Bool ? "Toggle" : "Button", stem).value();
    const bool isNumbered = action.parameter == Parameter::Int;
    for (size_t i = 0; i < (isNumbered ? platesOfNumberedAction : 1); ++i) {
        Piece piece{stem, made.zone, {{"name", action.name}}, {}, isNumbered ? std::optional(i) : std::nullopt, {}};
        piece.node.insert(made.json.begin(), made.json.end());
        MakeCaller(piece, WriteCall(action, piece));
        all.push_back(std::move(piece));
    }
}
