#pragma once

#include <span>
#include <string>

#include "engine/base/Color.h"
#include "engine/base/Ref.h"

class EraAndStableData;
class Image;
class Label;
class WeaponItem;
class WrestlerData;
class WrestlerItem;

/// What screens show of a wrestler or a weapon and the rules cannot give, because it takes the scene.
namespace WrestlerDisplay {

Color GetClassColor(const WrestlerItem& wrestler);
Color GetCharacterClassColor(const WrestlerData& form);
/// The picture of the wrestler's class and style.
std::string GetClassGemSpriteName(const WrestlerItem& wrestler);
/// Fades the logo of a class, an era or a link in.
void LoadEraIconFromODL(const EraAndStableData& row, Ref<Image> image);
/// Shows one of the weapon's effects in each label, and hides the labels that are left over.
void UpdateDescription(const WeaponItem& weapon, std::span<const Ref<Label>> labels);

}  // namespace WrestlerDisplay
