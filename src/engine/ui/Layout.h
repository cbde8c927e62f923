#pragma once

#include <memory_resource>
#include <vector>

#include "engine/math/Vector2.h"
#include "engine/ui/SizedContent.h"
#include "engine/ui/Widget.h"

namespace engine {

class Element;
class FieldReader;
class FieldWriter;
class Json;

// Distances from the four sides. Content files contain one number for all sides, [sides, top and bottom] or
// [left, top, right, bottom].
struct Insets {
    float left = 0.0f;
    float top = 0.0f;
    float right = 0.0f;
    float bottom = 0.0f;
};

void ReadValue(Insets& value, const Json& json, FieldReader& reader);
Json WriteValue(const Insets& value, FieldWriter& writer);

// Arranges its children in a row, a column or a grid, in every frame. Inactive children take no room. While
// the layout is disabled, its children stay where they are.
class Layout : public Widget, public SizedContent {
    FIELDS(Layout)
  public:
    enum class Kind { Row, Column, Grid };
    enum class Align { Start, Center, End, Stretch };

    Kind m_Kind = Kind::Row;
    Align m_MainAlign = Align::Start;  // where the children stand if there is spare room
    Align m_CrossAlign = Align::Stretch;
    float m_Spacing = 8.0f;
    Insets m_Padding;
    Vector2 m_Cell{100.0f, 100.0f};  // size of a cell in a grid
    int m_Columns = 0;               // in a grid; 0 means as many as fit

    float PreferredWidth() const override;
    float PreferredHeight(float width) const override;

    // Arranges an element and everything below it at once, for code that needs the result before the end of
    // the frame.
    static void Arrange(Element& element);

  private:
    static void Arrange(Element& element, bool isInLayout);
    std::pmr::vector<Element*> Items() const;
    std::pmr::vector<float> Widths(const std::pmr::vector<Element*>& items, float room) const;
    void Shrink(const std::pmr::vector<Element*>& items, std::pmr::vector<float>& widths,
                const std::pmr::vector<float>& weights, float room) const;
    std::pmr::vector<float> Heights(const std::pmr::vector<Element*>& items,
                                    const std::pmr::vector<float>& widths, float room) const;
    int ColumnsIn(float room) const;
    float GapAfter(const std::pmr::vector<Element*>& items, size_t item) const;
    float Gaps(const std::pmr::vector<Element*>& items) const;
    void PlaceItems(const Element& element) const;
    void PlaceInGrid(const std::pmr::vector<Element*>& items, const Rect& room) const;
};

}  // namespace engine
