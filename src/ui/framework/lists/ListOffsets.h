#pragma once

#include <vector>

/// The cells of a list from `first` up to, but without, `end`.
struct CellRange {
    int first = 0;
    int end = 0;

    bool Contains(int index) const { return first <= index && index < end; }
    bool operator==(const CellRange&) const = default;
};

/// Where the cells of a list lie along it: the running sums of their sizes, with a gap between neighbours.
class ListOffsets {
public:
    explicit ListOffsets(float gap = 0) : gap(gap) {}

    void Append(float size);
    int GetCount() const { return static_cast<int>(ends.size()); }
    float GetStart(int index) const { return static_cast<float>(GetExactStart(index)); }
    float GetSize(int index) const { return static_cast<float>(ends[index] - GetExactStart(index)); }
    float GetLength() const { return ends.empty() ? 0 : static_cast<float>(ends.back()); }
    /// The cells that reach in between two places, by binary search.
    CellRange FindBetween(float from, float to) const;

private:
    double GetExactStart(int index) const { return index == 0 ? 0 : ends[index - 1] + gap; }

    float gap;
    std::vector<double> ends;  // summed as floats, ten thousand rows would drift apart
};
