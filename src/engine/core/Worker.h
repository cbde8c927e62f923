#pragma once

#include <condition_variable>
#include <deque>
#include <functional>
#include <future>
#include <memory>
#include <mutex>
#include <thread>
#include <type_traits>
#include <utility>

namespace engine {

// A thread for work that would delay a frame. Jobs run in the order in which they were added. They must not
// use the scene, which belongs to the main thread, nor the log, which may no longer exist when the last jobs
// run at the end of the program.
class Worker {
  public:
    Worker();
    ~Worker();  // waits until all jobs are done

    void Add(std::function<void()> job);
    // Like Add, but returns a future for the job's result.
    template <class Job>
    auto Run(Job job) {
        const auto task = std::make_shared<std::packaged_task<std::invoke_result_t<Job&>()>>(std::move(job));
        auto result = task->get_future();
        Add([task] { (*task)(); });
        return result;
    }

  private:
    std::function<void()> WaitForJob();  // returns null when the thread should end

    std::mutex m_Mutex;
    std::condition_variable m_WakeUp;
    std::deque<std::function<void()>> m_Jobs;
    bool m_IsStopping = false;
    std::thread m_Thread;  // declared last, because the thread uses all other members as soon as it starts
};

}  // namespace engine
