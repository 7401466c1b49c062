#pragma once

#include <map>
#include <optional>
#include <string_view>
#include <vector>

#include "battle/level/rules/tables/PowerData.h"

/// Readers for the parameters of a power's row. Each throws for a text that it cannot read.
namespace PowerParams {

/// So many gems become one of these kinds, which is drawn for each of them.
struct Conversion {
    /// `Power_ClearLine` stands for either line gem, and an empty kind for a colour clear.
    std::vector<std::optional<GemType>> kinds;
    int count = 1;
};

struct Size {
    int columns;
    int rows;
};

/// Lines that lie side by side.
struct Band {
    bool isHorizontal;
    int lineCount;
};

int ReadCount(std::string_view text);
float ReadNumber(std::string_view text);
GemType ReadGemType(std::string_view text);
/// Reads a text such as "Power_ClearLine|Power_ClearArea:3,Power_ClearColor".
std::vector<Conversion> ReadConversions(std::string_view text);
/// The further hits for each kind of obstacle, from "Crate:2,Jelly".
std::map<ObstacleType, int> ReadAdditionalDamage(std::string_view text);
/// Reads a text such as "3x2".
Size ReadSize(std::string_view text);
/// Reads a text such as "Vertical:2".
Band ReadBand(std::string_view text);
/// The number after the first colon, or `fallback`.
int ReadCountAfterColon(std::string_view text, int fallback);

}  // namespace PowerParams
