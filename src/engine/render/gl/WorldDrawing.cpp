/*
 * Draws the world as one camera sees it. DrawCamera() limits drawing to the camera's rectangle,
 * clears it and paints the sky, gathers the visible drawables in a DrawList, and lets
 * IssueDrawCalls() turn the sorted batches into OpenGL calls; PostProcess() then filters the
 * result. The sky's layers and the lowland go through the same list and calls before the level
 * does. Programs, vertex arrays and stream buffers are shared by all cameras and made on first
 * use, so OpenGL must be running by then.
 */
#include "engine/render/gl/WorldDrawing.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <string>

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawable.h"
#include "engine/render/Light.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/PostProcessing.h"
#include "engine/render/Sky.h"
#include "engine/render/Texture.h"
#include "engine/render/gl/DrawList.h"
#include "engine/render/gl/GpuMeshes.h"
#include "engine/render/gl/GpuTextures.h"
#include "engine/render/gl/Graphics.h"
#include "engine/render/gl/RenderTarget.h"
#include "engine/render/gl/WorldShaders.h"
#include "engine/scene/SceneObject.h"

namespace engine {
namespace {

using Instance = DrawList::Instance;

// Compiled when it is first used. Looks up the location of each uniform only once.
class Program {
  public:
    Program(const char* vertexSource, std::string fragmentSource)
        : m_VertexSource(vertexSource), m_FragmentSource(std::move(fragmentSource)) {}
    bool IsCompiled() const { return m_Handle != 0; }
    void Compile() { m_Handle = Graphics::MakeProgram(m_VertexSource, m_FragmentSource.c_str()); }
    void Use() {
        if (!IsCompiled()) Compile();
        glUseProgram(m_Handle);
    }
    int operator[](const char* name) {
        // A known name keeps its entry, so only a new one asks the device. The location belongs to
        // m_Handle, so the program must be compiled before the first lookup.
        const auto [location, isNew] = m_Locations.emplace(name, 0);
        if (isNew) location->second = Graphics::UniformLocation(m_Handle, name);
        return location->second;
    }
    void Set(const char* name, Color color) { glUniform3f((*this)[name], color.r, color.g, color.b); }
    void Set(const char* name, Vector3 v) { glUniform3f((*this)[name], v.x, v.y, v.z); }
    void Set(const char* name, float x, float y) { glUniform2f((*this)[name], x, y); }
    void Set(const char* name, float value) { glUniform1f((*this)[name], value); }

  private:
    const char* m_VertexSource;
    std::string m_FragmentSource;
    uint32_t m_Handle = 0;
    // By the address of the name, which is always a literal in this file.
    std::map<const char*, int> m_Locations;
};

struct WorldResources {
    // Must stay above the programs: members are initialized in the order of their declaration, and
    // some programs join `air` into their source.
    const std::string air = Shaders::Air;
    Program meshes{Shaders::MeshVertex, air + Shaders::MeshFragment};
    // A program of its own, so that other meshes don't take longer.
    Program fadingMeshes{Shaders::MeshVertex, "#define IS_FADING\n" + air + Shaders::MeshFragment};
    Program water{Shaders::WaterVertex, air + Shaders::WaterFragment};
    Program triangles{Shaders::TriangleVertex, Shaders::TriangleFragment};
    Program sky{Shaders::FullScreenVertex, Shaders::SkyFragment};
    Program postProcessing{Shaders::FullScreenVertex, Shaders::PostProcessingFragment};
    uint32_t meshVertexArray = 0;
    uint32_t triangleVertexArray = 0;
    // For draws that read no attributes. A core profile still wants a vertex array to be bound.
    uint32_t emptyVertexArray = 0;
    Graphics::StreamBuffer instances{GL_ARRAY_BUFFER};
    Graphics::StreamBuffer vertices{GL_ARRAY_BUFFER};
    Graphics::StreamBuffer indices{GL_ELEMENT_ARRAY_BUFFER};

