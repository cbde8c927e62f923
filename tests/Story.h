#pragma once

#include <gtest/gtest.h>

#include <optional>

// Divides a long test into chapters:
//     Story story;
//     CHAPTER(story, "a player draws a bridge");
// A failure names its chapter. Each chapter builds on the ones before, so the test ends after the first that
// has failed: what follows would only fail for the same reason.
class Story {
  public:
    void Begin(const char* file, int line, const char* chapter) {
        m_Trace.reset();  // a trace has to end before the next one begins
        m_Trace.emplace(file, line, chapter);
    }

  private:
    std::optional<testing::ScopedTrace> m_Trace;
};

#define CHAPTER(story, title)                  \
    if (::testing::Test::HasFailure()) return; \
    (story).Begin(__FILE__, __LINE__, title)
