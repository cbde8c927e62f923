#pragma once

#include <vector>

#include "engine/math/Rect.h"
#include "engine/ui/Interface.h"

namespace engine {
class Canvas;
class SceneObject;
}  // namespace engine

// What lies over the level and what the player needs to see of it, in pixels of the screen. So words can be
// put where they hide nothing.
class Sights {
  public:
    // Looks at what lies over the level now, except for the speaker's own widgets.
    void LookAtPanels(const engine::Canvas& canvas, const engine::SceneObject& speaker);
    // How many pixels of the place a panel, other words, the magnifier or the hand that draws has taken.
    float TakenOf(const engine::Rect& place) const;

    void LookAtLevel();  // as it is now
    // How much of the level the place would hide.
    float WorthOf(const engine::Rect& place) const;

  private:
    void AddVehicles();
    void AddBridge();
    void AddThings();
    void AddWhole(const engine::Rect& place, float worth);
    void Add(const engine::Rect& place, float worth);  // of each cell
    void Add(engine::Vector2 from, engine::Vector2 to, float worth);
    float& Cell(int column, int row) { return m_Cells[static_cast<size_t>(row * (m_Columns + 1) + column)]; }
    int Nearest(float pixels, int last) const;
    float SumUpTo(engine::Vector2 corner) const;

    std::vector<engine::ShownWidget> m_Widgets;
    std::vector<engine::Rect> m_Taken;
    float m_Step = 1.0f;  // the size of a cell in pixels
    int m_Columns = 0, m_Rows = 0;
    // The worth of each cell of the screen, and then of all cells to its left and below it. Has a column and
    // a row more.
    std::vector<float> m_Cells;
};
