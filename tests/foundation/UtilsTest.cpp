/*
 * Exercises the general helpers in Utils: ids, digests, packed payloads, file operations and text
 * clean-up. The tests of files run in a fixture that gives each of them an empty folder and an
 * empty log. They check the log as well as the disk, because these helpers report failures there
 * instead of throwing. Taking the log also empties it, so the order of those calls decides which
 * lines a check sees.
 */
#include "foundation/utils/Utils.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <istream>
#include <set>

#include "engine/core/Log.h"

using namespace Utils;

namespace {

Bytes BytesOf(std::string_view text) {
    return {text.begin(), text.end()};
}

class UtilsFiles : public testing::Test {
  protected:
    // Starts by deleting what an aborted run may have left. The log is emptied last, so that lines
    // from the preparation don't count in a test.
    void SetUp() override {
        engine::SetLogPrinted(false);
        engine::DeleteFolder(m_Folder);
        ASSERT_TRUE(TryToCreateDirectory(m_Folder));
        engine::TakeLog();
    }
    void TearDown() override { engine::DeleteFolder(m_Folder); }
    std::string Path(std::string_view name) const { return engine::JoinPath(m_Folder, name); }

    // The folder lies one level deeper than needed, so that a file written to "../x" would land
    // where a test can list it.
    const std::string m_Folder = testing::TempDir() + "/zorvane-utils/inner";
};

}  // namespace

TEST(Utils, UniqueIdsAreLettersAndDigits) {
    std::set<std::string> ids;
    for (int i = 0; i < 10000; ++i) {
        const std::string id = GenerateUniqueId();
        // ASSERT stops at the first bad id instead of reporting thousands.
        ASSERT_FALSE(id.empty()) << id;
        ASSERT_LE(id.size(), 22u) << id;
        ASSERT_TRUE(std::all_of(id.begin(), id.end(), isalnum)) << id;
        ids.insert(id);
    }
    // The set drops duplicates, so its full size proves that no id came twice.
    EXPECT_EQ(ids.size(), 10000u);
}

// Letters outside of ASCII count as question marks.
TEST(Utils, Digests) {
    EXPECT_EQ(MD5HashFor("abc"), "90a2a1e4c5438f9948b1074c459f4692");
    // The end of these fills its block, or begins another one.
    EXPECT_EQ(MD5HashFor(std::string(55, 'a')), "ef1772b6dff9a122358552954ad0df65");
    // MD5 adds at least 9 bytes to the text and works in blocks of 64. 55 + 9 fills one block
    // exactly, 56 needs a second one, and after 128 the padding has a block of its own.
    EXPECT_EQ(MD5HashFor(std::string(56, 'a')), "3b0c8ac703f828b04c6c197006d17218");
    EXPECT_EQ(MD5HashFor(std::string(128, 'a')), "e510683b3f5ffe4093d021808bc6ff70");
    // The emoji counts as two question marks because it takes two units in UTF-16, which makes
    // four for three characters.
    EXPECT_EQ(MD5HashFor("é€😀"), MD5HashFor("????"));
    // Upper and lower case digits are equal, but a hash that lacks its last digit doesn't match.
    EXPECT_TRUE(VerifyMD5Hash(BytesOf("abc"), "900150983CD24FB0D6963F7D28E17F72"));
    EXPECT_FALSE(MD5HashesMatch("90a2a1e4c5438f9948b1074c459f4692", "90a2a1e4c5438f9948b1074c459f469"));
}

TEST(Utils, PayloadsComeBackAndBadOnesAreRefused) {
    for (const size_t size : {0u, 1u, 1000000u}) {
        Bytes payload(size);
        for (size_t i = 0; i < size; ++i) payload[i] = static_cast<uint8_t>(i * i >> 7);
        // An empty payload must survive too. Its packed form isn't empty, whereas unpacking no
        // bytes at all is an error, as checked below.
        EXPECT_EQ(UnZipPayload(ZipPayload(payload)), payload);
    }
    Bytes cut = ZipPayload(BytesOf("a layout"));
    // Takes a byte from the trailer of the gzip data, so the content is whole but its closing
    // checksum and length are not.
    cut.pop_back();
    // Unpacked, this file would be larger than 64 MB.
    const Bytes bomb = ZipPayload(Bytes((64 << 20) + 1));
    for (const Bytes& bad : {Bytes(), BytesOf("no gzip"), cut, bomb})
        EXPECT_THROW(UnZipPayload(bad), std::runtime_error);
}

