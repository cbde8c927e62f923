/*
 * Checks every image of the main camera for things that blink, jump, tremble or flash, and
 * collects a sentence about each. The camera calls Look after an image; it counts the frame,
 * compares the level's places and the light with those of earlier frames, and updates a sight for
 * each visible widget's object. The frame counter is the clock for all sights. Findings wait until
 * Take hands them over.
 */
#include "tests/trials/Watcher.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "tests/monkey/Eyes.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/widgets/Veil.h"
#include "view/Cameras.h"

using engine::Rect;
using engine::Vector2;

namespace {

constexpr int Moment = 5;     // what is over after so many frames has blinked
constexpr float Slit = 3.0f;  // nothing is seen through a gap that is so many pixels high

// Gives two points for each island, at different depths, since a turn of the camera can move near
// and far points differently.
std::vector<Vector2> PlacesOfLevel() {
    std::vector<Vector2> places;
    for (const TerrainIsland* terrain : TerrainIslands::m_Terrains)
        for (const float depth : {0.0f, 10.0f})
            places.push_back(
                Cameras::MainCamera()
                    ->WorldToScreen(terrain->GetTransform().Position() + engine::Vector3(0.0f, 5.0f, depth))
                    .XY());
    return places;
}

bool IsSeenThrough(const Rect& place, const Rect& window) {
    // Negative if one lies wholly above the other. A widget from 100 to 140 in a window from 138
    // to 300 shows 2 pixels, which is less than a slit.
    const float height = std::min(place.Max().y, window.Max().y) - std::max(place.y, window.y);
    return height >= Slit && place.Overlaps(window);
}

// The share of the light behind this widget that still reaches the player.
float LightThrough(const engine::ShownWidget& shown) {
    const auto* image = dynamic_cast<const engine::Image*>(shown.widget);
    const Rect place = shown.element->PixelRect();
    // One pixel of tolerance at each side lets rounded edges still count as covering the screen.
    const bool coversAll = place.Min().x < 1.0f && place.Min().y < 1.0f &&
                           place.Max().x > engine::Screen::Size().x - 1.0f &&
                           place.Max().y > engine::Screen::Size().y - 1.0f;
    if (!coversAll) return 1.0f;
    if (const auto* veil = dynamic_cast<const Veil*>(shown.widget)) return 1.0f - veil->Shade();
    // A colour alpha of 0.5 with a look alpha of 0.8 lets 0.6 through. Look multiplies these
    // shares, so two such images leave 0.36.
    return image ? 1.0f - image->m_Color.a * shown.look.alpha : 1.0f;
}

}  // namespace

Watcher::Watcher() {
    // The callback holds this watcher's address, so the watcher must stay in place while it lives.
    // The destructor takes the callback away, if there still is a camera.
    Cameras::MainCamera()->afterImage = [this] { Look(); };
}

Watcher::~Watcher() {
    if (engine::Camera* camera = Cameras::MainCamera()) camera->afterImage = nullptr;
}

std::vector<std::string> Watcher::Take() {
    return std::exchange(m_Findings, {});
}

void Watcher::Note(const std::string& finding) {
    // The same sentence is kept once until Take empties the list; after that it can be noted
    // again.
    if (!std::ranges::count(m_Findings, finding)) m_Findings.push_back(finding);
}

void Watcher::Look() {
    m_Frame++;
    LookAtView();
    float light = 1.0f;
    for (const engine::Canvas* canvas : engine::Canvas::All()) {
        if (canvas->m_IsInWorld) continue;
        for (const engine::ShownWidget& shown : engine::ShownWidgets(*canvas)) {
            // Counted before the tests for visibility below, so that the light includes every
            // widget listed.
            light *= LightThrough(shown);
            const Rect place = shown.element->PixelRect();
            const auto& window = shown.look.clip;
            const bool isCut = window && !IsSeenThrough(place, *window);
            if (shown.look.alpha > 0.1f && !isCut &&
                place.Overlaps(Rect::FromCorners({}, engine::Screen::Size())))
                See(shown.widget->Object(), place);
        }
    }
    LookAtLight(light);
    // Comes after all calls of See, which set until to this frame for what is still there. A sight
    // last seen one frame ago has thus just ended, and is judged once. Seen in frames 10 to 12, it
    // was there for 3 frames and is noted; with 6 frames it isn't.
    for (const auto& [object, sight] : m_Sights)
        if (sight.until == m_Frame - 1 && sight.until - sight.since < Moment)
            Note(sight.name + " is there for only " + std::to_string(sight.until - sight.since + 1) +
                 " frames");
}

