/*
 * Reads one row of the tutorial table into a step and derives from its popup type how far it
 * limits touches. `Populate` goes through the columns with helpers that split lists, parse calls
 * and match enum names; absent columns get a default. Links between rows, such as `Index` and the
 * lesson of a row without a `Block`, are filled in later by `TutorialDataManager`.
 */
#include "tutorial/tables/TutorialState.h"

#include "core/util/Strings.h"
#include "superstars/tables/TextColumns.h"

namespace {

/// Takes a member's name in any case, or its number.
template <NamedEnum Enum>
Enum LoadEnumInAnyCase(const JsonObject& row, std::string_view key, Enum fallback) {
    const std::string text = QZUtils::LoadString(row, key, "");
    if (text.empty()) return fallback;
    const std::optional<int> number = QZUtils::TryParseInvariant<int>(text);
    for (const Enum value : GetEnumNames(Enum{}).values) {
        // For `PopupTypeEnum`, "dialog" and "1" both give `Dialog`. Text that is no number leaves
        // `number` empty, which equals no value, so only the name can match then.
        if (number == static_cast<int>(value) || EqualsIgnoringCase(GetEnumName(value), text)) return value;
    }
    // A misspelt name or a number outside the enum, such as "7" for a popup type, is an error and
    // does not turn into the fallback.
    throw FieldError(FieldError::Kind::BadText, key, text);
}

std::vector<std::string> LoadNames(const JsonObject& row, std::string_view key, char separator) {
    std::vector<std::string> names = SplitTrimmed(QZUtils::LoadString(row, key, ""), separator);
    // Doubled or trailing separators leave empty pieces: "A;;B" becomes A and B. An empty column
    // gives an empty list, which callers test with `empty()`.
    std::erase(names, "");
    return names;
}

std::vector<TutorialCall> LoadCalls(const JsonObject& row, std::string_view key) {
    std::vector<TutorialCall> calls;
    // The calls keep the order of the column, and `Parse` never sees an empty piece.
    for (const std::string& text : LoadNames(row, key, ';')) calls.push_back(TutorialCall::Parse(text));
    return calls;
}

Vec2 LoadOffset(const JsonObject& row, std::string_view key) {
    const std::vector<std::string> numbers = Split(QZUtils::LoadString(row, key, ""), ',');
    // "12,-5" gives (12, -5), and "12" alone gives (12, 0). The first piece is read without a
    // check, so `Split` has to return at least one piece even for an empty column.
    return {QZUtils::GetFloatValue(numbers[0], 0), numbers.size() > 1 ? QZUtils::GetFloatValue(numbers[1], 0) : 0};
}

}  // namespace

// The keys follow the table's own spelling, which often differs from the member's: `ID` comes from
// "State", `Dependency` from "Depend" and `SimpleIndicator` from "SI".
void TutorialState::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "State", "");
    ContinueThrough = LoadEnumInAnyCase(row, "ContinueThrough", ContinueThroughType::Default);
    PopupType = LoadEnumInAnyCase(row, "PopupType", PopupTypeEnum::None);

    Text = QZUtils::LoadString(row, "Text", "");
    ButtonText = QZUtils::LoadString(row, "ButtonText", "");
    TextHeader = QZUtils::LoadString(row, "TextHeader", "");
    TextSubHeader = QZUtils::LoadString(row, "TextSubHeader", "");
    ActorGroupID = QZUtils::LoadString(row, "ActorGroupID", "");
    const std::string picture = QZUtils::LoadString(row, "Tex", "");
    // The "Tex" column means different things by popup type, so `PopupType` must be read before
    // it. For a `FullScreenODL` step "picture,true" is a path and the flash; for the others it is
    // a picture in the portrait folder.
    if (PopupType == PopupTypeEnum::FullScreenODL) {
        const std::vector<std::string> pictureAndFlash = Split(picture, ',');
        FullScreenODL = pictureAndFlash[0];
        FullScreenODLFlash = pictureAndFlash.size() > 1 && QZUtils::ParseInvariant<bool>(pictureAndFlash[1]);
    } else {
        CharacterTexture = PictureIn("UI/WrestlersPortraitBig/", picture);
    }
    PanelReverse = QZUtils::LoadBool(row, "PanelReverse", false);
    BigPanel = QZUtils::LoadBool(row, "BigPanel", false);
    PopupLocation = LoadEnumInAnyCase(row, "PopupLocation", PopupLocationEnum::Low);
    PopupY = QZUtils::LoadInt(row, "PopupY", 0);

    Targets = LoadNames(row, "TargetObjectName", ';');
    Highlights = LoadNames(row, "HighlightObjectName", ';');
    HighlightDelay = QZUtils::LoadFloat(row, "HighlightDelay", 0);
    TargetOffset = LoadOffset(row, "TargetOffset");
    AnimationIndex = QZUtils::LoadInt(row, "AnimationIndex", 0);

    StartDelay = QZUtils::LoadFloat(row, "StartDelay", 0);
    ShouldStartFunctionCalls = LoadCalls(row, "ShouldStartFunctionCall");
    ShouldSkipFunctionCalls = LoadCalls(row, "ShouldSkipFunctionCall");
    ShouldEndFunctionCalls = LoadCalls(row, "ShouldEndFunctionCall");
    EntryFunctionCalls = LoadCalls(row, "EntryFunctionCall");
    DisplayFunctionCalls = LoadCalls(row, "DisplayFunctionCall");
    ExitFunctionCalls = LoadCalls(row, "ExitFunctionCall");
    SkipFunctionCalls = LoadCalls(row, "SkipFunctionCall");

    // Separated by commas, unlike the targets and calls above, which use semicolons.
    PrerequisiteBlocks = LoadNames(row, "PrerequisiteBlocks", ',');
    QuestID = QZUtils::LoadString(row, "QuestID", "");
    QuestOverrides = TutorialQuestOverrides::Parse(QZUtils::LoadString(row, "QuestOverrides", ""));
    PlayerLocation = QZUtils::LoadString(row, "playerLocation", "");
    BlockId = QZUtils::LoadString(row, "Block", "");
    IsFTUE = QZUtils::LoadBool(row, "isFTUE", false);
    Condition = QZUtils::LoadString(row, "Condition", "");
    Dependency = QZUtils::LoadString(row, "Depend", "");
    SimpleIndicator = QZUtils::LoadBool(row, "SI", false);
}

bool TutorialState::UseFullScreenCollider() const {
    return PopupType == PopupTypeEnum::Dialog || PopupType == PopupTypeEnum::FullScreenODL ||
           PopupType == PopupTypeEnum::fullScreenText;
}

bool TutorialState::RestrictsTaps() const {
    // `Finger` limits taps without covering the screen. `Arrow`, `PlayMove` and `None` do neither.
    return UseFullScreenCollider() || PopupType == PopupTypeEnum::Finger;
}