// Names that lead out of the folder are refused.
TEST_F(UtilsFiles, WritesReplaceWholeFilesAndStayInTheirFolder) {
    // The first text is longer than the second, so a write that didn't shorten the file would
    // leave a rest of it behind.
    EXPECT_TRUE(WriteBytes(m_Folder, "slot", BytesOf("old and long")));
    EXPECT_TRUE(WriteBytesWithBackup(m_Folder, "slot", BytesOf("new")));
    EXPECT_EQ(engine::ReadTextFile(Path("slot")), "new");
    EXPECT_EQ(engine::ReadTextFile(Path("slot.backup")), "old and long");
    EXPECT_TRUE(engine::TakeLog().empty());

    // The backslash is refused as well, although Linux allows it in a file name.
    for (const std::string name : {"../x", "a/b", "..", "", "a\\b"})
        EXPECT_FALSE(WriteBytes(m_Folder, name, BytesOf("x"))) << name;
    EXPECT_FALSE(WriteBytes(Path("missing/file"), BytesOf("x")));
    // Listing from the parent folder shows that none of the refused names has left a file, inside
    // or outside.
    EXPECT_EQ(engine::ListFilesRecursive(Path("..")),
              (std::vector<std::string>{"inner/slot", "inner/slot.backup"}));
    const auto log = engine::TakeLog();
    // Five refused names and one missing folder make six lines, the last of which belongs to the
    // folder.
    ASSERT_EQ(log.size(), 6u);
    EXPECT_EQ(log[5].text, "Exception in WriteBytesSimple: No such file or directory");
}

// The second file must survive, and missing files are no error.
TEST_F(UtilsFiles, MovingNeverReplacesAFile) {
    // Each file contains its own name, so the content tells later which of them is at a path.
    for (const std::string name : {"a", "b"}) engine::WriteTextFile(Path(name), name);
    SafeCopyAndDelete(Path("a"), Path("b"));
    SafeCopyAndDelete(Path("missing"), Path("c"));
    DeleteFile(Path("missing"));
    EXPECT_EQ(GetLastModifiedDateTimeUtc(Path("missing")), 0);
    // SafeCopyAndDelete leaves an existing target alone without a word, while RenameFile below
    // logs its refusal.
    EXPECT_TRUE(engine::TakeLog().empty());
    RenameFile(Path("a"), Path("b"));
    EXPECT_EQ(engine::TakeLog().size(), 1u);
    EXPECT_EQ(engine::ReadTextFile(Path("b")), "b");

    SafeCopyAndDelete(Path("a"), Path("c"));
    EXPECT_EQ(engine::TakeLog().at(0).text, "SafeCopyAndDelete '" + Path("a") + "' to '" + Path("c") + "'");
    EXPECT_FALSE(FileExists(Path("a")));
    std::string text;
    *OpenStream(Path("c")) >> text;
    EXPECT_EQ(text, "a");
    EXPECT_FALSE(OpenStream(Path("a")));
    EXPECT_TRUE(DirectoryExists(m_Folder));

    // The name is longer than the system accepts, which is a different error from a missing file:
    // the answer is still false, but with a warning.
    EXPECT_FALSE(FileExists(std::string(5000, 'x')));
    EXPECT_EQ(engine::TakeLog().at(0).level, engine::LogLevel::Warning);
}

TEST(Utils, Texts) {
    EXPECT_EQ(StripFirstWord("one two three"), "two three");
    // A single word stays as it is instead of becoming empty.
    EXPECT_EQ(StripFirstWord("one"), "one");
    EXPECT_EQ(Trim("\u3000 one two\u00A0\n"), "one two");
    EXPECT_EQ(Trim(" \u2003"), "");
    EXPECT_EQ(GetFirstWord("one two"), "one");
    EXPECT_EQ(CleanInput("Ab-1_ é/.!\n"), "Ab-1_é");
    // The underscores still tell where the capitals were once case is ignored.
    EXPECT_EQ(GenerateCaseInsenstiveString("AbC"), "_Ab_C");
    EXPECT_EQ(RemoveInvalidCharsFromFilename("a<b>c:d\"e/f\\g|h?i*j.k"), "abcdefghij.k");
    // A path keeps its colon and slashes but loses dots, the reverse of what happens to a file
    // name above.
    EXPECT_EQ(RemoveInvalidCharsFromPath("C:/a.b;c=[d]"), "C:/abcd");
    EXPECT_EQ(GenerateRandomString(40).size(), 40u);

    // The explicit length of 5 is needed because the text ends in a zero byte: two bytes for é,
    // two letters and the zero. A pair of surrogates becomes one character, and a lone backslash
    // at the end is dropped.
    const std::pair<std::string, std::string> escapes[] = {
        {R"(plain é)", "plain é"}, {R"(\u00e9\x41\101\0)", std::string("éAA\0", 5)},
        {R"(\ud83d\ude00)", "😀"},  {R"(\"\/\\\n\cA)", "\"/\\\n\x01"},
        {R"(end\)", "end"},
    };
    for (const auto& [escaped, text] : escapes) EXPECT_EQ(DecodeFromUtf8(escaped), text) << escaped;
    for (const std::string bad : {R"(\q)", R"(\u12)", R"(\x4)"})
        EXPECT_THROW(DecodeFromUtf8(bad), std::invalid_argument) << bad;
}
