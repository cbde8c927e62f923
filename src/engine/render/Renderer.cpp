#include "engine/render/Renderer.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <chrono>
#include <thread>
#include <vector>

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

bool hasWindow = false;
bool isPictureLate = false;
bool isWorldNew = false;
bool isPictureNew = false;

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

void DrawWorld(FramePicture& picture) {
    ForEachCamera([&](const Camera& camera) {
        if (camera.target) DrawToTarget(camera);
        picture.Bind(Screen::Width(), Screen::Height());
        if (!camera.target) DrawCamera(camera, picture);
    });
}

enum class Layers { UnseenWorld, World, All };

void DrawPicture(Layers layers) {
    FramePicture& picture = ScreenPicture();
    picture.isUnseen = layers == Layers::UnseenWorld;
    picture.Bind(Screen::Width(), Screen::Height());
    glClearColor(0.0f, 0.0f, 0.0f, 1.0f);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    DrawWorld(picture);

    static Painter painter;
    painter.Clear();
    if (layers == Layers::All)
        for (const Painting& painting : Paintings()) painting.paint(painter);
    DrawPainted(painter, picture.Width(), picture.Height());
    picture.Resolve();
}

// Other threads load the meshes of a new level, and the window shows the previous picture until they are
// done. Waiting for `Patience` seconds is enough for a few small meshes, so that these don't cost a picture.
bool IsEverythingMade() {
    constexpr double Patience = 0.003;
    const double start = Time::SinceStart();
    const auto isMade = [] {
        const Sky& sky = Sky::Current();
        const bool isSkyMade = sky.m_Look.Prepare() || !sky.m_IsDrawn;
        return Drawable::PrepareAll() && isSkyMade;
    };
    while (!isMade()) {
        if (Time::SinceStart() - start > Patience) return false;
        std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
    return true;
}

std::shared_ptr<Texture> TakePictureOf(Layers layers) {
    if (!Graphics::Start()) return nullptr;
    DrawPicture(layers);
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
    // The last picture is on the screen by now. One program in each frame, so that neither this picture is
    // late nor the first one that needs them.
    if (isPictureNew) CompileNextProgram();
    const bool canDraw = hasWindow && !std::exchange(isPictureLate, false) && IsEverythingMade();
    isPictureNew = canDraw && !isWorldNew;
    if (!canDraw) return ForEachCamera([](const Camera&) {});
    DrawPicture(isWorldNew ? Layers::UnseenWorld : Layers::All);
    isWorldNew = false;
}

std::shared_ptr<Texture> TakePicture() {
    return TakePictureOf(Layers::All);
}

std::shared_ptr<Texture> TakePictureOfWorld() {
    return TakePictureOf(Layers::World);
}

bool SavePicture(const std::string& path) {
    const std::shared_ptr<Texture> picture = TakePicture();
    return picture && ExportFile(path, picture->ToPng());
}

void DrawInWindow() {
    Graphics::UseCurrentContext();
    glClearColor(0.0f, 0.0f, 0.0f, 1.0f);
    glClear(GL_COLOR_BUFFER_BIT);
    // A function's first call has to find it, which takes up to half a millisecond. These two would be called
    // for the first time while a level opens.
    glDeleteBuffers(0, nullptr);
    glDeleteTextures(0, nullptr);
    hasWindow = true;
}

bool HasWindow() {
    return hasWindow;
}

void LeavePictureToNextFrame() {
    isPictureLate = true;
}

void LeavePictureOfNewWorld() {
    isPictureLate = isWorldNew = true;
}

void LeaveWindow() {
    if (hasWindow) Graphics::Stop();
    hasWindow = false;
}

bool ShowFrame(const Rect& place) {
    if (!isPictureNew) return false;
    ScreenPicture().Show(place);
    return true;
}

}  // namespace engine
