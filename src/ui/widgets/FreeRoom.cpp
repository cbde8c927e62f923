/*
 * Finds a place for an element where it covers little, and keeps it there. After each layout
 * LaidOut works out the element's own place, its home, and checks whether the offset from it still
 * holds. If not, Choose compares the costs of a grid of places over the screen and stores the best
 * offset.
 */
#include "ui/widgets/FreeRoom.h"

#include <algorithm>
#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "ui/widgets/Sights.h"
#include "ui/widgets/Veil.h"
#include "view/Cameras.h"

FIELDS_OF(FreeRoom)

using engine::Rect;
using engine::Vector2;

namespace {

Rect Moved(const Rect& place, Vector2 way) {
    return {place.x + way.x, place.y + way.y, place.width, place.height};
}

Vector2 OnScreen(engine::Vector2 place) {
    return Cameras::MainCamera()->WorldToScreen(place).XY();
}

}  // namespace

void FreeRoom::Enabled() {
    AfterLayout::Enabled();
    m_Way = {};
    // With -1 any covered area, even 0 pixels, meets the test in LaidOut (0 >= -1 + 1), so the
    // first check there chooses a place.
    m_Taken = -1.0f;
}

void FreeRoom::LaidOut() {
    auto& element = *Object().Get<engine::Element>();
    const engine::Canvas* canvas = element.GetCanvas();
    if (!canvas || !Cameras::MainCamera()) return;
    const Vector2 place = element.Position(), size = element.Size();
    // If the element still stands where it was put here, its home is the old one. Any other
    // position was set from outside and becomes the new home. Without this the offset would be
    // added again in each frame.
    const Vector2 home = m_Given && *m_Given == place ? m_Home : place;
    // Two points of the level are enough to notice both a shift and a zoom of the view.
    const Vector2 view[] = {OnScreen({}), OnScreen({1.0f, 1.0f})};
    const bool viewMoves = !std::ranges::equal(view, m_View);
    // Stays set until Choose has run, so a change isn't lost while the view moves or a veil is
    // shown.
    m_IsLate |= viewMoves || !(home == m_Home) || !(size == m_Size);
    // A window with a veil has nothing to do with what is said behind it.
    if (!Veil::AnyIsShown()) {
        static Sights sights;  // to keep its memory
        sights.LookAtPanels(*canvas, Object());
        const float scale = canvas->PixelsPerUnit();
        const Rect atHome = Moved(element.PixelRect(), (home - place) * scale);
        // One more covered pixel than at the time of the choice is enough: 40 then, 41 now.
        const bool isCovered = sights.TakenOf(Moved(atHome, m_Way * scale)) >= m_Taken + 1.0f;
        // While the view moves a mere change waits, so the words don't jump about; being covered
        // doesn't wait.
        if (isCovered || (m_IsLate && !viewMoves)) Choose(sights, atHome, scale);
    }
    std::ranges::copy(view, m_View);
    m_Home = home;
    m_Size = size;
    element.SetPosition(home + m_Way);
    // Read back because the next layout tests for exact equality with it.
    m_Given = element.Position();
}

// `home` is in pixels.
void FreeRoom::Choose(Sights& sights, const Rect& home, float scale) {
    // In canvas units. To hide a thing of the level costs as much as a way of some steps, see Sights.
    constexpr float Step = 8.0f, Gap = 8.0f, WorthMoving = 8.0f, WorthOfPanel = 100.0f;
    sights.LookAtLevel();
    // Adds up covered panel area, hidden things of the level and the length of the way. At scale
    // 1, 64 covered pixels cost 100, as much as a way of 800 units; 80 units cost 10.
    const auto costOf = [&](Vector2 way, float gap) {
        const auto placeWith = [&](float margin) {
            const Vector2 corner = Vector2(margin, margin) * scale;
            return Moved(Rect::FromCorners(home.Min() - corner, home.Max() + corner), way * scale);
        };
        return WorthOfPanel * sights.TakenOf(placeWith(gap)) / (Step * Step * scale * scale) +
               sights.WorthOf(placeWith(gap / 2.0f)) + way.Length() / Step;
    };
    // What stands well enough stays.
    Vector2 best = m_Way;
    // The present place gets a bonus of 8 and needs no gap, so another has to be cheaper by more
    // than that to win.
    float least = costOf(m_Way, 0.0f) - WorthMoving;
    const auto consider = [&](Vector2 way, float gap) {
        // Spares the costly look at the sights when the way alone is too long.
        if (way.Length() / Step >= least) return;
        const float cost = costOf(way, gap);
        if (cost >= least) return;
        best = way;
        least = cost;
    };
    consider({}, 0.0f);
    // From the lower left corner of the screen on.
    const Vector2 room = (engine::Screen::Size() - home.Size()) / scale - Vector2(Gap, Gap) * 2.0f;
    // Rounds to whole steps from home and keeps the gap to the edge: at scale 1 a home at 100
    // pixels gives -88, which is a place at 12. If the element is far too large for the screen,
    // the loops don't run and only the present place and home compete.
    const auto toCorner = [&](float pixels) { return -std::floor((pixels / scale - Gap) / Step) * Step; };
    const float left = toCorner(home.x), bottom = toCorner(home.y);
    for (int row = 0; row <= static_cast<int>(room.y / Step); row++)
        for (int column = 0; column <= static_cast<int>(room.x / Step); column++)
            consider({left + static_cast<float>(column) * Step, bottom + static_cast<float>(row) * Step},
                     Gap);
    m_Way = best;
    m_IsLate = false;
    // Measured without a gap, just as LaidOut does when it compares.
    m_Taken = sights.TakenOf(Moved(home, m_Way * scale));
}
