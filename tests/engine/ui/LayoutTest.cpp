/*
 * Checks how a layout places and sizes the children of its group, and how labels fit their text
 * into the room they get. The fixture builds a group of 300 by 100 units with three items; a test
 * changes the settings and compares the outcome. Layout::Arrange places the children at once,
 * while Driver::RunFrames leaves that to the frame. Text is laid out when it is asked for, so
 * labels outside a working layout need no frame.
 */
#include "engine/ui/Layout.h"

#include <gtest/gtest.h>

#include "engine/platform/Driver.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EqualTextSize.h"
#include "engine/ui/Label.h"

using namespace engine;

namespace {

class LayoutTest : public testing::Test {
  protected:
    Element& Make(SceneObject& parent, Vector2 size) {
        Element& element = SceneObject::Make("element", &parent).Add<Element>();
        element.SetSize(size);
        return element;
    }
    // Returns for each item: x and y of its lower left corner inside the group, width and height.
    static std::string Places(const Element& group, const std::vector<Element*>& items) {
        std::string places;
        for (const Element* item : items) {
            const Rect rect = item->PixelRect(), outer = group.PixelRect();
            for (const float number : {rect.x - outer.x, rect.y - outer.y, rect.width, rect.height})
                places += std::to_string(static_cast<int>(std::lround(number))) + " ";
            places += "| ";
        }
        return places;
    }

    // The order of these members matters: the group needs the canvas, and the layout and the items
    // need the group. The items are made in the order of the braces, which is also their order in
    // the row.
    Canvas& canvas = SceneObject::Make("canvas").Add<Canvas>();
    Element& group = Make(canvas.Object(), {300, 100});
    Layout& layout = group.Object().Add<Layout>();
    std::vector<Element*> items = {&Make(group.Object(), {50, 20}), &Make(group.Object(), {30, 30}),
                                   // By default there are 8 units between items.
                                   &Make(group.Object(), {40, 40})};
};

}  // namespace

TEST_F(LayoutTest, RowsColumnsAndGridsPlaceTheirChildren) {
    // With a padding of 10, there are 280 by 80 units inside. The centered row takes 50 + 30 + 40
    // + 2 * 8 = 136 of them and starts at 10 + (280 - 136) / 2 = 82. The growing item gets the
    // other 144 and becomes 174 wide. The column is 106 high and runs out at the bottom, to -16,
    // instead of shrinking. A third cell beside the first two would need 316 units, so it goes
    // below.
    const struct {
        const char* name;
        Layout::Kind kind;
        Layout::Align along, across;
        float growth;
        const char* places;
    } cases[] = {
        {"row", Layout::Kind::Row, Layout::Align::Start, Layout::Align::Stretch, 0,
         "10 10 50 80 | 68 10 30 80 | 106 10 40 80 | "},
        {"row, centered", Layout::Kind::Row, Layout::Align::Center, Layout::Align::Center, 0,
         "82 40 50 20 | 140 35 30 30 | 178 30 40 40 | "},
        {"row, the second grows", Layout::Kind::Row, Layout::Align::Start, Layout::Align::End, 1,
         "10 10 50 20 | 68 10 174 30 | 250 10 40 40 | "},
        {"column", Layout::Kind::Column, Layout::Align::Start, Layout::Align::Stretch, 0,
         "10 70 280 20 | 10 32 280 30 | 10 -16 280 40 | "},
        {"grid", Layout::Kind::Grid, Layout::Align::Start, Layout::Align::Start, 0,
         "10 65 100 25 | 118 65 100 25 | 10 32 100 25 | "},
    };
    layout.m_Padding = {10, 10, 10, 10};
    layout.m_Cell = {100, 25};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        layout.m_Kind = c.kind;
        layout.m_MainAlign = c.along;
        layout.m_CrossAlign = c.across;
        // The cases share their items, so nothing may stay from the case before: the growth is set
        // back to 0, and a height that was stretched to 80 in the first case is 20 again in the
        // second.
        items[1]->m_Grow = {c.growth, 0};
        Layout::Arrange(group);
        EXPECT_EQ(Places(group, items), c.places);
    }
}

TEST_F(LayoutTest, HiddenChildrenLeaveNoGapAndASwitchedOffLayoutLetsGo) {
    items[0]->Object().SetActive(false);
    Driver::RunFrames();
    // The hidden item gives up its 50 units and the gap behind it, so the next one starts at 0 and
    // the last at 30 + 8 = 38.
    EXPECT_EQ(Places(group, {items[1], items[2]}), "0 0 30 100 | 38 0 40 100 | ");
    layout.SetEnabled(false);
    // Without the layout the shift by 5 has to last. Once the layout is on again, Arrange undoes
    // it.
    items[1]->SetPosition(items[1]->Position() + Vector2(0, 5));
    Driver::RunFrames();
    EXPECT_EQ(Places(group, {items[1], items[2]}), "0 5 30 100 | 38 0 40 100 | ");
    layout.SetEnabled(true);
    items[0]->Object().SetActive(true);
    Layout::Arrange(group);
    EXPECT_EQ(Places(group, {items[0], items[1]}), "0 0 50 100 | 58 0 30 100 | ");
}

