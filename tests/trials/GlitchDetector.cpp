/*
 * Judges each picture of the main camera through a callback that is set for as long as the
 * detector lives. CheckFrame compares the projected terrain with that of the last frames, then
 * walks the canvases, where it tracks visible widgets and multiplies up how much light gets
 * through. After that it judges the brightness and the widgets that have just gone. Findings
 * gather as texts until TakeFindings empties the list.
 */
#include "tests/trials/GlitchDetector.h"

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
#include "tests/monkey/UiQuery.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/widgets/ScreenDuck.h"
#include "view/Cameras.h"

using engine::Rect;
using engine::Vector2;

namespace {

constexpr int BlinkFrames = 5;            // what is gone sooner has blinked
constexpr float MinVisibleHeight = 3.0f;  // nothing is seen through a gap that is so many pixels high

// Takes two depths for each island, as near and far points shift differently when the camera
// moves. The order is that of m_Terrains, so that CheckView can compare two frames index by index.
std::vector<Vector2> ProjectLevelPoints() {
    std::vector<Vector2> points;
    for (const TerrainIsland* terrain : TerrainIslands::m_Terrains)
        for (const float depth : {0.0f, 10.0f})
            points.push_back(
                Cameras::MainCamera()
                    ->WorldToScreen(terrain->GetTransform().Position() + engine::Vector3(0.0f, 5.0f, depth))
                    .XY());
    return points;
}

// If one lies wholly above the other, the height is negative and fails. Overlaps is still needed
// for those that lie side by side.
bool IsSeenThrough(const Rect& rect, const Rect& window) {
    const float height = std::min(rect.Max().y, window.Max().y) - std::max(rect.y, window.y);
    return height >= MinVisibleHeight && rect.Overlaps(window);
}

// How much of the light behind this widget still reaches the player.
float GetTransmittance(const engine::ShownWidget& shown) {
    const auto* image = dynamic_cast<const engine::Image*>(shown.widget);
    const Rect rect = shown.element->PixelRect();
    const bool coversAll = rect.Min().x < 1.0f && rect.Min().y < 1.0f &&
                           rect.Max().x > engine::Screen::Size().x - 1.0f &&
                           rect.Max().y > engine::Screen::Size().y - 1.0f;
    // Only what covers the screen, give or take a pixel at each edge, dims the level as a whole.
    if (!coversAll) return 1.0f;
    if (const auto* duck = dynamic_cast<const ScreenDuck*>(shown.widget)) return 1.0f - duck->GetOpacity();
    // An image with an alpha of 0.5, shown with 0.8, covers 0.4 and lets 0.6 through.
    return image ? 1.0f - image->m_Color.a * shown.look.alpha : 1.0f;
}

}  // namespace

GlitchDetector::GlitchDetector() {
    // The callback holds this pointer, so the detector must stay in place, and its destructor has
    // to clear the callback.
    Cameras::MainCamera()->afterRender = [this] { CheckFrame(); };
}

GlitchDetector::~GlitchDetector() {
    if (engine::Camera* camera = Cameras::MainCamera()) camera->afterRender = nullptr;
}

std::vector<std::string> GlitchDetector::TakeFindings() {
    return std::exchange(m_Findings, {});
}

void GlitchDetector::Report(const std::string& finding) {
    // What goes on for many frames is listed once, but can be listed again after TakeFindings.
    if (!std::ranges::count(m_Findings, finding)) m_Findings.push_back(finding);
}

void GlitchDetector::CheckFrame() {
    m_Frame++;
    CheckView();
    float brightness = 1.0f;
    for (const engine::Canvas* canvas : engine::Canvas::All()) {
        if (canvas->m_IsInWorld) continue;
        for (const engine::ShownWidget& shown : engine::ShownWidgets(*canvas)) {
            // Layers multiply: two that each let half through leave 0.25.
            brightness *= GetTransmittance(shown);
            const Rect rect = shown.element->PixelRect();
            const auto& window = shown.look.clip;
            const bool isCut = window && !IsSeenThrough(rect, *window);
            if (shown.look.alpha > 0.1f && !isCut &&
                rect.Overlaps(Rect::FromCorners({}, engine::Screen::Size())))
                Track(shown.widget->Object(), rect);
        }
    }
    CheckBrightness(brightness);
    // What was last seen one frame ago has just gone, so each disappearance is judged once. Seen
    // in frames 10 to 12, a widget is reported in frame 13 with 12 - 10 + 1 = 3 frames. Only the
    // stored name is used, as the object itself may no longer exist.
    for (const auto& [object, tracked] : m_Widgets)
        if (tracked.lastFrame == m_Frame - 1 && tracked.lastFrame - tracked.firstFrame < BlinkFrames)
            Report(tracked.name + " is there for only " +
                   std::to_string(tracked.lastFrame - tracked.firstFrame + 1) + " frames");
}

