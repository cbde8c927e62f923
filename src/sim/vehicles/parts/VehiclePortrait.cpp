#include "sim/vehicles/parts/VehiclePortrait.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <map>
#include <stdexcept>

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

std::shared_ptr<const engine::Picture> IconOf(std::shared_ptr<engine::Texture> picture) {
    picture->hasMipmaps = true;
    auto icon = std::make_shared<engine::Picture>();
    icon->texture = std::move(picture);
    return icon;
}

// AddList and TakeList copy the memory as it is. That works because the file is written by the build on the
// same type of machine.
template <class T>
void AddList(engine::Bytes& bytes, const std::vector<T>& list) {
    ByteSerializer::SerializeInt(bytes, static_cast<int32_t>(list.size()));
    const auto* first = reinterpret_cast<const uint8_t*>(list.data());
    bytes.insert(bytes.end(), first, first + list.size() * sizeof(T));
}

template <class T>
std::vector<T> TakeList(const engine::Bytes& bytes, size_t& offset) {
    std::vector<T> list(static_cast<size_t>(ByteSerializer::DeserializeInt(bytes, offset)));
    const size_t size = list.size() * sizeof(T);
    if (size > bytes.size() - offset) throw std::out_of_range("a vehicle's portrait is cut off");
    std::memcpy(list.data(), bytes.data() + offset, size);
    offset += size;
    return list;
}

}  // namespace

const VehiclePortrait& VehiclePortrait::Of(const engine::SceneObject& model) {
    static std::map<std::string, VehiclePortrait> known;
    const auto [entry, isNew] = known.try_emplace(model.name);
    if (!isNew) return entry->second;
    const std::string folder = engine::ShippedPath(FOLDER);
    const auto drawn = engine::ReadFile(engine::JoinPath(folder, model.name));
    return entry->second = drawn ? FromBytes(*drawn) : Draw(model);
}

VehiclePortrait VehiclePortrait::Draw(const engine::SceneObject& model) {
    const FlatView inLevel(model);
    // Seen from the front all boats look alike, so the icon shows them at an angle.
    const bool isCrossing = model.Get<ZedAxisVehicle>();
    const FlatView view(model, engine::Quaternion::FromEuler({0.0f, isCrossing ? -70.0f : 0.0f, 0.0f}));
    return {IconOf(view.Picture()), view.CoveredHeight(), inLevel.Outline(),
            isCrossing ? inLevel.Drawing() : nullptr};
}

engine::Bytes VehiclePortrait::ToBytes() const {
    engine::Bytes bytes;
    const engine::Texture& picture = *icon->GetTexture();
    AddList(bytes, std::vector(picture.Pixels(), picture.Pixels() + 4 * picture.Width() * picture.Height()));
    AddList(bytes, std::vector{iconHeight});
    AddList(bytes, outline);
    if (!drawing) return bytes;
    AddList(bytes, drawing->vertices);
    AddList(bytes, drawing->colors);
    AddList(bytes, drawing->triangles);
    return bytes;
}

VehiclePortrait VehiclePortrait::FromBytes(const engine::Bytes& bytes) {
    size_t offset = 0;
    VehiclePortrait portrait;
    const auto pixels = TakeList<uint8_t>(bytes, offset);
    const int side = engine::ToInt(std::sqrt(pixels.size() / 4));
    auto picture = std::make_shared<engine::Texture>(side, side);
    std::ranges::copy(pixels, picture->Pixels());
    portrait.icon = IconOf(std::move(picture));
    portrait.iconHeight = TakeList<float>(bytes, offset).at(0);
    portrait.outline = TakeList<engine::Vector2>(bytes, offset);
    if (offset == bytes.size()) return portrait;
    auto drawing = std::make_shared<engine::Mesh>();
    drawing->vertices = TakeList<engine::Vector3>(bytes, offset);
    drawing->colors = TakeList<engine::Color>(bytes, offset);
    drawing->triangles = TakeList<uint32_t>(bytes, offset);
    drawing->normals.assign(drawing->vertices.size(), {0.0f, 0.0f, -1.0f});
    drawing->RecalculateBounds();
    portrait.drawing = std::move(drawing);
    return portrait;
}

void VehiclePortrait::Dress(SandboxItem& item, engine::SplineCurve* spline) const {
    if (!item.m_Sprite) item.m_Sprite = icon;
    if (!spline || !spline->m_Points.empty()) return;
    for (const engine::Vector2 corner : outline) spline->m_Points.push_back({corner});
}
