/*
 * Checks the small helpers for packed pairs, lists, ranges, smoothing, angles, fast roots,
 * repeated text and debug marks. Most of the expected values are edge cases, such as the ends of a
 * range, a negative count or a range of no size. Only the test of the debug marks uses shared
 * state, the log, and empties it first.
 */
#include "foundation/MathExtension.h"

#include <gtest/gtest.h>

#include <string>

#include "foundation/Debug.h"
#include "foundation/ListExtension.h"
#include "foundation/Range.h"
#include "foundation/Smoothing.h"
#include "foundation/StringExtension.h"
#include "foundation/Vec2Short.h"
#include "foundation/Vec2UShort.h"

using namespace Common::Extension;
using namespace Common::Math;
using engine::Quaternion;
using engine::Vector3;

TEST(MathExtension, PackedPairsOrderAsTheirKeys) {
    // y fills the upper 16 bits and x the lower ones: 2 gives 0x0002 and -1 gives 0xFFFF.
    EXPECT_EQ(Vec2Short(-1, 2).key(), 0x0002FFFF);
    for (const Vec2Short pair : {Vec2Short(-1, 2), Vec2Short(3, -4), Vec2Short(-32768, 32767)})
        EXPECT_EQ(Vec2Short::FromKey(pair.key()), pair);
    // y decides first, so 1 before 2 outweighs 5 after 0.
    EXPECT_LT(Vec2Short(5, 1), Vec2Short(0, 2));
    // With equal y the lower half counts as unsigned, so 1 comes before -1, which is 0xFFFF.
    EXPECT_LT(Vec2Short(1, 0), Vec2Short(-1, 0));
    Vec2UShort packed(1, 2);
    // Here x is in the upper half, the other way round than in Vec2Short.
    EXPECT_EQ(packed.value, 0x00010002u);
    packed.SetX(0xFFFF);
    EXPECT_EQ(packed.value, 0xFFFF0002u);
}

TEST(MathExtension, RemovingSwapsTheLastElementIn) {
    std::string letters = "pqrs";
    // The result is the element that was last, not the removed one: removing q at index 1 puts s
    // in its place and returns s.
    for (const auto& [index, rest] : {std::pair(1, "psr"), std::pair(3, "pqr")}) {
        std::vector<char> list(letters.begin(), letters.end());
        EXPECT_EQ(RemoveAtAndSwap(list, index), 's');
        EXPECT_EQ(std::string(list.begin(), list.end()), rest);
    }
}

TEST(MathExtension, RangesSmoothingAndAngles) {
    Range range = Range::invalid;
    EXPECT_FALSE(range.isValid());
    // The first value turns the invalid range into the single point 3. Its size is 0, and MapFrom
    // answers with the middle, 0.5, where a plain division would be 0 by 0.
    range.Encapsulate(3);
    EXPECT_EQ(range.size(), 0.0f);
    EXPECT_EQ(range.MapFrom(3), 0.5f);

    // A third argument of 0 keeps the start value 2, and 1 below goes straight to the target 10.
    EXPECT_EQ(Smoothing::Smooth(2, 10, 0, 0.3f), 2);
    // Two steps of half the time have to smooth as much as one whole step.
    EXPECT_EQ(Smoothing::Smooth(2, 10, 1, 0.3f), 10);
    const float half = Smoothing::Smooth(2, 10, 0.9f, 0.5f);
    EXPECT_FLOAT_EQ(Smoothing::Smooth(half, 10, 0.9f, 0.5f), Smoothing::Smooth(2, 10, 0.9f, 1));

    // Both ends of the half turn give 180, so -180 is never a result here.
    EXPECT_EQ(AngleToSigned180(180), 180);
    EXPECT_EQ(AngleToSigned180(-180), 180);
    float degrees = 0;
    Vector3 axis;
    // The angle comes out positive, so -30 degrees about z become 30 degrees about -z.
    ToAngleAxisSafe(Quaternion::AboutZ(-30), degrees, axis);
    EXPECT_NEAR(degrees, 30, 1e-4);
    EXPECT_EQ(axis, Vector3(0, 0, -1));
    EXPECT_NEAR(GetSafeSignedEuler(Quaternion::AboutZ(-30)).z, -30, 1e-4);
}

// These functions trade accuracy for speed. The tolerances are what they promise.
TEST(MathExtension, FastRootsAreNearTheRealOnes) {
    // Comparing ratios makes the tolerances relative, 7 percent and 0.2 percent, so they mean the
    // same for 0.001 as for 12345.
    for (const float z : {1e-3f, 0.5f, 2.0f, 12345.0f}) {
        EXPECT_NEAR(Zv::Mathf::VFastSqrtApprox(z) / std::sqrt(z), 1.0f, 0.07f) << z;
        EXPECT_NEAR(Zv::Mathf::FastSqrt(z) / std::sqrt(z), 1.0f, 0.002f) << z;
        EXPECT_NEAR(Zv::Mathf::FastInvSqrt(z) * std::sqrt(z), 1.0f, 0.002f) << z;
    }
    // Tiny input gives exactly 0, although the real root is about 0.0003.
    EXPECT_EQ(Zv::Mathf::FastSqrt(1e-7f), 0.0f);
}

TEST(StringExtension, Repeats) {
    EXPECT_EQ(Repeat("ab", 3), "ababab");
    EXPECT_EQ(Repeat("ab", -1), "");
}

// Code can mark places that should never be reached. Such a mark logs its name.
TEST(Debug, MarksInTheCodeSpeakUp) {
    engine::SetLogPrinted(false);
    engine::TakeLog();
    Zv::Debug::AnnotateCode(Zv::Debug::CodeAnnotation::UnreachableCode);
    Zv::Debug::AnnotateCode(Zv::Debug::CodeAnnotation::DuplicatedComputations);
    Zv::Debug::NotImplemented();
    std::string log;
    for (const engine::LogLine& line : engine::TakeLog()) log += line.text + ";";
    EXPECT_EQ(log, "UnreachableCode;DuplicatedComputations;Not implemented;");
}
