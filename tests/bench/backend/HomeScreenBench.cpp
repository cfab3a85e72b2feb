/*
 * Measures the backend from a client's side and at its database: the fourteen requests of a home
 * screen, sent together with or without a crowd of other clients, and a single commit. The crowd's
 * threads and the measured players share one server, which is made first and goes last. The same
 * program becomes the backend itself when its first argument is "serve"; otherwise it runs the
 * benchmarks.
 */
#include <benchmark/benchmark.h>

#include <atomic>
#include <string_view>
#include <thread>

#include <unistd.h>

#include "backend/Database.h"
#include "backend/Program.h"

// The players of the tests.
#include "backend/Players.cpp"

using namespace Zuvo;
using namespace Zuvo::Backend::Testing;
using namespace std::chrono_literals;

namespace
{

/// People who read and write some twenty times a second each.
class Crowd
{
public:
    Crowd(const Server& server, int size)
    {
        // The threads start in the body, when the members they use are already made. They hold the
        // server by reference, so it must outlive the crowd.
        for (int i = 0; i < size; ++i)
            _threads.emplace_back(
                [this, &server, i]
                {
                    Player player(server);
                    // Ten rounds make two writes, two feeds, three games and three friends: for n
                    // = 2, 3, 4 the parity of n picks friends, games, friends.
                    for (int n = 0; !_over; ++n)
                    {
                        if (n % 5 == 0)
                            player.Patch("/v1/me/profile", {{"bio", "Today " + std::to_string(n)}});
                        else if (n % 5 == 1)
                            player.Get("/v1/feed?filter=public");
                        else
                            player.Get(n % 2 ? "/v1/catalog/games" : "/v1/friends");
                        ++Requests;
                        // Pauses run from 40 to 59 ms by thread, so that the threads drift apart
                        // instead of asking in step.
                        std::this_thread::sleep_for(std::chrono::milliseconds(40 + i % 20));
                    }
                });
    }
    ~Crowd()
    {
        // Without the flag the loops never end and join would wait forever.
        _over = true;
        for (std::thread& thread : _threads)
            thread.join();
    }

    std::atomic<int> Requests = 0;

private:
    std::atomic<bool> _over = false;
    std::vector<std::thread> _threads;
};

/// From the first request of the home screen to the last answer. Wanted: below 50 ms at its worst.
void HomeScreen(benchmark::State& state)
{
    const Server server;
    std::vector<std::unique_ptr<Player>> players;
    for (int i = 0; i < 20; ++i)
        players.push_back(std::make_unique<Player>(server));
    size_t turn = 0;
    Crowd crowd(server, static_cast<int>(state.range(0)));
    // The crowd gets a second to start; what it did until then is not counted.
    std::this_thread::sleep_for(1s);
    double worst = 0.0;
    crowd.Requests = 0;
    const auto begun = std::chrono::steady_clock::now();
    for (auto _ : state)
    {
        const Player& player = *players[++turn % players.size()];    // One alone would meet the limit on its rate.
        const auto start = std::chrono::steady_clock::now();
        std::vector<std::future<Answer>> answers;
        for (const char* path :
             {"/v1/me", "/v1/me/progress", "/v1/catalog/games", "/v1/friends", "/v1/friends/requests", "/v1/parties/current",
              "/v1/parties/invites", "/v1/inbox?limit=30", "/v1/clans/mine", "/v1/sessions/current", "/v1/store",
              "/v1/survival/camp", "/v1/quillnap/farm", "/v1/feed?filter=public"})
            answers.push_back(player.Begin("GET", path));
        // The clock stops after the slowest answer, since get waits for each in turn.
        for (auto& answer : answers)
            if (answer.get().Status != 200)
                state.SkipWithError("A request was refused");
        const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
        worst = std::max(worst, seconds);
        state.SetIterationTime(seconds);
        std::this_thread::sleep_for(10ms);
    }
    state.counters["worst_ms"] = worst * 1000.0;
    state.counters["others_per_s"] = crowd.Requests / std::chrono::duration<double>(std::chrono::steady_clock::now() - begun).count();
}
BENCHMARK(HomeScreen)->Arg(0)->Arg(50)->Iterations(300)->UseManualTime()->Unit(benchmark::kMillisecond);

/// One commit, which all requests share that wait at the time: forced to the disk as the backend does it (1), and left to the
/// system to write when it likes (0).
void Commit(benchmark::State& state)
{
    const auto folder = std::filesystem::temp_directory_path() / ("zuvo-commit-" + std::to_string(::getpid()));
    std::filesystem::create_directories(folder);
    {
        // The inner block closes the database before its folder is removed.
        Backend::Database db(folder / "data.db");
        if (state.range(0) == 0)
            db.Run("PRAGMA synchronous=NORMAL");
        int day = 0;
        for (auto _ : state)
            db.Run("INSERT INTO daily VALUES ('somebody', ?, 'coins', 1)", ++day);
    }
    std::filesystem::remove_all(folder);
}
// Real time, since waiting for the disk uses no CPU time.
BENCHMARK(Commit)->Arg(0)->Arg(1)->UseRealTime()->Unit(benchmark::kMicrosecond);

}

int main(int count, char** words)
{
    // The word takes the place of the program's name in what the backend gets.
    if (count > 1 && std::string_view(words[1]) == "serve")
        return Zuvo::Backend::RunProgram(count - 1, words + 1);
    benchmark::Initialize(&count, words);
    benchmark::RunSpecifiedBenchmarks();
}
