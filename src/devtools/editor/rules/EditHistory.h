#pragma once

#include <deque>
#include <string>

/// The texts that a level has had while it was edited. A step back or forward brings one of them back whole.
class EditHistory {
public:
    static constexpr size_t MAX_UNDO_LEVELS = 100;

    explicit EditHistory(std::string text = {}) : texts{std::move(text)} {}

    const std::string& GetText() const { return texts[current]; }
    /// Makes `text` the present one, and forgets what had been undone. A text that is present already is no step.
    void Record(std::string text);
    bool CanUndo() const { return current > 0; }
    bool CanRedo() const { return current + 1 < texts.size(); }
    /// These two do nothing at the end of the list.
    void Undo() { current -= CanUndo() ? 1 : 0; }
    void Redo() { current += CanRedo() ? 1 : 0; }

private:
    std::deque<std::string> texts;
    size_t current = 0;
};
