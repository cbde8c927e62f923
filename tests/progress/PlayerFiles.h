#pragma once

#include <gtest/gtest.h>
#include <sys/resource.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <string>

#include "engine/core/Files.h"
#include "engine/core/Log.h"

// Reads, writes and damages files in the player's folder.
namespace PlayerFiles {

inline std::string Read(const std::string& file) {
    return engine::ReadTextFile(engine::PersistentPath(file)).value_or("missing");
}

inline void Write(const std::string& file, const std::string& text) {
    const std::string path = engine::PersistentPath(file);
    engine::CreateFolder(path.substr(0, path.rfind('/')));
    engine::WriteTextFile(path, text);
}

inline std::string TakeLogText() {
    std::string text;
    for (const engine::LogLine& line : engine::TakeLog()) text += line.text + "\n";
    return text;
}

// As long as this object exists, writing a file fails after 8 bytes, as on a full disk.
class FullDisk {
  public:
    FullDisk() {
        engine::SetLogPrinted(false);
        // The limit would otherwise end the process.
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &m_Before);
        const rlimit full{8, m_Before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &m_Before); }

  private:
    rlimit m_Before{};
};

// As long as this object exists, the game may not read this file.
class UnreadableFile {
  public:
    explicit UnreadableFile(const std::string& file) : m_Path(engine::PersistentPath(file)) {
        using std::filesystem::perms;
        permissions(m_Path, perms::none);
        if (geteuid() != 0) return;  // root can read any file, so the process becomes another user
        for (auto folder = m_Path.parent_path(); folder.native().size() >= testing::TempDir().size() - 1;
             folder = folder.parent_path())
            permissions(folder, perms::all);
        constexpr uid_t Nobody = 65534;
        EXPECT_EQ(seteuid(Nobody), 0);
    }
    ~UnreadableFile() {
        EXPECT_EQ(seteuid(getuid()), 0);
        permissions(m_Path, std::filesystem::perms::owner_all);
    }

  private:
    const std::filesystem::path m_Path;
};

}  // namespace PlayerFiles
