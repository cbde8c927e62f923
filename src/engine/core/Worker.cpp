/*
 * One thread takes jobs from a queue that the mutex guards, and runs them without holding it, so
 * Add() never waits for a job to finish.
 */
#include "engine/core/Worker.h"

namespace engine {

Worker::Worker()
    : m_Thread([this] {
          while (const std::function<void()> job = WaitForJob()) job();
      }) {}

Worker::~Worker() {
    {
        std::lock_guard lock(m_Mutex);
        m_IsStopping = true;
    }
    m_WakeUp.notify_one();
    m_Thread.join();
}

void Worker::Add(std::function<void()> job) {
    {
        std::lock_guard lock(m_Mutex);
        m_Jobs.push_back(std::move(job));
    }
    m_WakeUp.notify_one();
}

std::function<void()> Worker::WaitForJob() {
    std::unique_lock lock(m_Mutex);
    m_WakeUp.wait(lock, [this] { return m_IsStopping || !m_Jobs.empty(); });
    // Stopping alone doesn't end the thread: jobs still queued are handed out first.
    if (m_Jobs.empty()) return nullptr;
    std::function<void()> job = std::move(m_Jobs.front());
    m_Jobs.pop_front();
    return job;
}

}  // namespace engine
