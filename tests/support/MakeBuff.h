#pragma once

#include "battle/fight/rules/buffs/BuffData.h"

/// A buff as a table's row would give it; a percentage is a fraction here.
inline BuffData MakeBuff(std::string_view kind, float value, std::string_view value2 = {}) {
    BuffData buff;
    buff.Value = value;
    buff.LoadValue2(value2);
    buff.RegisterBuffData(kind);
    return buff;
}