// A camera that swings gathers speed little by little. A level that has just been opened is a new sight.
void GlitchDetector::CheckView() {
    const float maxJump = 0.03f * engine::Screen::Size().y;
    m_LevelPoints.push_back(ProjectLevelPoints());
    if (!checksView || m_LevelPoints.front().size() != m_LevelPoints.back().size()) m_LevelPoints.clear();
    if (m_LevelPoints.size() < 3) return;
    float jump = 0.0f;
    // Index 2 is the newest frame. On a screen 1080 pixels high the limit is 32.4: steps of 10 and
    // then 60 give 60 - 20 = 40 and are reported, while 10 and then 50 give 30 and pass.
    for (size_t i = 0; i < m_LevelPoints.back().size(); i++)
        jump = std::max(jump, Distance(m_LevelPoints[2][i], m_LevelPoints[1][i]) -
                                  2.0f * Distance(m_LevelPoints[1][i], m_LevelPoints[0][i]));
    if (jump > maxJump) Report("the view jumps by " + std::to_string(std::lround(jump)) + " pixels");
    m_LevelPoints.pop_front();
}

void GlitchDetector::CheckBrightness(float brightness) {
    constexpr size_t NumFrames = 16;
    constexpr float MinChange = 0.03f;
    m_Brightness.push_back(brightness);
    if (m_Brightness.size() <= NumFrames) return;
    m_Brightness.pop_front();
    // These two refer to entries of the deque, so it must stay unchanged until the report is
    // written.
    const auto [low, high] = std::minmax(m_Brightness.front(), m_Brightness.back());
    const auto [darkest, brightest] = std::ranges::minmax(m_Brightness);
    // A fade stays between its two ends and passes. With 1.0 at both ends and 0.5 in between, the
    // light went and came back.
    if (darkest > low - MinChange && brightest < high + MinChange) return;
    Report("the light behind the windows flashes from " + std::to_string(m_Brightness.front()) + " to " +
           std::to_string(darkest > low - MinChange ? brightest : darkest));
    // Otherwise the same flash would be found again in the next frames, with other numbers.
    m_Brightness.clear();
}

void GlitchDetector::Track(const engine::SceneObject& widget, const Rect& rect) {
    TrackedWidget& tracked = m_Widgets[&widget];
    if (tracked.lastFrame == m_Frame) return;  // an object can have several widgets
    // Last seen in frame 10 and now in 13, a widget was gone for 2 frames. In a new record the gap
    // means nothing, which the empty name tells.
    const int gap = m_Frame - tracked.lastFrame - 1;
    if (tracked.name.empty() || gap > 0) {
        // When a hint's time is over, the next one may come at any moment.
        if (!tracked.name.empty() && gap <= BlinkFrames && !widget.GetInParents<ToolTip>())
            Report(tracked.name + " is gone for " + std::to_string(gap) + " frames");
        // What was there before the first look may go at any time.
        tracked = {UiQuery::NameOf(widget), rect, m_Frame == 1 ? -BlinkFrames : m_Frame, m_Frame};
        return;
    }
    // In a widget's third frame, tracked.shift holds its first move. 20 pixels and then fewer than
    // 5 is a jump into place, 20 and then 18 is an animation.
    const float shift = Distance(rect.Center(), tracked.rect.Center());
    // What is meant to move goes on moving.
    if (tracked.lastFrame == tracked.firstFrame + 1 && tracked.shift > 3.0f && shift < tracked.shift / 4.0f)
        Report(tracked.name + " stands elsewhere at first");
    const float growth = rect.width - tracked.rect.width;
    if (std::fabs(growth) > 0.5f) {
        // The product is negative when growing turns into shrinking or back. Changes of +2, -2,
        // +2, -2, +2 have four turns and are reported at the fifth change, once for each record.
        if (growth * tracked.growth < 0.0f && ++tracked.numReversals == 4) Report(tracked.name + " trembles");
        tracked.growth = growth;
    }
    tracked.shift = shift;
    tracked.rect = rect;
    tracked.lastFrame = m_Frame;
}
