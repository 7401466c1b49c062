#pragma once

#include <functional>

#include "engine/templates/TemplateRef.h"
#include "ui/framework/lists/ListView.h"

class Label;

/// How one section of a `TileList` differs from the rest.
struct ListSection {
    /// This key or text stands on a divider above the section. A section without items shows no divider.
    std::string title{};
    /// 0 takes the list's number of columns.
    int columns = 0;
    /// This short name picks the template where the tile's class has several.
    std::string_view tile{};
};

/// A scrolling list or grid of any length: `{"id": "list", "use": "ui/tile-list", "columns": 4}`. A screen gives it
/// items, a class of tiles with a `SCREEN` line, and a function that fills a tile with an item:
///
///     list->Show<LetterRow>(letters, &LetterRow::Show);
///
/// Only the tiles in view exist, and each has shown other items before, so that function must set all that may differ.
/// A tile has the `box` of its template. Across the list, 0 stretches it over its column; along the list, 0 has it
/// laid out once for each item, so keep such lists to some hundred items.
class TileList : public ListDataSource {
public:
    int columns = 1;
    /// This key or text is shown while the list has no items, from the first `Show` or `Clear` on.
    std::string emptyText;

    void Describe(Fields& f) override;
    void OnLateFrame() override { ApplyChanges(); }

    /// Replaces all items. The list stays scrolled as far as it was.
    template <class Tile, class Item, class Fill>
    void Show(std::vector<Item> items, Fill fill, const ListSection& section = {}) {
        Clear();
        Add<Tile>(std::move(items), std::move(fill), section);
    }
    void Clear();
    /// Appends a section. `fill` is a member of the tile that takes an item, or a function of `(Tile&, const Item&)`.
    template <class Tile, class Item, class Fill>
    void Add(std::vector<Item> items, Fill fill, const ListSection& section = {}) {
        const int count = static_cast<int>(items.size());
        auto fillAt = [items = std::move(items), fill = std::move(fill)](SceneObject& tile, int index) {
            std::invoke(fill, *tile.GetComponent<Tile>(), items[index]);
        };
        AddSection(ComponentClass::Of<Tile>(), count, std::move(fillAt), section);
    }
    /// Fills the tiles again, for items that point to something that has changed.
    void Refresh() { hasChanged = true; }

    /// Brings an item to the start of the view. Items are counted through all sections.
    void ScrollTo(int itemIndex);
    void ScrollToEnd();
    /// Returns the tiles of this class that are in view.
    template <class Tile>
    std::vector<Ref<Tile>> GetTiles() {
        ApplyChanges();
        return GetObject().GetComponentsInChildren<Tile>(Inactive::Skip);
    }

    int GetNumberOfCells() const override { return static_cast<int>(lines.size()); }
    float GetCellViewSize(int lineIndex) override;
    Ref<ScrollerTileCellView> GetCellView(int lineIndex) override;

private:
    using FillAt = std::function<void(SceneObject& tile, int index)>;

    /// A divider is a run of one tile.
    struct Run {
        Ref<SceneObject> prototype;
        int count;
        int columns;
        FillAt fill;
    };
    /// One cell of the list view holds one line of tiles.
    struct Line {
        std::shared_ptr<const Run> run;
        /// The line's first item has this index in its run, and the next one in the whole list.
        int firstInRun;
        int firstInList;

        int GetTileCount() const { return std::min(run->columns, run->count - firstInRun); }
    };

    void AddSection(const ComponentClass& tileClass, int count, FillAt fill, const ListSection& section);
    void AddRun(Run run);
    void ApplyChanges();
    void PlaceTile(RectTransform& tile, const Run& run, int column, float length) const;
    float MeasureLine(const Line& line);

    Ref<ListView> view;
    TemplateRef<> divider;
    Ref<SceneObject> emptyNotice;
    Ref<Label> emptyLabel;

    std::vector<Line> lines;
    int itemCount = 0;
    bool hasChanged = false;
    /// Tiles without a length of their own are measured on these hidden copies, one for each prototype.
    std::unordered_map<ObjectId, Ref<SceneObject>> measuringTiles;
};
