#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>

#include "engine/Files.h"

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    // Tests run side by side, each in a process and a folder of its own.
    std::string folder = testing::TempDir() + "/zorvane-XXXXXX";
    if (!mkdtemp(folder.data())) return EXIT_FAILURE;
    setenv("TEST_TMPDIR", (folder + "/").c_str(), 1);
    engine::SetPersistentFolder(folder + "/player");
    const int result = RUN_ALL_TESTS();
    engine::DeleteFolder(folder);
    return result;
}
