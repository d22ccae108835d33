#include "ui/common/views/LayoutManager.h"

#include <gtest/gtest.h>

namespace {

struct Item : ILayoutItem
{
    Item(QSize itemSize, int group, int itemColumn, bool startsRow) : size(itemSize)
    {
        groupType = group;
        column = itemColumn;
        isNewRow = startsRow;
    }
    QSize GetSize() const override { return size; }
    QPoint GetPosition() const override { return position; }
    void MoveTo(QPoint place) override { position = place; }

    QSize size;
    QPoint position{0, 0};
};

struct View : IApplicationViewLayout
{
    void SetScrollSize(QSize size) override { scrollSize = size; }
    void SetDivider(QRect place) override { divider = place; }

    QSize scrollSize;
    QRect divider;
};

/// Layout descriptions can't select this layout.
constexpr std::u16string_view mixedColumns = u"";

struct Case
{
    const char* description;
    std::u16string_view layout;
    std::vector<Item> items;
    std::vector<QPoint> places;
    QSize scrollSize;
};

TEST(LayoutTests, PlaceItems)
{
    const Case cases[] = {
        {"an empty column", u"SingleColumnLayout", {}, {}, {22, 8}},
        {"a group shares a row, which is as high as its highest",
         u"SingleColumnLayout",
         {{{100, 20}, 0, 0, true}, {{50, 20}, 3, 0, true}, {{60, 40}, 3, 0, true}, {{10, 10}, 0, 0, true}},
         {{22, 20}, {22, 48}, {94, 48}, {22, 96}},
         {154, 106}},
        {"another group starts another row",
         u"SingleColumnLayout",
         {{{50, 20}, 3, 0, true}, {{50, 20}, 4, 0, true}},
         {{22, 20}, {22, 48}},
         {72, 68}},
        {"two columns side by side",
         u"DoubleColumnLayout",
         {{{100, 24}, 0, 0, true}, {{80, 24}, 0, 1, false}},
         {{22, 20}, {210, 20}},
         {290, 52}},
        {"a new row begins below both columns",
         u"DoubleColumnLayout",
         {{{100, 24}, 0, 0, true}, {{80, 24}, 0, 1, true}},
         {{22, 20}, {210, 52}},
         {290, 84}},
        {"a histogram below two columns",
         mixedColumns,
         {{{100, 24}, 0, 0, true}, {{80, 24}, 0, 1, false}, {{300, 50}, 0, 2, true}, {{10, 10}, 0, 0, false}},
         {{22, 20}, {210, 20}, {22, 52}, {22, 110}},
         {290, 128}},
        {"free items stay", u"DummyLayout", {{{100, 20}, 0, 0, true}}, {{0, 0}}, {100, 20}},
    };
    for (const Case& expected : cases) {
        SCOPED_TRACE(expected.description);
        View view;
        const auto layout = expected.layout == mixedColumns ? std::make_unique<CMixedColumnLayout>(view)
                                                            : CreateLayoutManager(expected.layout, view, true);
        std::vector<Item> items = expected.items;
        for (Item& item : items)
            layout->AddItem(item);
        layout->Arrange();
        for (std::size_t index = 0; index < items.size(); ++index)
            EXPECT_EQ(items[index].position, expected.places[index]) << "item " << index;
        EXPECT_EQ(view.scrollSize, expected.scrollSize);
    }
}

TEST(LayoutTests, DrawTheDividerBetweenTheColumns)
{
    View view;
    const auto layout = CreateLayoutManager(u"DoubleColumnLayout", view, true);
    Item left({100, 24}, 0, 0, true);
    layout->AddItem(left);
    layout->Arrange();
    EXPECT_EQ(view.divider, QRect(166, 20, 1, 32));
}

TEST(LayoutTests, EndTheDividerAboveRowsOfFullWidth)
{
    View view;
    CMixedColumnLayout layout(view, true);
    Item items[] = {{{100, 24}, 0, 0, true}, {{80, 40}, 0, 1, false}, {{300, 50}, 0, 2, true}, {{300, 9}, 0, 2, true}};
    for (Item& item : items)
        layout.AddItem(item);
    layout.Arrange();
    EXPECT_EQ(view.divider, QRect(166, 20, 1, 48));
}

} // namespace
