/*
 * Supplies the editors with a vehicle's icon, outline and side view, keyed by the name of its
 * model. Of and DrawingOf first look in a cache that lasts for the whole run, then for a file made
 * in advance, and draw from the model itself if there is none. The two ToBytes methods write such
 * files as plain lists one after another, and FromBytes and ReadDrawing must take the lists in
 * that same order, since nothing in the data tells them apart. ApplyTo finally hands the icon and
 * outline to an item.
 */
#include "sim/vehicles/parts/VehiclePortrait.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <map>
#include <span>
#include <stdexcept>
#include <utility>

#include "engine/core/Worker.h"
#include "engine/math/Numbers.h"
#include "engine/math/SplineCurve.h"
#include "engine/render/FlatView.h"
#include "engine/render/Mesh.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Picture.h"
#include "foundation/ByteSerializer.h"
#include "level/SandboxItem.h"
#include "sim/vehicles/ZedAxisVehicle.h"

using engine::FlatView;

namespace {

std::shared_ptr<const engine::Picture> IconOf(std::shared_ptr<engine::Texture> texture) {
    auto icon = std::make_shared<engine::Picture>();
    icon->texture = std::move(texture);
    return icon;
}

using Rgba = std::array<uint8_t, 4>;

std::string PathOf(const std::string& name) {
    return engine::JoinPath(engine::ContentPath(VehiclePortrait::FOLDER), name);
}

// WriteList and ReadList copy the memory as it is. That works because the file is written by the build on the
// same type of machine.
template <class T>
void WriteList(engine::Bytes& bytes, const std::vector<T>& list) {
    // The prefix counts items, not bytes, so a reader has to use a type of the same size.
    ByteSerializer::SerializeInt(bytes, static_cast<int32_t>(list.size()));
    const auto* first = reinterpret_cast<const uint8_t*>(list.data());
    bytes.insert(bytes.end(), first, first + list.size() * sizeof(T));
}

// Reads a count, checks that so many items are left, and moves `offset` behind them. A count of 3
// with items of 4 bytes gives a span of 12 bytes. The span points into `bytes`, which must outlive
// it.
std::span<const uint8_t> ReadBytes(const engine::Bytes& bytes, size_t& offset, size_t itemSize) {
    const size_t size = static_cast<size_t>(ByteSerializer::DeserializeInt(bytes, offset)) * itemSize;
    // Comparing with the remaining bytes avoids the sum of offset and size, which could overflow.
    if (size > bytes.size() - offset) throw std::out_of_range("a vehicle's portrait is cut off");
    // The pointer uses the old offset, while the caller's offset already moves on to the next
    // list.
    return {bytes.data() + std::exchange(offset, offset + size), size};
}

template <class T>
std::vector<T> ReadList(const engine::Bytes& bytes, size_t& offset) {
    const std::span<const uint8_t> content = ReadBytes(bytes, offset, sizeof(T));
    std::vector<T> list(content.size() / sizeof(T));
    // Copied rather than cast, because the content can start at an address that isn't aligned for
    // T.
    std::memcpy(list.data(), content.data(), content.size());
    return list;
}

std::shared_ptr<const engine::Mesh> ReadDrawing(const std::string& file) {
    const engine::Bytes bytes = engine::ReadFile(file).value();
    auto drawing = std::make_shared<engine::Mesh>();
    size_t offset = 0;
    drawing->vertices = ReadList<engine::Vector3>(bytes, offset);
    drawing->colors.reserve(drawing->vertices.size());
    for (const Rgba& color : ReadList<Rgba>(bytes, offset))
        drawing->colors.push_back(engine::Color::FromBytes(color[0], color[1], color[2], color[3]));
    // Triangles hold indices into the vertices, so both lists must come from the same mesh.
    drawing->triangles = ReadList<uint32_t>(bytes, offset);
    drawing->RecalculateBounds();  // and no normals: then all vertices face the camera
    return drawing;
}

}  // namespace

