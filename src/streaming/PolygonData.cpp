/*
 * Converts collision polygons to bytes and back. Writing takes the polygons that PolygonDataUtil
 * gathers from the scene; reading everything back replaces m_ScenePolygonData. A polygon is stored
 * as vertex count, vertices, length count, inverse lengths, radius and filter, without a version
 * number or field names, so Serialize and Deserialize have to change together.
 */
#include "streaming/PolygonData.h"

#include <stdexcept>

#include "foundation/ByteSerializer.h"
#include "streaming/PolygonDataUtil.h"

namespace Kelo::PortToJS {

using KeloPhysics::PolygonShape;

namespace {

// The view borrows the polygon's vectors. Resizing or destroying them while the view is in use
// leaves it with dangling pointers.
Collide::PolygonView ViewOf(const PolygonData& polygon) {
    return {polygon.verts.data(), polygon.invLengths.data(), static_cast<int>(polygon.verts.size()),
            polygon.radius};
}

// Both bounds are inclusive: with min 1 and max 8, the counts 0 and 9 throw. This happens before
// the caller allocates anything for the count.
size_t ReadCount(std::span<const uint8_t> bytes, size_t& offset, size_t min, size_t max) {
    const int32_t count = ByteSerializer::DeserializeInt(bytes, offset);
    if (count < 0 || static_cast<size_t>(count) < min || static_cast<size_t>(count) > max)
        throw std::out_of_range("a collision polygon has an impossible count");
    return static_cast<size_t>(count);
}

}  // namespace

std::vector<PolygonData> PolygonData::m_ScenePolygonData;

// The shape is meant as a probe. The overlap tests read only the filter of the level's polygon, so
// NoChecks here doesn't switch a test off.
PolygonData PolygonData::FromCircle(Math::Vec2 position, float radius) {
    return PolygonDataUtil::CreatePolygonDataFromShape(PolygonShape::FromCircle(position, radius), NoChecks);
}

PolygonData PolygonData::FromSegment(Math::Vec2 endpoint0, Math::Vec2 endpoint1, float radius) {
    return PolygonDataUtil::CreatePolygonDataFromShape(
        PolygonShape::FromSegment(endpoint0, endpoint1, radius), NoChecks);
}

Collide::PolygonCollisionProcess PolygonData::CreateCollisionProcess(const PolygonData& a,
                                                                     const PolygonData& b) {
    return {ViewOf(a), {}, ViewOf(b), {}};
}

engine::Bytes PolygonData::Serialize() const {
    engine::Bytes bytes;
    ByteSerializer::SerializeInt(bytes, static_cast<int32_t>(verts.size()));
    for (const Math::Vec2 vertex : verts) ByteSerializer::SerializeVector2(bytes, {vertex.x, vertex.y});
    // Deserialize refuses a polygon whose two counts differ, so both vectors must have the same
    // size for the record to be readable.
    ByteSerializer::SerializeInt(bytes, static_cast<int32_t>(invLengths.size()));
    for (const float invLength : invLengths) ByteSerializer::SerializeFloat(bytes, invLength);
    ByteSerializer::SerializeFloat(bytes, radius);
    ByteSerializer::SerializeInt(bytes, filter);
    return bytes;
}

engine::Bytes PolygonData::SerializeAllPolygons() {
    const std::vector<PolygonData> polygons = PolygonDataUtil::GatherPolygonDataFromScene();
    engine::Bytes bytes;
    // The polygons follow the count without separators or sizes. A reader finds the start of one
    // only by reading all those before it.
    ByteSerializer::SerializeInt(bytes, static_cast<int32_t>(polygons.size()));
    for (const PolygonData& polygon : polygons) {
        const engine::Bytes one = polygon.Serialize();
        bytes.insert(bytes.end(), one.begin(), one.end());
    }
    return bytes;
}

// The counts have to be checked here, because the overlap tests use buffers of a fixed size and read a length
// for every vertex.
void PolygonData::Deserialize(std::span<const uint8_t> bytes, size_t& offset) {
    // Everything is read into local copies, and the members and `offset` are assigned after the
    // last read that can throw.
    size_t position = offset;
    PolygonData read;
    read.verts.resize(ReadCount(bytes, position, 1, PolygonShape::MaxNumVertices));
    for (Math::Vec2& vertex : read.verts) {
        const engine::Vector2 stored = ByteSerializer::DeserializeVector2(bytes, position);
        vertex = {stored.x, stored.y};
    }
    // Minimum and maximum are the same here: a polygon with 3 vertices must come with exactly 3
    // lengths.
    read.invLengths.resize(ReadCount(bytes, position, read.verts.size(), read.verts.size()));
    for (float& invLength : read.invLengths) invLength = ByteSerializer::DeserializeFloat(bytes, position);
    read.radius = ByteSerializer::DeserializeFloat(bytes, position);
    read.filter = static_cast<QueryFilter>(ByteSerializer::DeserializeInt(bytes, position));
    *this = std::move(read);
    offset = position;
}

void PolygonData::DeserializeAllPolygons(std::span<const uint8_t> bytes, size_t& offset) {
    size_t position = offset;
    // A polygon takes more than one byte, so the number of bytes is a generous upper limit. The
    // list grows only as polygons are read, so a count that is too high ends in an exception when
    // the bytes run out, not in one large allocation.
    const size_t count = ReadCount(bytes, position, 0, bytes.size());
    std::vector<PolygonData> polygons;
    while (polygons.size() < count) polygons.emplace_back().Deserialize(bytes, position);
    // Reached only when every polygon was read. Until then the polygons of the previous call stay
    // in place.
    m_ScenePolygonData = std::move(polygons);
    offset = position;
}

}  // namespace Kelo::PortToJS