// A camera that swings gathers speed little by little. A level that has just been opened is a new sight.
void Watcher::LookAtView() {
    const float most = 0.03f * engine::Screen::Size().y;
    m_Places.push_back(PlacesOfLevel());
    if (!seesView || m_Places.front().size() != m_Places.back().size()) m_Places.clear();
    if (m_Places.size() < 3) return;
    float jump = 0.0f;
    // Index 0 is the oldest of three frames. A point may move twice as far as in the frame before,
    // plus the limit, which is 32.4 pixels on a screen 1080 high. Steps of 10 and 30 pixels give
    // 10 and pass; a step of 40 from rest is noted.
    for (size_t i = 0; i < m_Places.back().size(); i++)
        jump = std::max(
            jump, Distance(m_Places[2][i], m_Places[1][i]) - 2.0f * Distance(m_Places[1][i], m_Places[0][i]));
    if (jump > most) Note("the view jumps by " + std::to_string(std::lround(jump)) + " pixels");
    m_Places.pop_front();
}

void Watcher::LookAtLight(float light) {
    constexpr size_t Span = 16;
    constexpr float Least = 0.03f;
    m_Light.push_back(light);
    if (m_Light.size() <= Span) return;
    m_Light.pop_front();
    // A fade stays between its two ends, but a flash leaves that range. With 1.0 at both ends, a
    // dip to 0.5 is noted; a steady change from 1.0 to 0.4 isn't.
    const auto [low, high] = std::minmax(m_Light.front(), m_Light.back());
    const auto [darkest, brightest] = std::ranges::minmax(m_Light);
    if (darkest > low - Least && brightest < high + Least) return;
    Note("the light behind the windows flashes from " + std::to_string(m_Light.front()) + " to " +
         std::to_string(darkest > low - Least ? brightest : darkest));
    // Starts afresh, or the same flash would be found again in the following frames.
    m_Light.clear();
}

void Watcher::See(const engine::SceneObject& widget, const Rect& place) {
    Sight& sight = m_Sights[&widget];
    if (sight.until == m_Frame) return;  // an object can have several widgets
    // Last seen in frame 20 and now in frame 24, it was gone for 3 frames.
    const int gap = m_Frame - sight.until - 1;
    if (sight.name.empty() || gap > 0) {
        // When a hint's time is over, the next one may come at any moment.
        if (!sight.name.empty() && gap <= Moment && !widget.GetInParents<ToolTip>())
            Note(sight.name + " is gone for " + std::to_string(gap) + " frames");
        // What was there before the first look may go at any time.
        sight = {Eyes::NameOf(widget), place, m_Frame == 1 ? -Moment : m_Frame, m_Frame};
        // A sight that has just begun has no earlier place to compare with.
        return;
    }
    // Judged in the third frame of a sight: if it moved 40 pixels in the second and now moves
    // fewer than 10, its first place was wrong.
    const float way = Distance(place.Center(), sight.place.Center());
    // What is meant to move goes on moving.
    if (sight.until == sight.since + 1 && sight.way > 3.0f && way < sight.way / 4.0f)
        Note(sight.name + " stands elsewhere at first");
    const float growth = place.width - sight.place.width;
    if (std::fabs(growth) > 0.5f) {
        // Counts changes between growing and shrinking. Widths of 100, 102, 100, 102, 100 and 102
        // turn four times. The test for exactly 4 notes it once per sight.
        if (growth * sight.growth < 0.0f && ++sight.numTurns == 4) Note(sight.name + " trembles");
        sight.growth = growth;
    }
    sight.way = way;
    sight.place = place;
    sight.until = m_Frame;
}
