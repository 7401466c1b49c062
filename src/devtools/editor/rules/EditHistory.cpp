/*
 * Puts a new text behind the present one and drops the oldest above the limit.
 */
#include "devtools/editor/rules/EditHistory.h"

void EditHistory::Record(std::string text) {
    if (text == GetText()) return;
    texts.resize(current + 1);
    texts.push_back(std::move(text));
    // 100 steps back need 101 texts, the present one included.
    if (texts.size() > MAX_UNDO_LEVELS + 1) texts.pop_front();
    current = texts.size() - 1;
}
