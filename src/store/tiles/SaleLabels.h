#pragma once

#include <optional>
#include <string>

#include "core/time/DateTime.h"

class Countdown;
class Label;
struct StoreOrder;

/// What tiles and dialogs both say about a sale. Each label stands on a parent, a pill or a badge, that is there only
/// while it has something to say.
namespace SaleLabels {

void ShowOnParent(Label& label, const std::string& text);
/// When the order stops being sold; none if it never does.
std::optional<DateTime> FindEnd(const StoreOrder& order);
/// Counts down to the end of a sale if that is near enough to matter, and tells whether it does.
bool ShowCountdown(Countdown& timer, std::optional<DateTime> end);

}  // namespace SaleLabels
