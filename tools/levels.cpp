#include <cstdio>
#include <exception>

#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "records/level/LevelText.h"
#include "records/level/SandboxLayoutData.h"

// Turns the levels that people write into those that the game reads, and back.

namespace {

using engine::JoinPath;

int Fail(const std::string& message) {
    std::fprintf(stderr, "%s\n", message.c_str());
    return 1;
}

// Every text of one folder becomes a level of the same name in the other, where nothing else stays. The
// menu's views go along as they are.
int Build(const std::string& texts, const std::string& levels) {
    if (!engine::CreateFolder(levels)) return Fail("Cannot make the folder " + levels);
    for (const std::string& old : engine::ListFiles(levels)) {
        const std::string source = old.ends_with(".layout") ? old.substr(0, old.rfind('.')) + ".json" : old;
        if (!engine::FileExists(JoinPath(texts, source))) engine::DeleteFile(JoinPath(levels, old));
    }
    for (const std::string& view : engine::ListFiles(texts, ".camera"))
        if (!engine::CopyFile(JoinPath(texts, view), JoinPath(levels, view)))
            return Fail("Cannot copy " + view);
    int failures = 0;
    for (const std::string& file : engine::ListFiles(texts, ".json")) {
        const std::string path = JoinPath(texts, file);
        const auto text = engine::ReadTextFile(path);
        if (!text) return Fail("Cannot read " + path);
        const auto level = LevelFromText(*text, path);
        const std::string target = JoinPath(levels, file.substr(0, file.rfind('.')) + ".layout");
        if (!level) {
            failures++;
        } else if (!engine::WriteFile(target, level->SerializeBinary())) {
            return Fail("Cannot write " + target);
        }
    }
    return failures > 0 ? 1 : 0;
}

int Show(const std::string& path) {
    const auto bytes = engine::ReadFile(path);
    if (!bytes) return Fail("Cannot read " + path);
    size_t offset = 0;
    const SandboxLayoutData level(*bytes, offset);
    const std::string text = LevelToText(level);
    const auto again = LevelFromText(text, path);
    if (!again || again->SerializeBinary() != level.SerializeBinary()) {
        return Fail(path + " holds values that no text can show");
    }
    std::fputs(text.c_str(), stdout);
    return 0;
}

}  // namespace

int main(int argc, char** argv) {
    try {
        if (argc == 3) return Build(argv[1], argv[2]);
        if (argc == 2) return Show(argv[1]);
    } catch (const std::exception& error) {
        return Fail(std::string(argv[1]) + ": " + error.what());
    }
    return Fail(
        "levels TEXTS LEVELS    writes a .layout file for every .json file of a folder\n"
        "levels FILE.layout     shows a level as text");
}