TEST_F(LayoutTest, ElementsTakeTheSizeOfTheirContent) {
    layout.m_Kind = Layout::Kind::Column;
    group.m_Fit = Element::Fit::Height;
    Label& label = items[2]->Object().Add<Label>();
    label.SetText("one line");
    items[2]->m_Fit = Element::Fit::Height;
    Driver::RunFrames();
    const float oneLine = items[2]->Size().y;
    EXPECT_GT(oneLine, 15.0f);
    // 20 and 30 are the heights of the other items, 16 is the space between the three.
    EXPECT_NEAR(group.Size().y, 20 + 30 + 16 + oneLine, 0.1f);
    label.SetText("a text that is much too long for a single line of this narrow column");
    Driver::RunFrames();
    EXPECT_NEAR(items[2]->Size().y, 3.0f * oneLine, 2.0f);
    EXPECT_NEAR(group.Size().y, 20 + 30 + 16 + items[2]->Size().y, 0.1f);
}

TEST_F(LayoutTest, LongTextsShrinkAndThenEndInDots) {
    Label& label = items[0]->Object().Add<Label>();
    // The layout would stretch the item, and the text needs a fixed box of 100 by 24.
    layout.SetEnabled(false);
    items[0]->SetSize({100, 24});
    label.m_Wraps = false;
    label.SetText("Truss of doom");
    const float wide = label.TextRect().width;
    EXPECT_GT(wide, 110.0f);
    label.m_MinTextSize = 10.0f;
    // The label is 100 wide, and may be slightly wider because of rounding.
    EXPECT_LT(label.TextRect().width, 101.5f);
    EXPECT_GT(label.TextRect().width, 90.0f);
    // At 20 the text may no longer shrink enough to fit, so letters have to give way to the dots.
    label.m_MinTextSize = 20.0f;
    label.m_HasEllipsis = true;
    EXPECT_LT(label.TextRect().width, 101.5f);
    EXPECT_GT(label.TextRect().width, 80.0f);
    label.SetText("Truss\nof doom");  // a stranger's name must not cover its neighbours
    EXPECT_EQ(label.GetLetters().layout.lineWidths.size(), 1u);
    const size_t count = label.GetLetters().layout.glyphs.size();
    // Letter by letter, a stranger's endless name would take minutes.
    label.SetText("Truss of doom" + std::string(50'000, '!'));
    EXPECT_EQ(label.GetLetters().layout.glyphs.size(), count);
}

TEST_F(LayoutTest, ARowOfTextsShrinksTogetherAndGrowsBack) {
    group.Object().Add<EqualTextSize>().m_Labels = "element";
    std::vector<Label*> labels;
    for (const Element* item : items) labels.push_back(&item->Object().Add<Label>());
    for (Label* label : labels) label->m_MinTextSize = 8.0f;
    labels[0]->SetText("go");
    labels[1]->SetText("reinforced");
    // "reinforced" has to shrink to fit into 30 units, and "go" follows it although it has room
    // enough.
    Driver::RunFrames();
    EXPECT_LT(labels[1]->ShownTextSize(), 12.0f);
    EXPECT_EQ(labels[0]->ShownTextSize(), labels[1]->ShownTextSize());
    items[1]->Object().SetActive(false);
    Driver::RunFrames();
    EXPECT_EQ(labels[0]->ShownTextSize(), 20.0f);
    items[1]->Object().SetActive(true);
    Driver::RunFrames();
    EXPECT_LT(labels[0]->ShownTextSize(), 12.0f);
    labels[1]->SetText("on");
    // A row within the row, such as an open tray, has a size of its own.
    items[2]->Object().Add<EqualTextSize>();
    labels[2]->SetText("reinforced");
    Driver::RunFrames();
    EXPECT_EQ(labels[0]->ShownTextSize(), 20.0f);
}

TEST_F(LayoutTest, CenteredLinesShareTheirWordsEvenly) {
    Label& label = items[0]->Object().Add<Label>();
    layout.SetEnabled(false);
    items[0]->SetSize({300, 100});
    label.SetText("This very small bridge needs one beam.");
    // A copy, because the lines are laid out again when the alignment changes below. No alignment
    // has been set yet, so this relies on labels being centered by default.
    const std::vector<float> even = label.GetLetters().layout.lineWidths;
    label.m_Align = engine::TextAlign::Left;
    const std::vector<float> full = label.GetLetters().layout.lineWidths;
    // Ends the test here if a line is missing, as the checks below read both lines.
    ASSERT_EQ(even.size(), 2u);
    ASSERT_EQ(full.size(), 2u);
    EXPECT_LT(full[1], 0.4f * full[0]);
    EXPECT_GT(even[1], 0.7f * even[0]);
}