    WorldResources() {
        glGenVertexArrays(1, &meshVertexArray);
        glGenVertexArrays(1, &triangleVertexArray);
        glGenVertexArrays(1, &emptyVertexArray);
    }
};

WorldResources& GetWorldResources() {
    // Built at the first call rather than at startup, because the constructor already needs
    // OpenGL.
    static WorldResources gpu;
    return gpu;
}

// Writes the camera's view and projection as a matrix, column by column. Distances from the near to the far
// clip plane become -1 to 1.
void WriteViewProjection(const Camera& camera, float (&matrix)[16]) {
    const Transform& pose = camera.GetTransform();
    const Vector3 axes[] = {pose.Right(), pose.Up(), pose.Forward()};
    const float near = camera.m_NearClip, range = std::max(camera.m_FarClip - near, 1e-4f);
    const float half = camera.m_IsOrthographic ? camera.m_OrthographicSize
                                               : Tan(camera.m_FieldOfView / 2.0f * DegreesToRadians);
    const float height = 1.0f / std::max(half, 1e-6f);
    const float width = height / camera.Aspect();
    // In perspective, clip planes at 1 and 3 give a depth of 2 and a shift of -3. A distance of 1
    // becomes -1, divided by w = 1; a distance of 3 becomes 3, divided by w = 3. The results are
    // -1 and 1. Orthographic, the same planes give 1 and -2, and w stays 1.
    const float depth = camera.m_IsOrthographic ? 2.0f / range : (2.0f * near + range) / range;
    const float shift =
        camera.m_IsOrthographic ? -2.0f * near / range - 1.0f : -2.0f * near * camera.m_FarClip / range;
    const auto writeColumn = [&](int column, Vector3 v, float one) {
        const Vector3 local(Dot(axes[0], v), Dot(axes[1], v), Dot(axes[2], v));
        matrix[column * 4] = local.x * width;
        matrix[column * 4 + 1] = local.y * height;
        matrix[column * 4 + 2] = local.z * depth + one * shift;
        matrix[column * 4 + 3] = camera.m_IsOrthographic ? one : local.z;
    };
    // The first three columns are the world's axes as the camera sees them. The last one moves the
    // camera to the origin, and only there does `one` bring in the shift.
    writeColumn(0, {1.0f, 0.0f, 0.0f}, 0.0f);
    writeColumn(1, {0.0f, 1.0f, 0.0f}, 0.0f);
    writeColumn(2, {0.0f, 0.0f, 1.0f}, 0.0f);
    writeColumn(3, -pose.Position(), 1.0f);
}

// Draws one triangle with the program in use. With the depth test off, nothing is written to the
// depth buffer either. Depth test and blending stay off until IssueDrawCalls() turns them on
// again.
void DrawFullScreen(uint32_t vertexArray) {
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    glBindVertexArray(vertexArray);
    glDrawArrays(GL_TRIANGLES, 0, 3);
}

// If the sky isn't drawn, the landscape ends at y = 0, as its meshes do.
float LandscapeEnd(const Sky& sky) {
    return sky.m_IsDrawn ? SkyLook::LandscapeEnd : 0.0f;
}

void SetLight(Program& program) {
    const Light::Sun sun = Light::Current(), second = Light::Second();
    const Sky& sky = Sky::Current();
    program.Set("towardsSun", sun.towards);
    program.Set("sun", sun.color);
    program.Set("towardsSecondSun", second.towards);
    program.Set("secondSun", second.color);
    const Color ambient = Sky::Ambient(), own = sky.m_Light;
    program.Set("sky",
                Vector3(own.r * ambient.r, own.g * ambient.g, own.b * ambient.b) / Sky::PlainAmbient.r);
    // Without a sky, haze and mist are white, so distant and low things only get paler.
    program.Set("haze", sky.m_IsDrawn ? sky.m_Look.m_Haze : Color::White());
    program.Set("mist", sky.m_IsDrawn ? sky.m_Look.m_Mist : Color::White());
    const float mistHeight = sky.m_Look.m_MistHeight, end = LandscapeEnd(sky);
    // Offset and slope of a line that is 0 at the mist's height and 1 at the landscape's end. With
    // a height of 4 and an end of -6, the slope is -0.1 and the offset 0.4, so y = -1 gives 0.5.
    // Without a height both are 0, which also avoids a division by zero when the end is 0.
    const float change = mistHeight > 0.0f ? 1.0f / (end - mistHeight) : 0.0f;
    program.Set("mistDepth", -mistHeight * change, change);
    program.Set("landscapeEnd", end);
    program.Set("hazeRange", sky.m_Look.m_HazeStart, sky.m_Look.m_HazeEnd);
}

// Binds the instances, from `first` on, to the vertex attributes from 5 on.
void BindInstances(size_t first) {
    constexpr GLuint FirstAttribute = 5;
    // An Instance is passed in groups of four floats, so it may hold nothing else, and its size
    // must be a multiple of 16 bytes.
    constexpr size_t Count = sizeof(Instance) / (4 * sizeof(float));
    for (GLuint i = 0; i < Count; i++) {
        glEnableVertexAttribArray(FirstAttribute + i);
        // The attribute remembers the array buffer that is bound now, so the instances must be
        // bound before. The offset makes `first` the instance 0 of this draw call.
        glVertexAttribPointer(
            FirstAttribute + i, 4, GL_FLOAT, GL_FALSE, sizeof(Instance),
            reinterpret_cast<const void*>(first * sizeof(Instance) + i * 4 * sizeof(float)));
        glVertexAttribDivisor(FirstAttribute + i, 1);
    }
}

void BindVertices() {
    const int sizes[] = {3, 2, 4};
    for (size_t i = 0, offset = 0; i < 3; offset += sizeof(float) * static_cast<size_t>(sizes[i]), i++) {
        glEnableVertexAttribArray(static_cast<GLuint>(i));
        glVertexAttribPointer(static_cast<GLuint>(i), sizes[i], GL_FLOAT, GL_FALSE, sizeof(WorldVertex),
                              reinterpret_cast<const void*>(offset));
    }
}

// Sets only what differs between fading draw calls. IssueDrawCalls() has already set the view and
// the light, and a program keeps its uniforms while others are in use.
void UseFadingProgram(const DrawList::CuttingPlanes& cuttingPlanes) {
    Program& program = GetWorldResources().fadingMeshes;
    program.Use();
    float planes[2][4];
    for (const size_t i : {0, 1}) {
        const Vector3 across = cuttingPlanes.planes[i].inwards / DrawList::FadingDistance;
        std::ranges::copy(std::array{across.x, across.y, across.z,
                                     cuttingPlanes.planes[i].offset / DrawList::FadingDistance},
                          planes[i]);
    }
    glUniform4fv(program["cuttingPlanes"], 2, planes[0]);
    program.Set("waterline", cuttingPlanes.waterline);
    program.Set("presence", cuttingPlanes.presence);
}

void UseWaterProgram(float waveHeight, const Camera& camera, const float (&view)[16]) {
    Program& water = GetWorldResources().water;
    water.Use();
    glUniformMatrix4fv(water["view"], 1, GL_FALSE, view);
    water.Set("forward", camera.GetTransform().Forward());
    SetLight(water);
    water.Set("time", Time::Now());
    water.Set("waveHeight", waveHeight);
}

void DrawInstances(const Mesh& mesh, GLsizei count) {
    // The transparent indices are the last ones of the mesh. If 60 of 300 are transparent, the
    // first call draws 240 and the second starts at byte 960.
    const size_t solid = mesh.triangles.size() - mesh.transparentIndexCount;
    glDrawElementsInstanced(GL_TRIANGLES, static_cast<GLsizei>(solid), GL_UNSIGNED_INT, nullptr, count);
    if (mesh.transparentIndexCount == 0) return;
    // Transparent parts are still tested against the depth, but don't hide what comes later. The
    // mask stays off, so the caller sets it before each draw call.
    glDepthMask(GL_FALSE);
    glDrawElementsInstanced(GL_TRIANGLES, static_cast<GLsizei>(mesh.transparentIndexCount), GL_UNSIGNED_INT,
                            reinterpret_cast<const void*>(solid * sizeof(uint32_t)), count);
}

void IssueDrawCalls(const DrawList& list, const float (&view)[16]) {
    if (list.DrawCalls().empty()) return;
    WorldResources& gpu = GetWorldResources();
    glEnable(GL_DEPTH_TEST);
    // Equal depths pass, so a surface can still be drawn in color after a depth-only pass has
    // stored its depth.
    glDepthFunc(GL_LEQUAL);
    // Mirrored objects would otherwise disappear, because their triangles face the other way.
    glDisable(GL_CULL_FACE);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);

