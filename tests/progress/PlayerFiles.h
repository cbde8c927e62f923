#pragma once

#include <sys/resource.h>

#include <csignal>
#include <string>

#include "engine/core/Files.h"
#include "engine/core/Log.h"

// For tests of what lies in the player's folder.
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

// While it lives, every file breaks off after a few bytes.
class FullDisk {
  public:
    FullDisk() {
        engine::SetLogPrinted(false);
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &m_Before);
        const rlimit full{8, m_Before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &m_Before); }

  private:
    rlimit m_Before{};
};

}  // namespace PlayerFiles
