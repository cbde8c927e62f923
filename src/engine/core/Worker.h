#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace engine {

// A thread for work that would hold up a frame. Jobs are done in the order in which they came, and must touch
// neither the scene nor the log.
class Worker {
  public:
    Worker();
    ~Worker();  // waits until all are done

    void Add(std::function<void()> job);

  private:
    std::function<void()> WaitForJob();  // none when it is time to go

    std::mutex m_Mutex;
    std::condition_variable m_HasNews;
    std::deque<std::function<void()>> m_Jobs;
    bool m_IsLeaving = false;
    std::thread m_Thread;  // last, because it uses all the others from its start
};

}  // namespace engine
