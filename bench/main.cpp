/*
 * Compares the time of one physics step with that of Box2D, and the edge solver alone with a plain
 * loop, on bridges of one, three and ten floors. The benchmark functions build their own bridges
 * and pass faults on through the benchmark state. Table collects the runs under a key of name and
 * argument, while main repeats whole rounds until the best times settle. Print then reads the
 * results back by the same keys. A single fault ends the rounds, suppresses the table and makes
 * the exit code 1.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdio>
#include <cstring>
#include <map>

#include "bench/Box2dBridge.h"
#include "bench/OurBridge.h"
#include "bench/PlainEdgeLoop.h"
#include "physics/solver/EdgeSchedule.h"
#include "physics/solver/Solver.h"
#include "physics/world/World.h"
#include "tests/AllocationCount.h"

using Kelo::Physics::Solver::EdgeSchedule;
using Kelo::Physics::Solver::SolverEdge;
using Kelo::Physics::Solver::SolverNode;

namespace {

constexpr float StepTime = 1.0f / 60.0f;
constexpr int StepsToRest = 300;  // then the bridge no longer swings
constexpr float MaxSag = 0.05f;   // in metres

// Called after the timed loop, so its own work isn't measured. A fault that the bridge found
// itself takes precedence over the sag.
void Report(benchmark::State& state, std::string fault, float sag) {
    // Written as a negation so that a sag of NaN fails too.
    if (fault.empty() && !(sag < MaxSag)) fault = "the deck sags by " + std::to_string(sag) + " m";
    if (!fault.empty()) state.SkipWithError(fault.c_str());
    state.counters["sag"] = sag;
}

void Ours(benchmark::State& state) {
    OurBridge bridge(static_cast<int>(state.range(0)));
    bridge.Step(StepsToRest);
    const size_t allocations = AllocationCount();
    for (auto _ : state) bridge.Step();
    // Read before the arguments of Report are built, as a fault text may itself allocate.
    const bool hasAllocated = AllocationCount() != allocations;
    Report(state, hasAllocated ? "a step allocates memory" : bridge.Fault(), bridge.Sag());
}

void Box2d(benchmark::State& state) {
    Box2dBridge bridge(static_cast<int>(state.range(0)));
    for (int i = 0; i < StepsToRest; i++) bridge.Step();
    for (auto _ : state) bridge.Step();
    Report(state, bridge.Fault(), bridge.Sag());
}

// A car drives over the bridge from one end to the other.
void Car(benchmark::State& state) {
    OurBridge bridge(1);
    bridge.AddCar();
    for (auto _ : state) bridge.Step();
    // A sag of 0 passes the limit in Report, so only Fault() can fail this run.
    Report(state, bridge.Fault(), 0.0f);
}

// The edges and nodes of a bridge at rest, for timing the solver without the world around it.
struct Members {
    // Copies, since the bridge they come from is gone when the constructor ends.
    std::vector<SolverEdge> edges;
    std::vector<SolverNode> nodes;
    Kelo::Physics::SolverSettings settings;
    // Outlives each call of Solve, which gets its address every time.
    EdgeSchedule schedule;

    explicit Members(int numFloors) {
        OurBridge bridge(numFloors);
        bridge.Step(StepsToRest);
        const KeloPhysics::World& world = bridge.World();
        edges = world.solverEdges;
        nodes.assign(world.solverNodesAL.begin(), world.solverNodesAL.end());
        settings = world.settings;
    }
    void SolveAsWritten() { RunPlainEdgeLoop(edges, nodes, settings); }
    void Solve() {
        // Everything but nodes and edges stays empty, so that the work matches that of the plain
        // loop.
        Kelo::Physics::Solver::Solve({.nodes = nodes,
                                      .edges = edges,
                                      .motions = {},
                                      .segments = {},
                                      .dynamicAnchors = {},
                                      .joints = {},
                                      .collisions = {},
                                      .settings = settings,
                                      .schedule = &schedule});
    }
    bool HasSameBits(const Members& other) const {
        const auto isSameEdge = [](const SolverEdge& a, const SolverEdge& b) {
            // Reads three floats from this field onwards, so it depends on the order of the
            // members in SolverEdge.
            return std::memcmp(&a.sumFullImpulsesInFrame, &b.sumFullImpulsesInFrame, 3 * sizeof(float)) == 0;
        };
        // Both sides must come from the same number of floors, as only the sizes of this one are
        // used. Bits are stricter than ==: 0.0 and -0.0 differ.
        return std::memcmp(nodes.data(), other.nodes.data(), nodes.size() * sizeof(SolverNode)) == 0 &&
               std::equal(edges.begin(), edges.end(), other.edges.begin(), isSameEdge);
    }
};

void EdgesAsWritten(benchmark::State& state) {
    Members members(static_cast<int>(state.range(0)));
    for (auto _ : state) members.SolveAsWritten();
}

void Edges(benchmark::State& state) {
    const auto numFloors = static_cast<int>(state.range(0));
    Members members(numFloors);
    for (auto _ : state) members.Solve();

    // A fresh pair, because the library chooses how many steps the timed one makes. These two
    // start alike and make exactly 100 each.
    Members ours(numFloors), plain(numFloors);
    for (int i = 0; i < 100; i++) ours.Solve(), plain.SolveAsWritten();
    if (!ours.HasSameBits(plain)) state.SkipWithError("the edge solver differs from the plain loop");
}

// Keeps the best time of all rounds, as other programs on the machine can only add time.
class Table : public benchmark::BenchmarkReporter {
  public:
    // Returning false would keep the benchmarks from running.
    bool ReportContext(const Context&) override { return true; }
    void ReportRuns(const std::vector<Run>& runs) override {
        for (const Run& run : runs) {
            // Leaves out aggregates such as means.
            if (run.run_type != Run::RT_Iteration) continue;
            // "Ours" with the argument 10 becomes "Ours10"; the car has no argument and stays
            // "Car".
            const std::string name = run.run_name.function_name + run.run_name.args;
            if (run.error_occurred) m_Faults[name] = run.error_message;
            const double seconds = run.cpu_accumulated_time / static_cast<double>(run.iterations);
            const auto [best, isNew] = m_Seconds.emplace(name, seconds);
            // Only a gain of more than 0.5 % counts: after 100 us, 99.7 is kept as the best but
            // doesn't prolong the rounds, while 99.4 does. The value is -1 because HasConverged
            // adds one at the end of the round, which gives 0.
            if (isNew || seconds < 0.995 * best->second) m_RoundsWithoutGain = -1;
            best->second = std::min(best->second, seconds);
            if (const auto sag = run.counters.find("sag"); sag != run.counters.end())
                m_Sags[name] = sag->second;
        }
    }
    // True once ten rounds in a row have brought no better time, or when a measurement is worthless.
    bool HasConverged() { return !m_Faults.empty() || ++m_RoundsWithoutGain == 10; }
    bool Print() const {
        for (const auto& [name, fault] : m_Faults)
            std::fprintf(stderr, "%s: %s\n", name.c_str(), fault.c_str());
        if (!m_Faults.empty()) return false;

        std::printf("          step, per edge   Box2D   ratio   edges alone, as written   sag, Box2D\n");
        // These floors must be among those that main registers, or at() throws for the missing
        // key.
        for (int floors : {1, 3, 10}) {
            const std::string key = std::to_string(floors);
            const size_t numEdges = Truss(floors).members.size();
            const double step = Microseconds("Ours" + key), box2d = Microseconds("Box2d" + key);
            std::printf("%5zu %6.1f us %5.1f ns %5.0f us %6.1fx %10.1f us %9.1f us %5.1f %5.1f mm\n",
                        numEdges, step, step * 1e3 / static_cast<double>(numEdges), box2d, box2d / step,
                        Microseconds("Edges" + key), Microseconds("EdgesAsWritten" + key),
                        m_Sags.at("Ours" + key) * 1e3, m_Sags.at("Box2d" + key) * 1e3);
        }
        std::printf("With a car: %.1f us\n", Microseconds("Car"));
        // A step stands for 16667 us of game time, so one that takes 100 us would print 167.
        std::printf("%zu edges: %.1f times Box2D, %.0f times real time with a car\n", Truss(1).members.size(),
                    Microseconds("Box2d1") / Microseconds("Ours1"), StepTime * 1e6 / Microseconds("Car"));
        return true;
    }

  private:
    double Microseconds(const std::string& name) const { return m_Seconds.at(name) * 1e6; }

    std::map<std::string, double> m_Seconds, m_Sags;
    std::map<std::string, std::string> m_Faults;
    int m_RoundsWithoutGain = 0;
};

}  // namespace

int main() {
    const auto add = [](const char* name, void (*function)(benchmark::State&)) {
        return benchmark::RegisterBenchmark(name, function);
    };
    for (const int floors : {1, 3, 10}) {
        add("Ours", Ours)->Arg(floors)->MinTime(0.02);
        add("Box2d", Box2d)->Arg(floors)->MinTime(0.02);
        add("Edges", Edges)->Arg(floors)->MinTime(0.02);
        add("EdgesAsWritten", EdgesAsWritten)->Arg(floors)->MinTime(0.02);
    }
    // 26 seconds at 60 steps each. The count is fixed so that every round times the same whole
    // drive, not as many steps as fit a time.
    constexpr int StepsToCross = 1560;
    add("Car", Car)->Iterations(StepsToCross);
    // The benchmarks take turns, as the machine may be busy now and idle a moment later.
    Table table;
    do benchmark::RunSpecifiedBenchmarks(&table);
    while (!table.HasConverged());
    return table.Print() ? 0 : 1;
}
