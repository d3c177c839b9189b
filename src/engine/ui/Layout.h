#pragma once
#include "engine/render/InstanceList.h"
#include "engine/ui/UiPart.h"

namespace Engine {
DEFINE_ENUM(Alignment, int, TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight)
// Shares of the free room before what is aligned: from the left, and from the top.
Vec2 AlignmentShare(Alignment alignment);

// Layouts are brought up to date before drawing, when a laid-out size is read, and by Layout::Rebuild.
class Layout {
  public:
    static void Rebuild(const UiRect& rect);     // it and all below, at once
    static void Mark(const SceneObject& object); // something has changed that layouts depend on
    static void Update(const UiRect& rect);      // the layouts that its size depends on
    static void UpdateAll();
    static LayoutWish WishOf(const UiRect& rect, int axis);
};

// Tells a layout other sizes than the object's graphics do, or how large these may become. Negative numbers have no
// opinion.
class LayoutElement final : public UiPart {
  public:
    std::optional<LayoutWish> Wish(int axis) const override;

    int WishRank() const override { return 1; }

    UI_SETTING(bool, IgnoresLayout, ignoresLayout, false)
    UI_SETTING(Vec2, Least, least, -1, -1)
    UI_SETTING(Vec2, Wanted, wanted, -1, -1)
    UI_SETTING(Vec2, Flexible, flexible, -1, -1)
    UI_SETTING(Vec2, Most, most, -1, -1)

  private:
    DESCRIBE_CLASS(LayoutElement, (UiPart)) {
        DESCRIBE_SETTING(LayoutElement, IgnoresLayout, ignoresLayout)
        DESCRIBE_SETTING(LayoutElement, Least, least)
        DESCRIBE_SETTING(LayoutElement, Wanted, wanted)
        DESCRIBE_SETTING(LayoutElement, Flexible, flexible)
        DESCRIBE_SETTING(LayoutElement, Most, most)
    }
};

// Makes its rectangle as large as its content wants to be.
class ContentFitter final : public UiPart {
  public:
    UI_SETTING(bool, FitsWidth, fitsWidth, true)
    UI_SETTING(bool, FitsHeight, fitsHeight, true)

  private:
    DESCRIBE_CLASS(ContentFitter, (UiPart)) {
        DESCRIBE_SETTING(ContentFitter, FitsWidth, fitsWidth)
        DESCRIBE_SETTING(ContentFitter, FitsHeight, fitsHeight)
    }
};

// Places the active children in their order.
class LayoutGroup : public UiPart, public InstanceList<LayoutGroup> {
  public:
    virtual void Measure(int axis) = 0; // what it wants itself; the children are measured already
    virtual void Arrange(int axis) = 0; // places the children and gives them sizes

    std::optional<LayoutWish> Wish(int axis) const override { return wishes[axis]; }

    bool HasNewMembers() const; // or another order of them, since it was last arranged

    UI_SETTING(Vec4, Padding, padding) // left, right, top, bottom
    UI_SETTING(Alignment, ChildAlignment, childAlignment, Alignment::TopLeft)

  protected:
    float Before(int axis) const { return axis == 0 ? padding.x : padding.z; } // the padding at the start …

    float Around(int axis) const { return axis == 0 ? padding.x + padding.y : padding.z + padding.w; } // … and in all

    float Room(int axis) const;                                                // inside the padding
    std::vector<UiRect*> Members();                                            // valid during the layout
    void Put(UiRect& child, int axis, float start, std::optional<float> size); // from the left or the top
    LayoutWish wishes[2];

  private:
    std::uint32_t order = 0;

    DESCRIBE_CLASS(LayoutGroup, (UiPart)) {
        DESCRIBE_SETTING(LayoutGroup, Padding, padding)
        DESCRIBE_SETTING(LayoutGroup, ChildAlignment, childAlignment)
    }
};

// A row or a column.
class LineLayout : public LayoutGroup {
  public:
    void Measure(int axis) override;
    void Arrange(int axis) override;

    UI_SETTING(float, Spacing, spacing, 0)
    // Whether it sets the children's sizes, too: to what they want, and more when they are flexible.
    UI_SETTING(bool, SetsWidth, setsWidth, false)
    UI_SETTING(bool, SetsHeight, setsHeight, false)

  protected:
    explicit LineLayout(int lineAxis) : along(lineAxis) {}

  private:
    LayoutWish MemberWish(const UiRect& child, int axis) const;
    void ArrangeAlong(int axis);
    void ArrangeAcross(int axis);

    bool Sets(int axis) const { return axis == 0 ? setsWidth : setsHeight; }

    int along;

    DESCRIBE_CLASS(LineLayout, (LayoutGroup)) {
        DESCRIBE_SETTING(LineLayout, Spacing, spacing)
        DESCRIBE_SETTING(LineLayout, SetsWidth, setsWidth)
        DESCRIBE_SETTING(LineLayout, SetsHeight, setsHeight)
    }
};

class HorizontalLayout final : public LineLayout {
  public:
    HorizontalLayout() : LineLayout(0) {}
    DESCRIBE(HorizontalLayout, (LineLayout))
};

class VerticalLayout final : public LineLayout {
  public:
    VerticalLayout() : LineLayout(1) {}
    DESCRIBE(VerticalLayout, (LineLayout))
};

// Cells of one size, row by row from the top left.
class GridLayout final : public LayoutGroup {
  public:
    void Measure(int axis) override;
    void Arrange(int axis) override;

    UI_SETTING(Vec2, CellSize, cellSize, 100, 100)
    UI_SETTING(Vec2, Spacing, spacing)
    UI_SETTING(int, Columns, columns, 0) // 0 takes as many as there is room for

  private:
    int ColumnCount(int cells) const;

    DESCRIBE_CLASS(GridLayout, (LayoutGroup)) {
        DESCRIBE_SETTING(GridLayout, CellSize, cellSize)
        DESCRIBE_SETTING(GridLayout, Spacing, spacing)
        DESCRIBE_SETTING(GridLayout, Columns, columns)
    }
};
} // namespace Engine
