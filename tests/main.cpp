#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>

#include "engine/core/Files.h"
#include "engine/core/Log.h"

namespace {

// Fails each test that logs an error. A test that expects one removes it from the log with engine::TakeLog.
class FailOnLoggedErrors : public testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override {
        for (const engine::LogLine& line : engine::TakeLog())
            if (line.level == engine::LogLevel::Error) ADD_FAILURE() << "An error was logged: " << line.text;
    }
};

}  // namespace

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new FailOnLoggedErrors);
    // Tests run in parallel, each in a process and a folder of its own.
    std::string folder = testing::TempDir() + "/zorvane-XXXXXX";
    if (!mkdtemp(folder.data())) return EXIT_FAILURE;
    setenv("TEST_TMPDIR", (folder + "/").c_str(), 1);
    engine::SetPersistentFolder(folder + "/player");
    // Sends all requests to a proxy that doesn't exist, so that no test can reach the network or waits for
    // it, whatever address a damaged answer contains.
    for (const char* proxy : {"http_proxy", "https_proxy"}) setenv(proxy, "http://127.0.0.1:9", 1);
    const int result = RUN_ALL_TESTS();
    engine::DeleteFolder(folder);
    return result;
}
