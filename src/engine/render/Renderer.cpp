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
#include "engine/render/gl/FramePicture.h"
#include "engine/render/gl/Graphics.h"
#include "engine/render/gl/PainterDrawing.h"
#include "engine/render/gl/TextureMemory.h"
#include "engine/render/gl/WorldDrawing.h"

namespace engine {
namespace {

// A function that paints over the finished world.
struct Painting {
    int order;
    void (*paint)(Painter&);
};

std::vector<Painting>& Paintings() {
    static std::vector<Painting> paintings;
    return paintings;
}

FramePicture& ScreenPicture() {
    static FramePicture picture;
    return picture;
}

// What the window shows.
enum class Stage {
    NoWindow,
    Interface,  // in front of ink, until the first world has been drawn unseen
    NewWorld,   // the last picture, until another world has been drawn unseen
    World,
};

Stage stage = Stage::NoWindow;
Rect (*placeInWindow)() = nullptr;
bool isPictureLate = false;
bool isPictureNew = false;
float worldOpacity = 0.0f;  // below 1 while it fades in, over ink or its own last picture

// Calls draw(camera) for all active cameras, with their callbacks before and after it. Callbacks may add or
// destroy cameras, and may draw an image of their own, so this goes through a copy of the list.
template <class Draw>
void ForEachCamera(Draw draw) {
    static std::vector<Ref<Camera>> memory;
    std::vector<Ref<Camera>> cameras = std::exchange(memory, {});
    cameras.assign(Camera::InOrder().begin(), Camera::InOrder().end());
    for (const Ref<Camera>& camera : cameras) {
        if (!camera || !camera->IsOn()) continue;
        if (camera->beforeImage) camera->beforeImage();
        if (!camera) continue;
        draw(*camera);
        if (camera->afterImage) camera->afterImage();
    }
    cameras.clear();
    memory = std::move(cameras);
}

void DrawCameras(FramePicture& picture) {
    ForEachCamera([&](const Camera& camera) {
        if (camera.target) DrawToTarget(camera);
        picture.Bind(Screen::Width(), Screen::Height());
        if (!camera.target) DrawCamera(camera, picture);
    });
}

void DrawWorld(bool isUnseen) {
    FramePicture& picture = ScreenPicture();
    picture.isUnseen = isUnseen;
    picture.Bind(Screen::Width(), Screen::Height());
    glClearColor(0.0f, 0.0f, 0.0f, 1.0f);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    DrawCameras(picture);
    picture.Resolve();
    glDisable(GL_RASTERIZER_DISCARD);  // only the world can be unseen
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
    for (const Painting& painting : Paintings()) painting.paint(painter);
    return painter;
}

Rect WholePicture() {
    return Rect::FromCorners({}, Screen::Size());
}

// The scene that the game starts with has only a camera that sees nothing.
bool HasWorld() {
    return std::ranges::any_of(Camera::InOrder(),
                               [](const Camera* camera) { return camera->m_CullingMask.bits != 0; });
}

// Other threads make what is seen for the first time, and the window shows the previous picture until they
// are done. Waiting for `Patience` seconds is enough for a few small things, so that these don't cost a
// picture.
bool IsSoon(const std::function<bool()>& isMade) {
    constexpr double Patience = 0.003;
    const double start = Time::SinceStart();
    while (!isMade()) {
        if (Time::SinceStart() - start > Patience) return false;
        std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
    return true;
}

bool AreMeshesMade() {
    const Sky& sky = Sky::Current();
    const bool isSkyMade = sky.m_Look.Prepare() || !sky.m_IsDrawn;
    return Drawable::PrepareAll() && isSkyMade;
}

bool ArePicturesUnpacked(const Painter& painter) {
    // All of them, so that the thread has none to wait for.
    return std::ranges::count_if(painter.Batches(), [](const Painter::Batch& batch) {
               return batch.texture && !batch.texture->Prepare();
           }) == 0;
}

// Returns false if the window keeps the previous picture.
bool DrawPictureInWindow() {
    const Painter& painter = PaintInterface();
    if (!IsSoon([&] { return ArePicturesUnpacked(painter); })) return false;
    const Rect place = placeInWindow ? placeInWindow() : WholePicture();
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glClearColor(0.0f, 0.0f, 0.0f, 1.0f);
    glClear(GL_COLOR_BUFFER_BIT);
    if (worldOpacity < 1.0f) {
        glEnable(GL_SCISSOR_TEST);
        glScissor(RoundToInt(place.x), RoundToInt(place.y), RoundToInt(place.width),
                  RoundToInt(place.height));
        FillWithInk();
        glDisable(GL_SCISSOR_TEST);
    }
    if (stage == Stage::World) ScreenPicture().Show(place, worldOpacity);
    DrawPainted(painter, Screen::Size(), place);
    return true;
}

std::shared_ptr<Texture> ReadPicture() {
    auto picture = std::make_shared<Texture>(ScreenPicture().Width(), ScreenPicture().Height());
    TextureMemory::ReadBack(*picture, ScreenPicture().PlainFramebuffer());
    return picture;
}

}  // namespace

void AddPainting(int order, void (*paint)(Painter&)) {
    auto& paintings = Paintings();
    const auto place = std::upper_bound(paintings.begin(), paintings.end(), order,
                                        [](int value, const Painting& other) { return value < other.order; });
    paintings.insert(place, {order, paint});
}

void DrawFrame() {
    constexpr float SecondsToFadeIn = 0.3f;
    // The last picture is on the screen by now. One program in each frame, so that neither this picture is
    // late nor the first one that needs them.
    if (isPictureNew) CompileNextProgram();
    const bool isDue = stage != Stage::NoWindow && !std::exchange(isPictureLate, false);
    // The first world comes one picture after its interface, so that the main menu doesn't wait for it.
    // Without a graphics card, the first picture of a world takes more than 100 ms.
    const bool isWorldDue = isDue && (stage != Stage::Interface || (isPictureNew && HasWorld()));
    const bool isWorldDrawn = isWorldDue && IsSoon(AreMeshesMade);
    const bool isWorldSeen = isWorldDrawn && stage == Stage::World;
    if (isWorldDrawn)
        DrawWorld(!isWorldSeen);
    else
        ForEachCamera([](const Camera&) {});
    if (isWorldSeen)
        worldOpacity = std::min(worldOpacity + Time::UnscaledFrameTime() / SecondsToFadeIn, 1.0f);
    isPictureNew = (isWorldSeen || (isDue && stage == Stage::Interface)) && DrawPictureInWindow();
    if (isWorldDrawn) stage = Stage::World;
}

std::shared_ptr<Texture> TakePicture() {
    if (!Graphics::Start()) return nullptr;
    DrawWorld(false);
    const Painter& painter = PaintInterface();
    glBindFramebuffer(GL_FRAMEBUFFER, ScreenPicture().PlainFramebuffer());
    DrawPainted(painter, Screen::Size(), WholePicture());
    return ReadPicture();
}

std::shared_ptr<Texture> TakePictureOfWorld() {
    if (!Graphics::Start()) return nullptr;
    DrawWorld(false);
    return ReadPicture();
}

FileResult SavePicture(const std::string& path) {
    const std::shared_ptr<Texture> picture = TakePicture();
    return picture ? ExportFile(path, picture->ToPng()) : FileResult{EIO};
}

void DrawInWindow(Rect (*placeOfPicture)()) {
    placeInWindow = placeOfPicture;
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

void LeavePictureToNextFrame() {
    isPictureLate = true;
}

void LeavePictureOfNewWorld() {
    isPictureLate = true;
    if (stage == Stage::World) stage = Stage::NewWorld;
}

void LeaveWindow() {
    if (HasWindow()) Graphics::Stop();
    stage = Stage::NoWindow;
}

void FadeFromLastPicture() {
    if (worldOpacity < 1.0f) return;
    ScreenPicture().Keep();
    worldOpacity = 0.0f;
}

bool HasNewPicture() {
    return isPictureNew;
}

}  // namespace engine
