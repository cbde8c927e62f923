#pragma once

#include <string>

// The version of the game and the number of the build, which is read from a file.
class Version {
  public:
    static constexpr const char* VERSION_FILENAME = "version.txt";
    static constexpr const char* APPLICATION_VERSION = "2.0";

    static inline std::string m_DisplayName;
    static inline int m_BuildNumber = 0;  // 0 if unknown

    static void Init();
};
