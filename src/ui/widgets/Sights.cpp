/*
 * Measures what a rectangle on the screen would cover. LookAtPanels collects the rectangles that
 * are already taken, and TakenOf adds up their overlap with a place. LookAtLevel enters vehicles,
 * bridge and other things into a grid of cells and turns it into running sums, from which WorthOf
 * reads any rectangle with four lookups. LookAtPanels has to come first, because it sets the cell
 * size m_Step that the grid is built with. Both keep a snapshot, so they must run again once
 * things have moved.
 */
#include "ui/widgets/Sights.h"

#include <algorithm>
#include <cmath>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "engine/picking/Collider.h"
#include "engine/picking/PolygonCollider2D.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Fingertip.h"
#include "engine/ui/Image.h"
#include "engine/ui/PressOwner.h"
#include "foundation/GameState.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "physics/glue/Edge.h"
#include "progress/CampaignTutorial.h"
#include "progress/tutorial/TutorialHints.h"
#include "view/Cameras.h"
#include "view/PIP_Camera.h"

using engine::Rect;
using engine::Vector2;
using engine::Vector3;

namespace {

// To hide a whole thing costs as much as to stand so many cells of 8 x 8 units farther away. However large it
// is, to hide half of it costs half.
constexpr float WorthOfThing = 300.0f, WorthOfVehicle = 1000.0f;
// Goes into the cells as it is, while AddWhole spreads the other two over the area of the thing.
// So a long piece of the bridge counts for more than a short one.
constexpr float WorthOfBridge = 3.0f;  // of each cell

Vector2 OnScreen(Vector3 place) {
    return Cameras::MainCamera()->WorldToScreen(place).XY();
}

Rect Around(Vector2 middle, float size) {
    return {middle.x - size / 2.0f, middle.y - size / 2.0f, size, size};
}

// The part that two rectangles share. Its size is 0 if there is none.
Rect Shared(const Rect& a, const Rect& b) {
    const Vector2 low(std::max(a.x, b.x), std::max(a.y, b.y));
    const Vector2 high(std::min(a.Max().x, b.Max().x), std::min(a.Max().y, b.Max().y));
    // Without the larger value here, rectangles that are apart in both directions would have a
    // negative width and a negative height, and TakenOf would multiply them to a positive area.
    // For x from 0 to 10 and from 30 to 40, low is 30 and high is 10, so the width becomes 0.
    return Rect::FromCorners(low, {std::max(low.x, high.x), std::max(low.y, high.y)});
}

bool IsVehicle(const SandboxItem& item) {
    return item.m_Type == SandboxItemType::VEHICLE || item.m_Type == SandboxItemType::ZED_AXIS_VEHICLE;
}

Rect PlaceOf(const SandboxItem& item) {
    engine::Box box;
    if (const auto* outline = item.Object().Get<engine::PolygonCollider2D>())
        box = outline->WorldBounds();
    else if (!item.m_Colliders.empty() && item.m_Colliders.front())
        box = item.m_Colliders.front()->WorldBounds();
    // Starts as a single point and grows to hold all eight projected corners of the box, as the
    // camera may see it at an angle.
    Vector2 low = OnScreen(box.center), high = low;
    for (int i = 0; i < 8; i++) {
        // Each bit of i picks the side on one axis: 5 gives (1, -1, 1).
        const Vector3 side(i & 1 ? 1.0f : -1.0f, i & 2 ? 1.0f : -1.0f, i & 4 ? 1.0f : -1.0f);
        const Vector2 corner = OnScreen(box.center + Scale(box.extents, side));
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    return Rect::FromCorners(low, high);
}

}  // namespace

void Sights::LookAtPanels(const engine::Canvas& canvas, const engine::SceneObject& speaker) {
    constexpr float UnitsPerCell = 8.0f;
    // Nearest divides by this too, so after a change of the step the grid has to be built again
    // before WorthOf is asked.
    m_Step = UnitsPerCell * canvas.PixelsPerUnit();
    m_Taken.clear();
    ShownWidgets(canvas, m_Widgets);
    for (const auto& [widget, element, look] : m_Widgets) {
        // A panel is a plain image, and covers the buttons on it.
        const auto* image = dynamic_cast<const engine::Image*>(widget);
        const bool isOwn = &widget->Object() == &speaker || widget->Object().IsBelow(speaker);
        // The opacity is that of the color times that of the look: 0.8 * 0.5 = 0.4 is too faint to
        // count as a panel.
        if (!image || image->m_Picture || image->m_Color.a * look.alpha < 0.5f || isOwn) continue;
        const Rect place = look.clip ? Shared(element->PixelRect(), *look.clip) : element->PixelRect();
        const auto isIn = [&](const Rect& other) {
            return other.Contains(place.Min()) && other.Contains(place.Max());
        };
        // A rectangle that lies wholly within an earlier one adds nothing, so its pixels aren't
        // counted again in TakenOf.
        if (std::ranges::none_of(m_Taken, isIn)) m_Taken.push_back(place);
    }
    if (const PIP_Camera* magnifier = Cameras::m_Instance->m_PIP_Camera)
        m_Taken.push_back(magnifier->PixelRect());
    if (engine::IsLevelPressed())
        m_Taken.push_back(
            Around(engine::Input::PointerPosition(), engine::FingerSize * canvas.PixelsPerUnit()));
}

float Sights::TakenOf(const Rect& place) const {
    float sum = 0.0f;
    for (const Rect& taken : m_Taken) {
        // Where two taken rectangles overlap, the shared pixels count for each of them.
        const Rect shared = Shared(taken, place);
        sum += shared.width * shared.height;
    }
    return sum;
}

void Sights::LookAtLevel() {
    m_Columns = static_cast<int>(std::ceil(engine::Screen::Size().x / m_Step));
    m_Rows = static_cast<int>(std::ceil(engine::Screen::Size().y / m_Step));
    // Column 0 and row 0 stay 0, so that the sums below and the lookups at the edge of the screen
    // need no special case.
    m_Cells.assign(static_cast<size_t>((m_Columns + 1) * (m_Rows + 1)), 0.0f);
    // Everything has to be added before the sums are made, because Add compares the worth of
    // single cells.
    AddVehicles();
    AddBridge();
    if (CurrentState::GetState() != GameState::SIM) AddThings();
    // Each cell gets the sum of itself, all to its left and all below; the part that both
    // neighbours include is taken off once. With 3 in cells (1, 1) and (2, 2) and 0 in the other
    // two, (2, 2) becomes 3 + 3 + 3 - 3 = 6.
    for (int row = 1; row <= m_Rows; row++)
        for (int column = 1; column <= m_Columns; column++)
            Cell(column, row) += Cell(column - 1, row) + Cell(column, row - 1) - Cell(column - 1, row - 1);
}

void Sights::AddVehicles() {
    for (const SandboxItem* item : SandboxItems::m_Items)
        if (IsVehicle(*item)) AddWhole(PlaceOf(*item), WorthOfVehicle);
}

void Sights::AddBridge() {
    for (const BridgeEdge* edge : BridgeEdges::m_Edges) {
        if (!edge->IsActive()) continue;
        Vector2 from = edge->m_JointA->Position().XY(), to = edge->m_JointB->Position().XY();
        // While an edge has a physics counterpart, its smoothed ends replace the positions of the
        // joints, and it counts only while it is in the physics world.
        if (const KeloPhysics::Edge* running = edge->m_PhysicsEdge) {
            if (!running->isAddedToWorld()) continue;
            const auto ends = running->smoothEnds();
            from = {ends.from.x, ends.from.y}, to = {ends.to.x, ends.to.y};
        }
        Add(OnScreen(from), OnScreen(to), WorthOfBridge);
    }
}

// What the player builds around. Ground and water are everywhere.
void Sights::AddThings() {
    using enum SandboxItemType;
    for (const SandboxItem* item : SandboxItems::m_Items) {
        if (item->m_Type == ANCHOR)
            AddWhole(Around(OnScreen(item->GetTransform().Position()), 2.0f * m_Step), WorthOfThing);
        else if (item->m_Type != TERRAIN && item->m_Type != WATER && !IsVehicle(*item))
            AddWhole(PlaceOf(*item), WorthOfThing);
    }
    for (const engine::Canvas* canvas : engine::Canvas::All()) {
        if (!canvas->m_IsInWorld) continue;
        // Reuses the list of LookAtPanels, which has no further need of it once m_Taken is filled.
        ShownWidgets(*canvas, m_Widgets);
        for (const engine::ShownWidget& shown : m_Widgets)
            if (dynamic_cast<const engine::Image*>(shown.widget))
                AddWhole(shown.element->PixelRect(), WorthOfThing);
    }
    if (const TutorialHints* hints = CampaignTutorial::Hints())
        for (const TutorialHints::GhostEdge& edge : hints->m_Edges)
            Add(OnScreen(edge.start), OnScreen(edge.end), WorthOfBridge);
}

void Sights::AddWhole(const Rect& place, float worth) {
    // With a step of 8 pixels, a thing of 80 x 80 and worth 300 gives 300 * 64 / 6400 = 3 to each
    // of its 100 cells. The area counts as at least one cell, so a tiny thing can't give a cell
    // more than its whole worth.
    Add(place, worth * m_Step * m_Step / std::max(place.width * place.height, m_Step * m_Step));
}

void Sights::Add(const Rect& place, float worth) {
    // Edges go to the nearest border: with a step of 8, x from 10 to 30 gives the borders 1 and 4,
    // so three columns. They are stored one index higher, because index 0 is the empty margin.
    const int left = Nearest(place.Min().x, m_Columns), right = Nearest(place.Max().x, m_Columns);
    const int low = Nearest(place.Min().y, m_Rows), high = Nearest(place.Max().y, m_Rows);
    // Takes the larger worth instead of the sum, so things that overlap, or the squares along one
    // edge, don't make a cell count twice.
    for (int row = low; row < high; row++)
        for (int column = left; column < right; column++)
            Cell(column + 1, row + 1) = std::max(Cell(column + 1, row + 1), worth);
}

// A piece of the bridge is as wide as its joints with a mark around them.
void Sights::Add(Vector2 from, Vector2 to, float worth) {
    constexpr float Metres = 1.0f;
    constexpr float Most = 500.0f;  // of a level whose numbers are absurd
    // The orthographic size is half the height of the view: 1080 pixels and a size of 10 give 54
    // pixels per metre.
    const float pixelsPerMetre = engine::Screen::Size().y / (2.0f * Cameras::GetOrthographicSize());
    const float width = std::max(m_Step, Metres * pixelsPerMetre);
    // Up to the limit, the squares are at most one step apart and at least one step wide, so they
    // leave no gap. A length of 20 pixels with a step of 8 gives 3 parts and 4 squares. The count
    // is at least 1, which keeps the division below valid when both ends coincide.
    const int count = 1 + static_cast<int>(std::min(Most, Distance(from, to) / m_Step));
    for (int i = 0; i <= count; i++)
        Add(Around(Lerp(from, to, static_cast<float>(i) / static_cast<float>(count)), width), worth);
}

// The border between cells that is nearest to a point. If the point isn't a number, that is the last one.
int Sights::Nearest(float pixels, int last) const {
    // The order of the arguments matters: std::min returns its first one if the comparison with
    // NaN fails. Swapped, NaN would reach lround.
    return static_cast<int>(std::lround(std::max(0.0f, std::min(static_cast<float>(last), pixels / m_Step))));
}

float Sights::SumUpTo(Vector2 corner) const {
    const int column = Nearest(corner.x, m_Columns), row = Nearest(corner.y, m_Rows);
    return m_Cells[static_cast<size_t>(row * (m_Columns + 1) + column)];
}

// Takes the sum up to the upper right corner, removes what lies to the left and what lies below,
// and adds back the lower left part, which was removed twice. Nearest limits the corners to the
// grid, so whatever is outside the screen counts as nothing.
float Sights::WorthOf(const Rect& place) const {
    const Vector2 low = place.Min(), high = place.Max();
    return SumUpTo(high) - SumUpTo({low.x, high.y}) - SumUpTo({high.x, low.y}) + SumUpTo(low);
}