// The reference stays valid as the cache grows, because a std::map doesn't move its entries.
// Models with the same name share one portrait, whichever was asked for first.
const VehiclePortrait& VehiclePortrait::Of(const engine::SceneObject& model) {
    static std::map<std::string, VehiclePortrait> cache;
    const auto [entry, isNew] = cache.try_emplace(model.name);
    if (!isNew) return entry->second;
    const auto drawn = engine::ReadFile(PathOf(model.name));
    return entry->second = drawn ? FromBytes(*drawn) : Draw(model);
}

// Uses two views: the outline has to match the model as it stands in the level, while the icon may
// be turned. The height belongs to the turned view, as it describes the icon.
VehiclePortrait VehiclePortrait::Draw(const engine::SceneObject& model) {
    const FlatView inLevel(model);
    // Seen from the front all boats look alike, so the icon shows them at an angle.
    const bool isBoatOrPlane = model.Get<ZedAxisVehicle>();
    const FlatView view(model, engine::Quaternion::FromEuler({0.0f, isBoatOrPlane ? -70.0f : 0.0f, 0.0f}));
    return {IconOf(view.Picture()), view.CoveredHeight(), inLevel.Outline()};
}

engine::Bytes VehiclePortrait::ToBytes() const {
    engine::Bytes bytes;
    WriteList(bytes, icon->GetTexture()->ToBytes());
    // A list of one, so that the single number has the same format as the rest.
    WriteList(bytes, std::vector{iconHeight});
    WriteList(bytes, outline);
    return bytes;
}

VehiclePortrait VehiclePortrait::FromBytes(const engine::Bytes& bytes) {
    size_t offset = 0;
    VehiclePortrait portrait;
    portrait.icon = IconOf(engine::Texture::FromBytes(ReadList<uint8_t>(bytes, offset)));
    // at() throws if the list is empty.
    portrait.iconHeight = ReadList<float>(bytes, offset).at(0);
    portrait.outline = ReadList<engine::Vector2>(bytes, offset);
    return portrait;
}

engine::Bytes VehiclePortrait::ToBytes(const engine::Mesh& drawing) {
    engine::Bytes bytes;
    WriteList(bytes, drawing.vertices);
    // A colour takes four bytes in the file instead of its components as floats, which is precise
    // enough for drawing.
    std::vector<Rgba> colors;
    for (const engine::Color& color : drawing.colors)
        colors.push_back({engine::ToByte(color.r), engine::ToByte(color.g), engine::ToByte(color.b),
                          engine::ToByte(color.a)});
    WriteList(bytes, colors);
    WriteList(bytes, drawing.triangles);
    return bytes;
}

// Returns a shared future, so several callers can wait for the same drawing, and later calls get
// the one from the cache.
VehiclePortrait::Drawing VehiclePortrait::DrawingOf(const engine::SceneObject& model) {
    static std::map<std::string, Drawing> cache;
    const auto [entry, isNew] = cache.try_emplace(model.name);
    if (!isNew) return entry->second;
    const std::string file = PathOf(model.name + std::string(DRAWING_EXTENSION));
    if (engine::FileExists(file)) {
        // One worker serves all names, and is created when the first file has to be read. The task
        // holds its own copy of the path, because this call returns before the file is read.
        static engine::Worker reader;
        return entry->second = reader.Run([file] { return ReadDrawing(file); }).share();
    }
    // Without a file the drawing is made right here on the calling thread. The promise is already
    // fulfilled, so callers needn't distinguish the two cases.
    std::promise<std::shared_ptr<const engine::Mesh>> drawing;
    drawing.set_value(FlatView(model).Drawing());
    return entry->second = drawing.get_future().share();
}

// `spline` may be null; then only the icon is set. A spline that has points keeps them all.
void VehiclePortrait::ApplyTo(SandboxItem& item, engine::SplineCurve* spline) const {
    if (!item.m_Sprite) item.m_Sprite = icon;
    if (!spline || !spline->m_Points.empty()) return;
    for (const engine::Vector2 corner : outline) spline->m_Points.push_back({corner});
}
