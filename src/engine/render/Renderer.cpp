#include "engine/render/Renderer.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <chrono>
#include <functional>
#include <thread>
#include <vector>

#include "engine/content/Content.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rect.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawable.h"
#include "engine/render/Painter.h"
#include "engine/render/Sky.h"
#include "engine/render/Texture.h"
#include "engine/render/gl/GpuTextures.h"
#include "engine/render/gl/Graphics.h"
#include "engine/render/gl/PainterDrawing.h"
#include "engine/render/gl/RenderTarget.h"
#include "engine/render/gl/WorldDrawing.h"

namespace engine {
namespace {

struct Overlay {
    int order;
    void (*paint)(Painter&);
};

std::vector<Overlay>& Overlays() {
    static std::vector<Overlay> overlays;
    return overlays;
}

RenderTarget& ScreenTarget() {
    static RenderTarget picture;
    return picture;
}

// What the window shows.
enum class Stage {
    NoWindow,
    Interface,  // in front of ink, until the first world was warmed up
    NewWorld,   // the last picture, until the new world was warmed up
    World,
};

Stage stage = Stage::NoWindow;
Rect (*getPictureRect)() = nullptr;
bool skipsFrame = false;
bool hasNewFrame = false;
float worldOpacity = 0.0f;  // below 1 while it fades in, over ink or its own last picture

// Calls draw(camera) for all active cameras, with their callbacks before and after it. Callbacks may add or
// destroy cameras, and may draw an image of their own, so this goes through a copy of the list.
template <class Draw>
void ForEachCamera(Draw draw) {
    static std::vector<Ref<Camera>> memory;
    std::vector<Ref<Camera>> cameras = std::exchange(memory, {});
    cameras.assign(Camera::All().begin(), Camera::All().end());
    for (const Ref<Camera>& camera : cameras) {
        if (!camera || !camera->IsActiveAndEnabled()) continue;
        if (camera->beforeRender) camera->beforeRender();
        if (!camera) continue;
        draw(*camera);
        if (camera->afterRender) camera->afterRender();
    }
    cameras.clear();
    memory = std::move(cameras);
}

void DrawCameras(RenderTarget& picture) {
    ForEachCamera([&](const Camera& camera) {
        if (camera.target) DrawToTarget(camera);
        picture.Bind(Screen::Width(), Screen::Height());
        if (!camera.target) DrawCamera(camera, picture);
    });
}

void DrawWorld(bool isWarmUp) {
    RenderTarget& picture = ScreenTarget();
    picture.discardsPixels = isWarmUp;
    picture.Bind(Screen::Width(), Screen::Height());
    glClearColor(0.0f, 0.0f, 0.0f, 1.0f);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    DrawCameras(picture);
    picture.Resolve();
    glDisable(GL_RASTERIZER_DISCARD);  // only the world discards pixels
}

void FillWithInk() {
    Color ink = Color::Black();
    FindStyleColor("ink", ink);
    glClearColor(ink.r, ink.g, ink.b, 1.0f);
    glClear(GL_COLOR_BUFFER_BIT);
}

// Returns the interface, and whatever else is painted over the world.
const Painter& PaintInterface() {
    static Painter painter;
    painter.Clear();
    for (const Overlay& overlay : Overlays()) overlay.paint(painter);
    return painter;
}

Rect ScreenRect() {
    return Rect::FromCorners({}, Screen::Size());
}

// The scene that the game starts with has only a camera that sees nothing.
bool HasWorld() {
    return std::ranges::any_of(Camera::All(),
                               [](const Camera* camera) { return camera->m_CullingMask.bits != 0; });
}

// Other threads make what is seen for the first time, and the window shows the previous picture until they
// are done. Waiting for `MaxWait` seconds is enough for a few small things, so that these don't cost a frame.
bool WaitBriefly(const std::function<bool()>& isLoaded) {
    constexpr double MaxWait = 0.003;
    const double start = Time::SinceStart();
    while (!isLoaded()) {
        if (Time::SinceStart() - start > MaxWait) return false;
        std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
    return true;
}

bool AreMeshesLoaded() {
    const Sky& sky = Sky::Current();
    const bool isSkyLoaded = sky.m_Look.Preload() || !sky.m_IsDrawn;
    return Drawable::PreloadAll() && isSkyLoaded;
}

bool AreTexturesLoaded(const Painter& painter) {
    // All of them, so that the thread has none to wait for.
    return std::ranges::count_if(painter.Batches(), [](const Painter::Batch& batch) {
               return batch.texture && !batch.texture->Preload();
           }) == 0;
}

// Returns false if the window keeps the previous picture.
bool DrawInWindow() {
    const Painter& painter = PaintInterface();
    if (!WaitBriefly([&] { return AreTexturesLoaded(painter); })) return false;
    const Rect rect = getPictureRect ? getPictureRect() : ScreenRect();
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glClearColor(0.0f, 0.0f, 0.0f, 1.0f);
    glClear(GL_COLOR_BUFFER_BIT);
    if (worldOpacity < 1.0f) {
        glEnable(GL_SCISSOR_TEST);
        glScissor(RoundToInt(rect.x), RoundToInt(rect.y), RoundToInt(rect.width), RoundToInt(rect.height));
        FillWithInk();
        glDisable(GL_SCISSOR_TEST);
    }
    if (stage == Stage::World) ScreenTarget().Show(rect, worldOpacity);
    DrawPainted(painter, Screen::Size(), rect);
    return true;
}

std::shared_ptr<Texture> ReadScreenTarget() {
    auto picture = std::make_shared<Texture>(ScreenTarget().Width(), ScreenTarget().Height());
    GpuTextures::ReadBack(*picture, ScreenTarget().ResolvedFramebuffer());
    return picture;
}

}  // namespace

void AddOverlay(int order, void (*paint)(Painter&)) {
    auto& overlays = Overlays();
    const auto next = std::upper_bound(overlays.begin(), overlays.end(), order,
                                       [](int value, const Overlay& other) { return value < other.order; });
    overlays.insert(next, {order, paint});
}

void DrawFrame() {
    constexpr float SecondsToFadeIn = 0.3f;
    // The last picture is on the screen by now. One program in each frame, so that neither this picture is
    // late nor the first one that needs them.
    if (hasNewFrame) CompileNextProgram();
    const bool isDue = stage != Stage::NoWindow && !std::exchange(skipsFrame, false);
    // The first world comes one picture after its interface, so that the main menu doesn't wait for it.
    // Without a graphics card, the first picture of a world takes more than 100 ms.
    const bool isWorldDue = isDue && (stage != Stage::Interface || (hasNewFrame && HasWorld()));
    const bool isWorldDrawn = isWorldDue && WaitBriefly(AreMeshesLoaded);
    const bool isWorldShown = isWorldDrawn && stage == Stage::World;
    if (isWorldDrawn)
        DrawWorld(!isWorldShown);
    else
        ForEachCamera([](const Camera&) {});
    if (isWorldShown)
        worldOpacity = std::min(worldOpacity + Time::UnscaledFrameTime() / SecondsToFadeIn, 1.0f);
    hasNewFrame = (isWorldShown || (isDue && stage == Stage::Interface)) && DrawInWindow();
    if (isWorldDrawn) stage = Stage::World;
}

std::shared_ptr<Texture> TakeScreenshot() {
    if (!Graphics::Start()) return nullptr;
    DrawWorld(false);
    const Painter& painter = PaintInterface();
    glBindFramebuffer(GL_FRAMEBUFFER, ScreenTarget().ResolvedFramebuffer());
    DrawPainted(painter, Screen::Size(), ScreenRect());
    return ReadScreenTarget();
}

std::shared_ptr<Texture> TakeScreenshotOfWorld() {
    if (!Graphics::Start()) return nullptr;
    DrawWorld(false);
    return ReadScreenTarget();
}

FileResult SaveScreenshot(const std::string& path) {
    const std::shared_ptr<Texture> picture = TakeScreenshot();
    return picture ? ExportFile(path, picture->ToPng()) : FileResult{EIO};
}

void AttachToWindow(Rect (*getRect)()) {
    getPictureRect = getRect;
    Graphics::UseCurrentContext();
    FillWithInk();
    // A function's first call has to find it, which takes up to half a millisecond. These two would be called
    // for the first time while a level opens.
    glDeleteBuffers(0, nullptr);
    glDeleteTextures(0, nullptr);
    stage = Stage::Interface;
}

bool HasWindow() {
    return stage != Stage::NoWindow;
}

void SkipDrawingThisFrame() {
    skipsFrame = true;
}

void WarmUpNewWorld() {
    skipsFrame = true;
    if (stage == Stage::World) stage = Stage::NewWorld;
}

void DetachFromWindow() {
    if (HasWindow()) Graphics::Stop();
    stage = Stage::NoWindow;
}

void FadeFromLastFrame() {
    if (worldOpacity < 1.0f) return;
    ScreenTarget().KeepAsPrevious();
    worldOpacity = 0.0f;
}

bool HasNewFrame() {
    return hasNewFrame;
}

}  // namespace engine