    const bool isFading = std::ranges::any_of(
        list.DrawCalls(), [](const DrawList::DrawCall& call) { return call.cuttingPlanes.has_value(); });
    for (Program* program : {&gpu.meshes, &gpu.fadingMeshes}) {
        // Use() would compile the fading program, which a list without fading meshes doesn't need.
        if (program == &gpu.fadingMeshes && !isFading) continue;
        program->Use();
        glUniformMatrix4fv((*program)["view"], 1, GL_FALSE, view);
        program->Set("forward", list.GetCamera().GetTransform().Forward());
        SetLight(*program);
    }
    const uint32_t instances =
        gpu.instances.Fill(list.Instances().data(), list.Instances().size() * sizeof(Instance));
    if (!list.Indices().empty()) {
        gpu.triangles.Use();
        glUniformMatrix4fv(gpu.triangles["view"], 1, GL_FALSE, view);
        // Bound before the indices are filled, because the vertex array remembers its element
        // buffer.
        glBindVertexArray(gpu.triangleVertexArray);
        gpu.vertices.Fill(list.Vertices().data(), list.Vertices().size() * sizeof(WorldVertex));
        BindVertices();
        gpu.indices.Fill(list.Indices().data(), list.Indices().size() * sizeof(uint32_t));
    }

    for (const DrawList::DrawCall& call : list.DrawCalls()) {
        const auto count = static_cast<GLsizei>(call.count);
        const bool isDepthOnly = call.queue == DrawList::FadingDepthQueue;
        // Opaque calls and the depth-only pass write depth. The other calls only test it, so
        // transparent things don't cut holes into each other.
        glDepthMask(call.queue < DrawList::FirstTransparentQueue || isDepthOnly);
        glBindTexture(GL_TEXTURE_2D, GpuTextures::Handle(call.texture));
        if (call.mesh) {
            if (call.cuttingPlanes)
                UseFadingProgram(*call.cuttingPlanes);
            else if (call.waveHeight)
                UseWaterProgram(*call.waveHeight, list.GetCamera(), view);
            else
                gpu.meshes.Use();
            glBindVertexArray(gpu.meshVertexArray);
            GpuMeshes::Bind(*call.mesh);
            // BindInstances() takes whichever array buffer is bound, so this has to come after the
            // mesh's buffers.
            glBindBuffer(GL_ARRAY_BUFFER, instances);
            BindInstances(call.first);
            if (isDepthOnly) glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
            DrawInstances(*call.mesh, count);
            if (isDepthOnly) glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
        } else {
            gpu.triangles.Use();
            glBindVertexArray(gpu.triangleVertexArray);
            glDrawElements(GL_TRIANGLES, count, GL_UNSIGNED_INT,
                           reinterpret_cast<const void*>(call.first * sizeof(uint32_t)));
        }
    }
    // glClear() obeys the depth mask, so if it stayed off, the next depth clear would do nothing.
    glDepthMask(GL_TRUE);
}

// Returns how far a layer of the sky has moved: against the camera, the near layers more than the far ones,
// and with the wind. The factors are chosen by eye. The layer repeats, so x stays below its width.
Vector2 ParallaxOf(const SkyLayer& layer, const Transform& eye) {
    // The view is followed to z = 0: from z = -8 with a forward of (0.6, 0, 0.8) that takes 10
    // units, so x grows by 6. The lower limit of 0.1 keeps the result finite when the camera looks
    // along the plane.
    const Vector3 forward = eye.Forward();
    // The point of the level's plane at which the camera looks.
    const Vector3 seen = eye.Position() - forward * (eye.Position().z / std::max(forward.z, 0.1f));
    const float x =
        -(seen.x * 0.15f + forward.x * 8.0f) * layer.m_Nearness + layer.m_Wind * Time::UnscaledNow();
    // Zero when the camera looks level at y = 5. The clamp comes before the nearness, so a layer
    // shifts up or down by its nearness at most.
    const float y = Clamp(-(seen.y - 5.0f) * 0.06f - forward.y * 2.5f, -1.0f, 1.0f) * layer.m_Nearness;
    return {Repeat(x, SkyLayer::Width), y};
}

void DrawSkyLayers(const SkyLook& sky, const Camera& camera, DrawList& list) {
    // The sky reaches from y = -5 to 5, see SkyLayer.
    constexpr float HalfHeight = 5.0f;
    Material paint;
    paint.m_IsLit = false;
    const float halfWidth = HalfHeight * camera.Aspect();
    list.Begin(camera);
    // Each layer has a range of depths for itself.
    const auto depth = static_cast<float>(sky.m_Layers.size());
    // Three layers get z = 2, 1 and 0, and the view below divides these by 4, which keeps them
    // inside the clip range.
    float z = depth;
    for (const SkyLayer& layer : sky.m_Layers) {
        z -= 1.0f;
        paint.m_RenderQueue++;  // from far to near, because near layers may be transparent
        if (!layer.m_Mesh) continue;
        const Vector2 parallax = ParallaxOf(layer, camera.GetTransform());
        for (float x = parallax.x - 2.0f * SkyLayer::Width; x < halfWidth + SkyLayer::Width;
             x += SkyLayer::Width) {
            const Box& bounds = layer.m_Mesh->bounds;
            if (x + bounds.Max().x < -halfWidth || x + bounds.Min().x > halfWidth) continue;
            // Flattened, because the next layer is only one unit behind this one.
            const WorldMatrix matrix{
                {{1.0f, 0.0f, 0.0f, x}, {0.0f, 1.0f, 0.0f, parallax.y}, {0.0f, 0.0f, 0.1f, z}}};
            list.AddMesh(*layer.m_Mesh, paint, paint.values, matrix, matrix);
        }
    }
    list.SortAndBatch();
    // A plain scaling without the camera's pose: the layers stay in front of the camera, and only
    // the parallax shows its movement.
    float view[16] = {};
    view[0] = 1.0f / halfWidth;
    view[5] = 1.0f / HalfHeight;
    view[10] = 1.0f / (depth + 1.0f);
    view[15] = 1.0f;
    IssueDrawCalls(list, view);
    // The level comes later and must not be hidden by a layer. The scissor test keeps this clear
    // inside the camera's rectangle.
    glClear(GL_DEPTH_BUFFER_BIT);
}

// Draws copies of the lowland side by side. They come before the level and without depth, so that they never
// hide anything.
void DrawLowland(const Mesh& lowland, const Camera& camera, DrawList& list) {
    constexpr int CopiesEachWay = 8;
    // The alpha set below goes from 0 at a forward.z of 0.55 to 1 at 0.8, so 0.7 gives 0.6.
    Material paint;
    paint.m_IsLit = false;
    paint.m_RenderQueue = Material::Transparent;
    // The lowland is flat. It fades out before the camera has turned so far that one could see that.
    paint.m_Color.a = Clamp01((std::abs(camera.GetTransform().Forward().z) - 0.55f) / 0.25f);
    const Camera::View seen = camera.GetView();
    list.Begin(camera);
    for (int i = -CopiesEachWay; i <= CopiesEachWay; i++) {
        const float x = static_cast<float>(i) * SkyLayer::Width, y = SkyLook::LandscapeEnd;
        if (!seen.Sees({lowland.bounds.center + Vector3(x, y), lowland.bounds.extents})) continue;
        const WorldMatrix matrix{{{1.0f, 0.0f, 0.0f, x}, {0.0f, 1.0f, 0.0f, y}, {0.0f, 0.0f, 1.0f, 0.0f}}};
        list.AddMesh(lowland, paint, paint.values, matrix, matrix);
    }
    list.SortAndBatch();
    float view[16];
    WriteViewProjection(camera, view);
    IssueDrawCalls(list, view);
}

void DrawSky(const SkyLook& sky, const Camera& camera, DrawList& list) {
    WorldResources& gpu = GetWorldResources();
    gpu.sky.Use();
    gpu.sky.Set("top", sky.m_Top);
    gpu.sky.Set("horizon", sky.m_Horizon);
    gpu.sky.Set("sun", Light::Current().color);
    DrawFullScreen(gpu.emptyVertexArray);
    if (!sky.m_Layers.empty()) DrawSkyLayers(sky, camera, list);
    if (sky.m_Lowland) DrawLowland(*sky.m_Lowland, camera, list);
}

void ClearFor(const Camera& camera, DrawList& list) {
    glDepthMask(GL_TRUE);
    const Color back = camera.m_BackgroundColor;
    glClearColor(back.r * back.a, back.g * back.a, back.b * back.a, back.a);
    if (camera.m_Clear == Camera::Clear::Nothing) return;
    // Clear::Sky clears the color as well, so the background color shows when the sky isn't drawn.
    glClear(camera.m_Clear == Camera::Clear::Depth ? GL_DEPTH_BUFFER_BIT
                                                   : GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    const Sky& sky = Sky::Current();
    if (camera.m_Clear == Camera::Clear::Sky && sky.m_IsDrawn) DrawSky(sky.m_Look, camera, list);
}

// Applies the effects of the camera's object to its viewport, which must already be set.
void PostProcess(const Camera& camera, RenderTarget& picture) {
    const auto* effect = camera.Object().Get<PostProcessing>();
    if (!effect || !effect->IsEnabled() || !effect->m_Profile) return;
    const PostProcessingProfile& profile = *effect->m_Profile;
    if (profile.m_ColorLoss <= 0.0f && !profile.GradesColors()) return;

    const PostProcessingProfile neutral;
    const PostProcessingProfile& grading = profile.GradesColors() ? profile : neutral;
    WorldResources& gpu = GetWorldResources();
    // A picture can't be read while it is drawn into, so the shader reads the resolved copy and
    // writes over the original.
    glBindTexture(GL_TEXTURE_2D, picture.Resolve());
    Program& program = gpu.postProcessing;
    program.Use();
    program.Set("tint", grading.m_Tint);
    program.Set("saturation", grading.m_Saturation);
    program.Set("contrast", grading.m_Contrast);
    program.Set("vignette", grading.m_Vignette);
    program.Set("loss", Clamp01(profile.m_ColorLoss));
    program.Set("paper", profile.m_Paper);
    program.Set("pencil", profile.m_Pencil);
    DrawFullScreen(gpu.emptyVertexArray);
}

}  // namespace

void DrawCamera(const Camera& camera, RenderTarget& picture) {
    const Rect pixels = camera.PixelRect();
    const int x = RoundToInt(pixels.x), y = RoundToInt(pixels.y);
    // The edges are rounded, not the size. Two cameras that meet at 100.5 round it the same way,
    // so there is neither a gap nor an overlap between them.
    const int width = RoundToInt(pixels.Max().x) - x, height = RoundToInt(pixels.Max().y) - y;
    if (width <= 0 || height <= 0) return;
    glViewport(x, y, width, height);
    // glClear() ignores the viewport but obeys the scissor test, which keeps other cameras' parts
    // of the picture.
    glScissor(x, y, width, height);
    glEnable(GL_SCISSOR_TEST);
    static DrawList list;
    ClearFor(camera, list);

    list.Begin(camera);
    const Camera::View seen = camera.GetView();
    const Sky& sky = Sky::Current();
    const LayerMask inSecondSun = Light::Second().layers;
    for (const Drawable* drawable : Drawable::All()) {
        const int layer = drawable->Object().layer;
        if (!camera.m_CullingMask.Has(layer)) continue;
        Box bounds = drawable->WorldBounds();
        const bool isGrounded = sky.m_Grounded.Has(layer);
        // Stretched before the visibility test, by the distance to the landscape's end, so that a
        // grounded object isn't skipped while only the part below it is in view. Without a drawn
        // sky this changes nothing.
        if (isGrounded) bounds.Include(bounds.Min() + Vector3(0.0f, LandscapeEnd(sky)));
        if (!seen.Sees(bounds)) continue;
        // These three apply to what Draw() adds next, so they are set for each drawable, even to
        // false.
        list.SetInSecondSun(inSecondSun.Has(layer));
        list.SetInMist(sky.m_InMist.Has(layer) || (sky.m_IsDrawn && sky.m_Sinking.Has(layer)));
        list.SetGrounded(isGrounded);
        drawable->Draw(list);
    }
    list.SortAndBatch();
    float view[16];
    WriteViewProjection(camera, view);
    IssueDrawCalls(list, view);
    // The scissor test would also clip framebuffer blits and later clears, so it ends with this
    // camera's own drawing.
    glDisable(GL_SCISSOR_TEST);
    PostProcess(camera, picture);
    glViewport(0, 0, picture.Width(), picture.Height());
}

// Compiles at most one program per call, so that the cost can be spread over several frames. It
// waits until drawing has compiled the mesh program, and does nothing once all are ready.
void CompileNextProgram() {
    WorldResources& gpu = GetWorldResources();
    if (!gpu.meshes.IsCompiled()) return;
    for (Program* program : {&gpu.triangles, &gpu.fadingMeshes, &gpu.water, &gpu.postProcessing, &gpu.sky})
        if (!program->IsCompiled()) return program->Compile();
}

// Needs a camera with a target, which isn't checked here. Returns false and leaves the target as
// it was if the graphics can't start.
bool DrawToTarget(const Camera& camera) {
    if (!Graphics::Start()) return false;
    static RenderTarget picture;
    Texture& target = *camera.target;
    picture.Bind(target.Width(), target.Height());
    DrawCamera(camera, picture);
    // Must come before the read: glReadPixels() can't read from a multisampled framebuffer.
    picture.Resolve();
    GpuTextures::ReadBack(target, picture.ResolvedFramebuffer());
    // The new pixels were written to the texture's own memory, so its copy on the device is now
    // out of date.
    target.MarkDirty();
    return true;
}

}  // namespace engine
