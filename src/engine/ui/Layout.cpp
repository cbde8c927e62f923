/*
 * Computes the rectangles of elements in rows, columns and grids, from the top of the tree down.
 * In a row or column, the widths of the items are found before their heights, because the height
 * of a wrapping text depends on its width. Items that fit their content ask it for its size, and a
 * nested layout answers by measuring its own items in the same way. On a phone, controls also get
 * room for a finger. The lists of all steps share one scratch memory, so none may be kept until
 * the next call of the public Arrange().
 */
#include "engine/ui/Layout.h"

#include <algorithm>
#include <cstddef>
#include <limits>
#include <numeric>

#include "engine/content/FieldValues.h"
#include "engine/platform/Device.h"
#include "engine/ui/DestructiveControl.h"
#include "engine/ui/Element.h"
#include "engine/ui/Fingertip.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Control.h"

namespace engine {

FIELDS_OF_DERIVED(Layout, Widget, m_Kind, m_MainAlign, m_CrossAlign, m_Spacing, m_Padding, m_Cell, m_Columns)

namespace {

using Fit = Element::Fit;

// Memory for the hundreds of short lists that are made in each frame. Arrange() frees all of it at once.
std::pmr::monotonic_buffer_resource* Scratch() {
    // Lists that don't fit into these 32 KB get their memory from the default resource until the
    // next release. Nothing here is locked, so all layout has to happen on one thread.
    static std::byte bytes[32768];
    static std::pmr::monotonic_buffer_resource memory(bytes, sizeof(bytes));
    return &memory;
}

// A list with room for one value for each item.
std::pmr::vector<float> ListFor(const std::pmr::vector<Element*>& items) {
    // Reserving matters, because a monotonic resource doesn't reuse what a growing vector gives
    // back: each reallocation would use up more of the buffer.
    std::pmr::vector<float> list(Scratch());
    list.reserve(items.size());
    return list;
}

// Returns the first enabled component that knows its size, such as a Label or a nested Layout, or
// null.
const SizedContent* ContentOf(const Element& element) {
    for (Component* component : element.Object().Components())
        if (const auto* content = Cast<SizedContent>(component))
            if (component->IsEnabled()) return content;
    return nullptr;
}

// An element that should fit its content but has none keeps its preferred size.
float WidthOf(const Element& element) {
    const bool fits = element.m_Fit == Fit::Width || element.m_Fit == Fit::Both;
    const SizedContent* content = fits ? ContentOf(element) : nullptr;
    return content ? content->PreferredWidth() : element.PreferredSize().x;
}

// Needs the final width of the element, since content such as a wrapping text can be higher when
// it is narrower.
float HeightOf(const Element& element, float width) {
    const bool fits = element.m_Fit == Fit::Height || element.m_Fit == Fit::Both;
    const SizedContent* content = fits ? ContentOf(element) : nullptr;
    return content ? content->PreferredHeight(width) : element.PreferredSize().y;
}

// An inactive object counts as empty, even if objects below it are active.
bool ContainsControl(const SceneObject& object) {
    return object.IsActive() &&
           (object.Get<Control>() || std::ranges::any_of(object.Children(), [](const SceneObject* child) {
                return ContainsControl(*child);
            }));
}

// On a phone, returns at least the size that a finger needs if the element contains a control.
float RoomForFinger(const Element& element, float size, float wanted = FingerSize) {
    // The search through the tree comes last, so that it runs only for elements that are too small
    // on a phone.
    return size < wanted && Device::IsPhone() && ContainsControl(element.Object()) ? wanted : size;
}

// How much narrower an element is than its parent, if it stretches with it.
float MarginOf(const SceneObject& object) {
    // An x of -24 beyond the anchors means that the element is 24 units narrower than its parent,
    // so the parent needs 24 more than the element.
    const auto* element = object.Get<Element>();
    const bool stretches = element && element->GetAnchors().low.x < element->GetAnchors().high.x;
    return stretches ? -element->SizeBeyondAnchors().x : 0.0f;
}

// Returns the width of a text that neither wraps nor ends in dots, and so has to fit.
float WidthOfText(const SceneObject& object) {
    // Returns 0 for a text that can wrap or be shortened, because it sets no minimum.
    const auto* label = object.Get<Label>();
    return label && !label->m_Wraps && !label->m_HasEllipsis ? label->PreferredWidth() : 0.0f;
}

enum class WidthNeed { Fingers, Texts, TextsWithMargin };

// Returns the smallest width in which all controls of the tree are wide enough for a finger, and also for
// their words if `needed` says so.
float MinWidth(const SceneObject& object, WidthNeed needed, bool isInControl = false) {
    if (!object.IsActive()) return 0.0f;
    const Layout* layout = object.Get<Layout>();
    const bool isRow = layout && layout->m_Kind == Layout::Kind::Row, isControl = object.Get<Control>();
    // Texts count only inside a control. A tree without controls therefore returns 0 and may
    // shrink to nothing.
    isInControl |= isControl;
    float sum = 0.0f, max = isInControl && needed != WidthNeed::Fingers ? WidthOfText(object) : 0.0f;
    for (const SceneObject* child : object.Children()) {
        const float min = MinWidth(*child, needed, isInControl);
        if (min <= 0.0f) continue;
        // Gaps count only between children that have a minimum. Two buttons that need 60 each,
        // with a spacing of 8, need 128 in a row. Elsewhere they share the width, so the widest
        // child with its margin decides.
        if (sum > 0.0f && isRow) sum += layout->m_Spacing;
        sum += min;
        max = std::max(max, min + MarginOf(*child));
    }
    const float own = isRow ? sum : max;
    // The 8 units around the words are the first thing that Shrink() gives up, as it begins with
    // WidthNeed::Texts.
    return isControl ? std::max(own + (needed == WidthNeed::TextsWithMargin ? 8.0f : 0.0f), FingerSize) : own;
}

// The width that an item gets if there is room. In a column, buttons are as wide as the column.
float WantedWidthOf(const Element& item, Layout::Kind kind) {
    const float width = WidthOf(item);
    // In a row on a phone, items start with full room for their words. If they are too wide
    // together, Widths() calls Shrink().
    if (kind != Layout::Kind::Row || !Device::IsPhone()) return RoomForFinger(item, width);
    return std::max(width, MinWidth(item.Object(), WidthNeed::TextsWithMargin));
}

float SumOf(const std::pmr::vector<float>& values) {
    return std::accumulate(values.begin(), values.end(), 0.0f);
}

float MaxOf(const std::pmr::vector<float>& values) {
    return values.empty() ? 0.0f : *std::ranges::max_element(values);
}

// Divides the room that is left over, or missing, among the items by their shares.
void DistributeRoom(std::pmr::vector<float>& sizes, const std::pmr::vector<float>& weights, float room) {
    // Sizes of 100 and 100 with shares of 1 and 3 in a room of 280 have 80 to spare and become 120
    // and 160. If room is missing, `spare` is negative and the same shares shrink the items.
    const float spare = room - SumOf(sizes), sum = SumOf(weights);
    if (sum <= 0.0f) return;
    // An item can't get narrower than 0, so the sum may stay larger than the room.
    for (size_t i = 0; i < sizes.size(); i++) sizes[i] = std::max(sizes[i] + spare * weights[i] / sum, 0.0f);
}

// The height of a row with controls on a phone. If the gaps between the rows are too small for fingers, the
// rows are higher instead.
float MinRowHeight(const Layout& column) {
    return FingerSize + std::max(FingerGap - column.m_Spacing, 0.0f);
}

// Enlarges items that contain controls to `wanted`, as far as there is room. Items with a share leave all
// their room to the others.
void EnlargeForFingers(const std::pmr::vector<Element*>& items, std::pmr::vector<float>& sizes,
                       const std::pmr::vector<float>& weights, float room, float wanted) {
    float missing = 0.0f;
    for (size_t i = 0; i < items.size(); i++) {
        missing += RoomForFinger(*items[i], sizes[i], wanted) - sizes[i];
        // Only items without a share use up room here. DistributeRoom() later takes what is needed
        // from the others.
        room -= weights[i] > 0.0f ? 0.0f : sizes[i];
    }
    if (missing <= 0.0f) return;
    // Two controls of 30 that want 50 are missing 40. In a room of 80, only 20 are left, so each
    // gets half of its wish and becomes 40.
    const float part = std::clamp(room / missing, 0.0f, 1.0f);
    for (size_t i = 0; i < items.size(); i++)
        sizes[i] += part * (RoomForFinger(*items[i], sizes[i], wanted) - sizes[i]);
}

// Returns how much of the spare room comes before the items.
float FractionBefore(Layout::Align align) {
    // Stretch counts as Start, because stretched items leave no room.
    return align == Layout::Align::Center ? 0.5f : align == Layout::Align::End ? 1.0f : 0.0f;
}

// The first item decides for all cells, so that the rows stay equally high.
float CellHeight(const Layout& grid, const std::pmr::vector<Element*>& items) {
    return items.empty() ? grid.m_Cell.y : RoomForFinger(*items.front(), grid.m_Cell.y);
}

}  // namespace

void ReadValue(Insets& value, const Json& json, FieldReader& reader) {
    if (!json.IsArray()) {
        float all = 0.0f;
        ReadValue(all, json, reader);
        value = {all, all, all, all};
        return;
    }
    float numbers[4] = {};
    // If the numbers can't be read, the value stays as it was.
    if (!ReadNumbers(numbers, 4, json, reader)) return;
    // A pair is repeated for the opposite sides: [12, 4] becomes 12 left, 4 top, 12 right and 4
    // bottom.
    const bool isPair = json.Items().size() == 2;
    value = {numbers[0], numbers[1], numbers[isPair ? 0 : 2], numbers[isPair ? 1 : 3]};
}

Json WriteValue(const Insets& value, FieldWriter&) {
    // Has to keep the order in which ReadValue() takes four numbers.
    const float numbers[] = {value.left, value.top, value.right, value.bottom};
    return WriteNumbers(numbers, 4);
}

// Returns the active children that take part in the layout, in the order in which they are placed.
std::pmr::vector<Element*> Layout::Items() const {
    std::pmr::vector<Element*> items(Scratch());
    items.reserve(Object().Children().size());
    for (const SceneObject* child : Object().Children()) {
        Element* element = child->IsActive() ? child->Get<Element>() : nullptr;
        if (element && !element->m_IgnoresLayout) items.push_back(element);
    }
    return items;
}

// There is one gap less than there are columns, so one spacing is added to the room before
// dividing: 316 units hold (316 + 8) / (100 + 8) = 3 cells of 100 with a spacing of 8. The result
// is at least 1, because callers divide by it.
int Layout::ColumnsIn(float room) const {
    if (m_Columns > 0) return m_Columns;
    // Without the hundredth, a rounding error could cost a column.
    return std::max(static_cast<int>((room + m_Spacing + 0.01f) / (m_Cell.x + m_Spacing)), 1);
}

float Layout::GapAfter(const std::pmr::vector<Element*>& items, size_t item) const {
    if (item + 1 >= items.size()) return 0.0f;
    if (!Device::IsPhone()) return m_Spacing;
    const SceneObject &before = items[item]->Object(), &after = items[item + 1]->Object();
    // Keeps a finger that misses one of the two from hitting the other. This gap replaces the
    // spacing and isn't added to it.
    const bool needsGap = (DestructiveControl::IsIn(before) && ContainsControl(after)) ||
                          (DestructiveControl::IsIn(after) && ContainsControl(before));
    // On a phone, wide gaps between groups become smaller, because the larger buttons need the room.
    constexpr float MaxOnPhone = 16.0f;
    return needsGap ? FingerSize + FingerGap : std::min(m_Spacing, MaxOnPhone);
}

float Layout::Gaps(const std::pmr::vector<Element*>& items) const {
    float sum = 0.0f;
    for (size_t i = 0; i < items.size(); i++) sum += GapAfter(items, i);
    return sum;
}

// If a row on a phone is too wide, makes the items with a share narrower first, then all others. Only if that
// isn't enough, buttons also lose the room for their words, but never that for fingers.
void Layout::Shrink(const std::pmr::vector<Element*>& items, std::pmr::vector<float>& widths,
                    const std::pmr::vector<float>& weights, float room) const {
    // Makes up to four passes, each with a lower minimum or more items that give room. The row can
    // still be too wide after the last one.
    for (const WidthNeed needed : {WidthNeed::Texts, WidthNeed::Fingers}) {
        for (const bool onlyGrowing : {true, false}) {
            std::pmr::vector<float> spare = ListFor(items);
            for (size_t i = 0; i < items.size(); i++) {
                const bool gives = !onlyGrowing || weights[i] > 0.0f;
                spare.push_back(gives ? widths[i] - MinWidth(items[i]->Object(), needed) : 0.0f);
            }
            // Measured again in each pass, as the one before may have freed only a part.
            const float missing = SumOf(widths) - room, all = SumOf(spare);
            if (missing <= 0.0f) return;
            if (all <= 0.0f) continue;
            // Each item gives in proportion to its spare room, and never more than that. Widths of
            // 200 and 100 with minimums of 100 and 50 have 150 to spare. If 60 are missing, they
            // give 40 and 20.
            for (size_t i = 0; i < items.size(); i++) widths[i] -= spare[i] * std::min(missing / all, 1.0f);
        }
    }
}

std::pmr::vector<float> Layout::Widths(const std::pmr::vector<Element*>& items, float room) const {
    std::pmr::vector<float> widths = ListFor(items), weights = ListFor(items);
    for (const Element* item : items) {
        const bool fills =
            m_Kind == Kind::Column && (m_CrossAlign == Align::Stretch || item->m_Grow.x > 0.0f);
        // A column limits each item to its own width. In a row, only the sum matters, and it is
        // corrected below.
        const float widest = m_Kind == Kind::Column ? room : std::numeric_limits<float>::max();
        widths.push_back(fills ? room : std::min(WantedWidthOf(*item, m_Kind), widest));
        weights.push_back(item->m_Grow.x);
    }
    if (m_Kind != Kind::Row) return widths;
    // DistributeRoom() could make buttons too narrow for a finger, so a row that is too wide on a
    // phone goes to Shrink() instead.
    if (Device::IsPhone() && SumOf(widths) > room - Gaps(items))
        Shrink(items, widths, weights, room - Gaps(items));
    else
        DistributeRoom(widths, weights, room - Gaps(items));
    return widths;
}

std::pmr::vector<float> Layout::Heights(const std::pmr::vector<Element*>& items,
                                        const std::pmr::vector<float>& widths, float room) const {
    std::pmr::vector<float> heights = ListFor(items), weights = ListFor(items);
    for (size_t i = 0; i < items.size(); i++) {
        const bool fills =
            m_Kind == Kind::Row && (m_CrossAlign == Align::Stretch || items[i]->m_Grow.y > 0.0f);
        const float height = fills ? room : HeightOf(*items[i], widths[i]);
        // Controls in a row may grow for a finger up to the height of the row. An item that is
        // already higher keeps its height.
        const bool mayGrow = m_Kind == Kind::Row && height < room;
        heights.push_back(mayGrow ? std::min(RoomForFinger(*items[i], height), room) : height);
        weights.push_back(items[i]->m_Grow.y);
    }
    if (m_Kind != Kind::Column) return heights;
    // Has to come before DistributeRoom(). With a room of 300, a button that grows from 30 to 50
    // leaves 250 for an item with a share. In the other order, that item would take 270 first, and
    // the column would be 20 too high.
    EnlargeForFingers(items, heights, weights, room - Gaps(items), MinRowHeight(*this));
    DistributeRoom(heights, weights, room - Gaps(items));
    return heights;
}

float Layout::PreferredWidth() const {
    const std::pmr::vector<Element*> items = Items();
    const float sides = m_Padding.left + m_Padding.right;
    if (m_Kind == Kind::Grid) {
        // Without a fixed number of columns, the grid wants all items in one row.
        const int columns = m_Columns > 0 ? m_Columns : static_cast<int>(items.size());
        return sides + static_cast<float>(columns) * (m_Cell.x + m_Spacing) - m_Spacing;
    }
    std::pmr::vector<float> widths = ListFor(items);
    for (const Element* item : items) widths.push_back(WantedWidthOf(*item, m_Kind));
    return sides + (m_Kind == Kind::Row ? SumOf(widths) + Gaps(items) : MaxOf(widths));
}

float Layout::PreferredHeight(float width) const {
    const std::pmr::vector<Element*> items = Items();
    const float inner = width - m_Padding.left - m_Padding.right, ends = m_Padding.top + m_Padding.bottom;
    if (m_Kind == Kind::Grid) {
        // Rounds up: 7 items in 3 columns need (7 + 2) / 3 = 3 rows. An empty grid has 0 rows, and
        // the maximum below keeps its height from becoming negative.
        const int columns = ColumnsIn(inner), rows = (static_cast<int>(items.size()) + columns - 1) / columns;
        return ends +
               std::max(static_cast<float>(rows) * (CellHeight(*this, items) + m_Spacing) - m_Spacing, 0.0f);
    }
    // Uses the same widths as PlaceItems() will for this width, so that texts wrap alike in both.
    const std::pmr::vector<float> widths = Widths(items, inner);
    std::pmr::vector<float> heights = ListFor(items);
    const float wanted = m_Kind == Kind::Column ? MinRowHeight(*this) : FingerSize;
    for (size_t i = 0; i < items.size(); i++)
        heights.push_back(RoomForFinger(*items[i], HeightOf(*items[i], widths[i]), wanted));
    return ends + (m_Kind == Kind::Column ? SumOf(heights) + Gaps(items) : MaxOf(heights));
}

void Layout::PlaceInGrid(const std::pmr::vector<Element*>& items, const Rect& room) const {
    const int columns = ColumnsIn(room.width);
    Vector2 cell{m_Cell.x, CellHeight(*this, items)};
    // Cells and gaps then fill the room exactly: 3 columns in 340 with a spacing of 8 are 348 / 3
    // - 8 = 108 wide.
    if (m_CrossAlign == Align::Stretch)
        cell.x = (room.width + m_Spacing) / static_cast<float>(columns) - m_Spacing;
    for (size_t i = 0; i < items.size(); i++) {
        const auto column = static_cast<float>(static_cast<int>(i) % columns);
        const auto row = static_cast<float>(static_cast<int>(i) / columns);
        // The y axis points up, so rows are counted down from the upper edge.
        const float top = room.Max().y - row * (cell.y + m_Spacing);
        items[i]->SetLayoutRect({room.x + column * (cell.x + m_Spacing), top - cell.y, cell.x, cell.y});
    }
}

void Layout::PlaceItems(const Element& element) const {
    const std::pmr::vector<Element*> items = Items();
    const Rect own = element.LocalRect();
    const Rect room{own.x + m_Padding.left, own.y + m_Padding.bottom,
                    own.width - m_Padding.left - m_Padding.right,
                    own.height - m_Padding.top - m_Padding.bottom};
    if (m_Kind == Kind::Grid) return PlaceInGrid(items, room);
    const std::pmr::vector<float> widths = Widths(items, room.width);
    const std::pmr::vector<float> heights = Heights(items, widths, room.height);
    const bool isRow = m_Kind == Kind::Row;
    // If the items are too large, this is negative: at -40, centered items stick out by 20 at both
    // ends.
    const float spare = (isRow ? room.width - SumOf(widths) : room.height - SumOf(heights)) - Gaps(items);
    float x = room.x, top = room.Max().y;
    (isRow ? x : top) += spare * FractionBefore(m_MainAlign) * (isRow ? 1.0f : -1.0f);
    for (size_t i = 0; i < items.size(); i++) {
        const float aside = isRow ? 0.0f : (room.width - widths[i]) * FractionBefore(m_CrossAlign);
        const float below = isRow ? (room.height - heights[i]) * FractionBefore(m_CrossAlign) : 0.0f;
        // A rectangle starts at its lower left corner, so the height is subtracted from the upper
        // edge.
        items[i]->SetLayoutRect({x + aside, top - below - heights[i], widths[i], heights[i]});
        if (isRow)
            x += widths[i] + GapAfter(items, i);
        else
            top -= heights[i] + GapAfter(items, i);
    }
}

void Layout::Arrange(Element& element) {
    // Frees the lists of earlier calls. This must not run while an arrangement is under way, since
    // its lists would lose their memory; the recursion therefore uses the private overload.
    Scratch()->release();
    const SceneObject* parent = element.Object().Parent();
    const Layout* outer = parent ? parent->Get<Layout>() : nullptr;
    Arrange(element, outer && outer->IsEnabled());
}

void Layout::Arrange(Element& element, bool isInLayout) {
    // In a layout, PlaceItems() of the parent has already set the size, unless the element ignores
    // the layout.
    if ((!isInLayout || element.m_IgnoresLayout) && element.m_Fit != Fit::No) {
        const float width = WidthOf(element);
        element.SetLayoutSize({width, HeightOf(element, width)});
    }
    const Layout* layout = element.Object().Get<Layout>();
    const bool isLayout = layout && layout->IsEnabled();
    if (isLayout) layout->PlaceItems(element);
    // Comes after the element has its own rectangle, because the layouts below divide the room
    // that they got from it. Below a child that is inactive or has no Element, nothing is
    // arranged.
    for (const SceneObject* child : element.Object().Children())
        if (Element* below = child->IsActive() ? child->Get<Element>() : nullptr) Arrange(*below, isLayout);
}

}  // namespace engine
