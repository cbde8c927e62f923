#include "streaming/PolygonData.h"

#include "level/Sandbox.h"
#include "streaming/PolygonDataUtil.h"
#include "tests/game/Game.h"

using namespace Kelo::PortToJS;
using engine::Bytes;

namespace {

// Viewers build on a web page, which gets the level's solid shapes in this form. So it must not change.
TEST(CollisionCopy, APolygonIsReadBackWholeOrNotAtAll) {
    PolygonData capsule = PolygonData::FromSegment({0.0f, 0.0f}, {2.0f, 0.0f}, 1.0f);
    capsule.filter = TestAgainstRoadEdges;
    const Bytes bytes = {2, 0, 0,    0,    0, 0, 0, 0,    0, 0, 0, 0,
                         0, 0, 0,    0x40, 0, 0, 0, 0,                    // vertices
                         2, 0, 0,    0,    0, 0, 0, 0x3f, 0, 0, 0, 0x3f,  // lengths
                         0, 0, 0x80, 0x3f, 2, 0, 0, 0};
    EXPECT_EQ(capsule.Serialize(), bytes);

    const auto changed = [&](size_t place, uint8_t value) {
        Bytes copy = bytes;
        copy[place] = value;
        return copy;
    };
    PolygonData read;
    size_t offset = 0;
    for (const Bytes& damaged : {changed(0, 0), changed(3, 0x7f), changed(3, 0xff), changed(20, 1),
                                 Bytes(bytes.begin(), bytes.end() - 1)})
        EXPECT_THROW(read.Deserialize(damaged, offset), std::out_of_range);
    EXPECT_TRUE(read.verts.empty());
    EXPECT_EQ(offset, 0);
    read.Deserialize(bytes, offset);
    EXPECT_EQ(read.Serialize(), bytes);
    EXPECT_EQ(offset, bytes.size());
}

// The web page uses the same rules as the game: no joints in the ground, and no roads through vehicles.
using CollisionCopyOfALevel = Game;

TEST_F(CollisionCopyOfALevel, KeepsJointsOutOfBanksAndRoadsOutOfVehicles) {
    using namespace PolygonDataUtil;
    OpenLevel("FirstBridge");
    size_t offset = 0;
    PolygonData::DeserializeAllPolygons(PolygonData::SerializeAllPolygons(), offset);
    const auto& copy = PolygonData::m_ScenePolygonData;
    // Places in the left bank, in the van and between the banks.
    const Kelo::Math::Vec2 inBank{-2.0f, 3.0f}, inVan{-5.0f, 6.0f}, inGap{6.0f, 6.0f};
    EXPECT_TRUE(DoesNodeOverlapAnyShape(copy, inBank));
    EXPECT_FALSE(DoesNodeOverlapAnyShape(copy, inVan));
    EXPECT_FALSE(DoesNodeOverlapAnyShape(copy, inGap));
    EXPECT_TRUE(DoesRoadEdgeOverlapAnyShape(copy, inGap, inVan));
    EXPECT_TRUE(DoesRoadEdgeOverlapAnyShape(copy, inVan, inVan));
    EXPECT_FALSE(DoesRoadEdgeOverlapAnyShape(copy, inGap, inBank));

    Sandbox::Clear();
    EXPECT_EQ(PolygonData::SerializeAllPolygons(), Bytes(4));
}

}  // namespace
