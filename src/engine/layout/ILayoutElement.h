#pragma once

/// Also the index of that direction in a `Vec2`.
enum Axis { Horizontal, Vertical };

/// The room that something asks for along one axis. A negative value states no wish.
struct LayoutSize {
    float min = -1;
    float preferred = -1;
    /// Its share of the room that is left when all have their preferred size.
    /// With 0 it is not stretched across its row or column either.
    float flexible = -1;
};

/// A component that tells layouts how much room its object needs. It calls `Layout::MarkDirty` when the answer changes.
class ILayoutElement {
public:
    static constexpr int backgroundPriority = -1;
    /// The size that the object's rectangle was given ranks here.
    static constexpr int ownSizePriority = 1;

    /// Widths are settled first, so a height may depend on the object's present width.
    virtual LayoutSize GetLayoutSize(Axis axis) = 0;
    /// Of several elements on one object, the highest priority that states a wish counts.
    virtual int GetLayoutPriority() const { return 0; }

protected:
    ~ILayoutElement() = default;
};
