/*
 * Checks that a record survives writing and reading as binary, XML and JSON, and that reading the
 * wrong type, the wrong format or a missing file throws. The steps share one path and build on
 * each other: each plain write replaces the file of the format before.
 */
#include "foundation/Serialize.h"

#include <gtest/gtest.h>

#include "engine/content/FieldValues.h"
#include "engine/core/Files.h"

using namespace Common::File::Serialize;

namespace {

struct Snapshot {
    FIELDS(Snapshot)
    std::string title;
    std::vector<float> heights;
    std::map<std::string, bool> flags;
    std::vector<std::vector<int>> rows;
};

// Has none of the fields of Snapshot, so reading one as the other must fail.
struct Other {
    FIELDS(Other)
    int count = 0;
};

}  // namespace

FIELDS_OF(Snapshot, title, heights, flags, rows)
FIELDS_OF(Other, count)

TEST(Serialize, RecordsComeBackFromEveryFormat) {
    const std::string path = testing::TempDir() + "/zorvane-record";
    // Holds what formats easily lose: characters with a meaning in XML and JSON, a line break at
    // the end, infinity, an empty key and an empty row.
    const Snapshot first{"<a & \"b\"> é\n",
                         {0.1f, -1e-20f, 3, std::numeric_limits<float>::infinity()},
                         {{"x y", true}, {"", false}},
                         {{}, {1, 2}}};
    const Snapshot second{"second", {}, {}, {}};
    const auto expectFirst = [&](const Snapshot& read) {
        EXPECT_EQ(read.title, first.title);
        EXPECT_EQ(read.heights, first.heights);
        EXPECT_EQ(read.flags, first.flags);
        EXPECT_EQ(read.rows, first.rows);
    };
    WriteToBinaryFile(path, first);
    // The third argument appends, and reading still returns the first record.
    WriteToBinaryFile(path, second, true);
    expectFirst(ReadFromBinaryFile<Snapshot>(path));
    EXPECT_THROW(ReadFromBinaryFile<Other>(path), std::runtime_error);
    WriteToXmlFile(path, first);
    WriteToXmlFile(path, second, true);
    expectFirst(ReadFromXmlFile<Snapshot>(path));
    EXPECT_THROW(ReadFromXmlFile<Other>(path), std::runtime_error);
    // The file holds XML by now, so the binary reader has to refuse it.
    EXPECT_THROW(ReadFromBinaryFile<Snapshot>(path), std::runtime_error);
    for (const bool pretty : {false, true}) {
        WriteToJsonFile(path, first, false, pretty);
        expectFirst(ReadFromJsonFile<Snapshot>(path));
    }
    EXPECT_THROW(ReadFromXmlFile<Snapshot>(path), std::runtime_error);
    engine::DeleteFile(path);
    EXPECT_THROW(ReadFromJsonFile<Snapshot>(path), std::runtime_error);
    // The path was deleted above, so the folder for this file does not exist.
    EXPECT_THROW(WriteToJsonFile(path + "/missing/x", first), std::runtime_error);
}
