#pragma once

#include <algorithm>
#include <array>
#include <coroutine>
#include <cstring>
#include <deque>
#include <exception>
#include <functional>
#include <string>
#include <utility>

#include "games/gloamforge/logic/stage/CraftStage.h"
#include "games/gloamforge/logic/stage/shared/Waking.h"

/// Players who play a stage by its rules alone: they walk at walking speed, dig their way with the tools they have, strike what
/// comes near, and ask for everything that a phone would ask for.
namespace Zuvo::Games::Gloamforge::Logic
{

/// What one player does, written down as one goes: `co_await` hands the stage on to its next step.
class [[nodiscard]] Job
{
public:
    struct promise_type
    {
        std::coroutine_handle<> Caller = std::noop_coroutine();
        std::exception_ptr Failed;

        Job get_return_object() { return Job(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        auto final_suspend() noexcept
        {
            struct Back
            {
                bool await_ready() noexcept { return false; }
                std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> done) noexcept
                {
                    return done.promise().Caller;
                }
                void await_resume() noexcept {}
            };
            return Back{};
        }
        void return_void() {}
        void unhandled_exception() { Failed = std::current_exception(); }
    };

    explicit Job(std::coroutine_handle<promise_type> h) : _handle(h) {}
    Job(Job&& other) noexcept : _handle(std::exchange(other._handle, {})) {}
    ~Job()
    {
        if (_handle)
            _handle.destroy();
    }

    bool await_ready() const { return false; }
    std::coroutine_handle<> await_suspend(std::coroutine_handle<> caller)
    {
        _handle.promise().Caller = caller;
        return _handle;
    }
    void await_resume() const { Check(); }

    void Begin() const { _handle.resume(); }
    bool Done() const { return _handle.done(); }
    void Check() const
    {
        if (_handle.promise().Failed)
            std::rethrow_exception(_handle.promise().Failed);
    }

private:
    std::coroutine_handle<promise_type> _handle;
};

class StageBot
{
public:
    static constexpr float WalkSpeed = 4.3f;

    StageBot(CraftStage& stage, const std::string& id) : Stage(stage), Me(stage.AddPlayer(id)) {}
    StageBot(const StageBot&) = delete;

    CraftStage& Stage;
    CraftPlayer& Me;
    bool Fights = true;
    std::vector<Cell> Tried;
    std::coroutine_handle<> Next;

    /// Suspends until the next step.
    struct Step
    {
        StageBot& Bot;
        bool await_ready() const { return false; }
        void await_suspend(std::coroutine_handle<> h) const { Bot.Next = h; }
        void await_resume() const {}
    };
    Step NextStep() { return {*this}; }

    Job Wait(float seconds)
    {
        for (const float until = Stage.Time + seconds; Stage.Time < until;)
            co_await NextStep();
    }
    Job WaitFor(std::function<bool()> what)
    {
        while (!what() && Stage.Running())
            co_await NextStep();
    }

    void LookAt(const Vec3& at)
    {
        const Vec3 way = at - Me.Eye();
        Me.Yaw = HeadingOf(way);
        Me.Pitch = -std::atan2(way.y, std::hypot(way.x, way.z)) * RadToDeg;
    }

    /// Breaks one cell in sight, however long that takes; later answers are left to the caller to see in the grid.
    Job Break(Cell c)
    {
        LookAt(c.Center());
        if (Stage.Hands.StartMine(Me.Id, c) != ActionResult::Ok)
        {
            co_await NextStep();
            co_return;
        }
        ActionResult done = ActionResult::TooSoon;
        while (done == ActionResult::TooSoon)
        {
            co_await NextStep();
            done = Stage.Hands.Break(Me.Id, c);
        }
    }

    /// Walks, digging where it must, to within `near` cells. False ends: down, or no way.
    Job Go(Cell goal, float near, bool* arrived = nullptr)
    {
        const ToolTier tool = Tools::Pickaxe(Me.Items);
        VoxelPath::Options route{.MaxNodes = 20000, .Near = near, .HeuristicWeight = 1.5f};
        route.Avoid = [&](const Cell& c) { return Bodies::LavaIn(Stage.World(), c.Offset(0, -1, 0), 3); };
        route.DigSeconds = [&](Block b) {
            return tool < CraftReach::TierToBreak(&Stage.Spec, b) ? -1.0f : 1.5f * Blocks::BreakSeconds(b, tool);
        };
        route.Keep = [&](const Cell& c) { return Stage.World().Get(c) == Block::CrystalOre; };
        const auto way = VoxelPath::Find(Stage.World(), Bodies::StandCellOf(Me.Position), goal, route);
        if (arrived)
            *arrived = false;
        if (!way)
        {
            co_await NextStep();
            co_return;
        }
        for (const PathStep& step : *way)
        {
            for (const Cell& c : step.Break)
                while (Stage.World().IsSolid(c) && Me.Alive() && Stage.Running())
                    co_await Break(c);
            const Vec3 feet = step.To.Feet();
            while (Me.Alive() && Stage.Running())
            {
                const Vec3 way = Flat::OnGround(feet - Me.Position);
                const float distance = glm::length(way), pace = WalkSpeed * 0.1f;
                Me.Yaw = distance > 0.01f ? HeadingOf(way) : Me.Yaw;
                Me.Position = distance <= pace ? feet : Vec3(Me.Position.x, feet.y, Me.Position.z) + way / distance * pace;
                co_await NextStep();
                if (distance <= pace)
                    break;
            }
            if (!Me.Alive())
                co_return;
        }
        if (arrived)
            *arrived = true;
    }

    /// Goes to a cell and breaks it with all that hides it. What it can't get at it leaves alone from then on.
    Job Mine(Cell c)
    {
        const Block wanted = Stage.World().Get(c);
        Tried.push_back(c);
        for (int tries = 0; tries < 12 && Stage.World().Get(c) == wanted && Me.Alive() && Stage.Running(); ++tries)
        {
            if (glm::distance(Me.Eye(), c.Center()) > CraftReach::Reach - 0.5f)
                co_await Go(c, 2.0f);
            const auto first = Stage.World().Raycast(Me.Eye(), c.Center() - Me.Eye(), CraftReach::Reach, false);
            co_await Break(first && !CraftReach::VisibleFrom(Stage.World(), Me.Eye(), c) ? first->Cell : c);
        }
    }

    /// The nearest cell of a kind that is not under the beacon's own plateau.
    std::optional<Cell> NearestOf(std::function<bool(const Cell&, Block)> fits, int reach = 60) const
    {
        const VoxelGrid& world = Stage.World();
        const Cell at = Cell::Of(Me.Position);
        std::optional<Cell> best;
        float bestDistance = 1e9f;
        for (int y = 1; y < world.SizeY(); ++y)
            for (int z = std::max(0, at.Z - reach); z < std::min(world.SizeZ(), at.Z + reach); ++z)
                for (int x = std::max(0, at.X - reach); x < std::min(world.SizeX(), at.X + reach); ++x)
                {
                    const Cell c{x, y, z};
                    const float distance =
                        glm::distance(c.Center(), Me.Position) + 4.0f * std::abs(static_cast<float>(y - at.Y));
                    if (distance >= bestDistance || !fits(c, world.Get(c)) ||
                        std::find(Tried.begin(), Tried.end(), c) != Tried.end())
                        continue;
                    best = c;
                    bestDistance = distance;
                }
        return best;
    }

    Job Gather(Block wanted, Item item, int count)
    {
        while (Me.Items.Count(item) < count && Stage.Running())
        {
            const auto c = NearestOf([&](const Cell&, Block b) { return b == wanted; });
            if (!c)
                co_return;
            co_await Mine(*c);
        }
    }

    Job Craft(Recipe r, int times = 1)
    {
        for (int i = 0; i < times; ++i)
        {
            LastAnswer = Stage.Crafting.Craft(Me.Id, r);
            co_await NextStep();
        }
    }

    /// Makes sure that a table or a furnace is at hand, if need be from its own pack.
    Job Reach(Station station)
    {
        const bool furnace = station == Station::Furnace;
        while (Stage.Running() && !CraftReach::IsAtHand(Stage.World(), Me.Position, station))
        {
            if (!Me.Items.Has(furnace ? Item::Furnace : Item::CraftingTable))
            {
                if (furnace)
                {
                    co_await Gather(Block::Stone, Item::Stone, 8);
                    co_await Reach(Station::Table);
                }
                co_await Craft(furnace ? Recipe::Furnace : Recipe::CraftingTable);
            }
            co_await Put(furnace ? Item::Furnace : Item::CraftingTable);
        }
    }

    /// From bare hands to the pickaxe that the stage's crystals need.
    Job GetReady()
    {
        const ToolTier needed = Stage.Spec.CrystalTier;
        co_await Gather(Block::Log, Item::Log, 12);
        co_await Craft(Recipe::Planks, 7);
        co_await Craft(Recipe::Sticks, 2);
        co_await Reach(Station::Table);
        co_await Craft(Recipe::WoodPickaxe);
        if (needed == ToolTier::Wood)
            co_return;
        co_await Gather(Block::Stone, Item::Stone, 11);
        co_await Reach(Station::Table);
        co_await Craft(Recipe::StonePickaxe);
        if (needed == ToolTier::Stone)
            co_return;
        co_await Gather(Block::IronOre, Item::IronOre, 3);
        co_await Reach(Station::Furnace);
        Stage.Crafting.Smelt(Me.Id, Recipe::SmeltIron, 3);
        co_await WaitFor([&] { return Me.SmeltLeft == 0; });
        co_await Craft(Recipe::Sticks);
        co_await Reach(Station::Table);
        co_await Craft(Recipe::IronPickaxe);
    }

    /// Jumps and puts a block under its feet, again and again.
    Job BuildUp(int height, Item block)
    {
        for (Cell at = Bodies::StandCellOf(Me.Position); at.Y < height && Me.Alive() && Stage.Running(); ++at.Y)
        {
            Me.Position.y = static_cast<float>(at.Y) + 1.2f;
            LastAnswer = Stage.Hands.Place(Me.Id, at, block);
            Me.Position.y = static_cast<float>(LastAnswer == ActionResult::Ok ? at.Y + 1 : at.Y);
            co_await Wait(0.6f);
            if (LastAnswer != ActionResult::Ok)
                co_return;
        }
    }

    /// Up beside a pillar and down again: its heart can only be broken in the dark.
    Job BreakHeart(Cell heart)
    {
        co_await Gather(Block::Dirt, Item::Dirt, 24);
        int y = 0;
        bool there = false;
        for (const auto& [dx, dz] : {std::pair{4, 0}, {-4, 0}, {0, 4}, {0, -4}})
            if (!there)
            {
                y = Stage.Walking.StandingNear(heart.X + dx, Stage.Gen.Plateau, heart.Z + dz, 2, 8);
                co_await Go({heart.X + dx, y, heart.Z + dz}, 0.0f, &there);
            }
        if (!there)
            co_return co_await Wait(3.0f);
        co_await WaitFor([&] { return Stage.Now.IsDark(); });
        co_await BuildUp(heart.Y, Item::Dirt);
        co_await Mine(heart);
        while (Me.Alive() && Stage.Running() && Bodies::StandCellOf(Me.Position).Y > y)
        {
            const Cell under = Bodies::StandCellOf(Me.Position).Offset(0, -1, 0);
            co_await Break(under);
            if (!Stage.World().IsSolid(under))
                Me.Position.y -= 1.0f;
        }
    }

    /// Night after night: crystals as they wake, then home.
    Job BringCrystals()
    {
        const auto awake = [&](const Cell& c, Block b) {
            return b == Block::CrystalOre && Waking::CrystalAwake(Stage.Spec, Stage.Now, c);
        };
        while (Stage.Running())
        {
            co_await WaitFor([&] { return Stage.Now.Part == DayPart::Night && Me.Alive(); });
            Tried.clear();
            while (Stage.Running() && Stage.Now.Part == DayPart::Night && Stage.Now.Remaining() > 30.0f && Me.Alive() &&
                   Me.Items.Count(Item::Crystal) < std::min(16, Stage.Needed - Stage.Delivered))
            {
                if (const std::optional<Cell> c = NearestOf(awake))
                    co_await Mine(*c);
                else
                    co_await Wait(3.0f);
            }
            co_await Go(Stage.Gen.Beacon, 2.5f);
            LastAnswer = Stage.Crystals.Deposit(Me.Id);
            co_await NextStep();
        }
    }

    /// Puts it down beside its feet.
    Job Put(Item item)
    {
        const Cell at = Bodies::StandCellOf(Me.Position);
        LastAnswer = ActionResult::Blocked;
        for (int dy : {0, 1, -1})
            for (const auto& [dx, dz] : {std::pair{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {-1, -1}, {1, -1}, {-1, 1}})
                if (LastAnswer != ActionResult::Ok)
                    LastAnswer = Stage.Hands.Place(Me.Id, at.Offset(dx, dy, dz), item);
        co_await NextStep();
    }

    /// Strikes back at whatever has come near, as the phone's owner would.
    void Fight()
    {
        if (!Fights || !Me.Alive() || Me.MiningSince >= 0.0f)
            return;
        for (const Mob& m : Stage.Mobs)
            if (MobKinds::IsHostile(m.Kind) && m.Kind != MobKind::Watcher && !m.Leaving() &&
                Flat::DistanceXZ(m.Position, Me.Position) <= CraftReach::ServerStrike.Reach)
            {
                LookAt(CraftStage::MiddleOf(m));
                Stage.Strikes.Attack(Me.Id);
                return;
            }
    }

    ActionResult LastAnswer = ActionResult::Ok;
};

/// A stage with its players. Counts what happens, and keeps a running number over all of it, to compare two runs.
class StageParty
{
public:
    explicit StageParty(CraftStage& stage) : Stage(stage) {}

    CraftStage& Stage;
    std::deque<StageBot> Bots;
    std::array<int, 71> Told{};    ///< events by kind
    uint64_t Hash = 1;
    uint64_t Story = 1;    ///< What happened, in whole numbers: last bits that machines work out differently don't show.

    StageBot& Join(const std::string& id) { return Bots.emplace_back(Stage, id); }
    int Count(CraftEventKind kind) const { return Told[static_cast<size_t>(kind)]; }

    void Step()
    {
        for (StageBot& bot : Bots)
        {
            bot.Fight();
            Stage.SetPose(bot.Me.Id, bot.Me.Position, bot.Me.Yaw, true, 0.1f, bot.Me.Sprinting);
        }
        Stage.Tick(0.1f);
        for (const CraftEvent& e : Stage.Events)
        {
            ++Told[static_cast<size_t>(e.Kind)];
            const int player = e.Player ? e.Player->Number : -1;
            Mix(Hash, e.Kind, e.Cell.X, e.Cell.Y, e.Cell.Z, e.Value, e.Mob, e.At.x, e.At.y, e.At.z, player);
            Mix(Story, e.Kind, e.Cell.X, e.Cell.Y, e.Cell.Z, e.Value, e.Mob, player);
        }
        Stage.ClearEvents();
        for (const Mob& m : Stage.Mobs)
            Mix(Hash, m.Id, m.State, m.Position.x, m.Position.y, m.Position.z, m.Yaw, m.Health);
        for (StageBot& bot : Bots)
            if (const std::coroutine_handle<> next = std::exchange(bot.Next, {}))
                next.resume();
    }

    void Run(float seconds)
    {
        for (const float until = Stage.Time + seconds; Stage.Time < until;)
            Step();
    }

    /// Until all jobs are done or the stage is over.
    void Play(std::initializer_list<const Job*> jobs, float atMost = 3600.0f)
    {
        for (const Job* job : jobs)
            job->Begin();
        const auto all = [&] { return std::all_of(jobs.begin(), jobs.end(), [](const Job* job) { return job->Done(); }); };
        for (const float until = Stage.Time + atMost; Stage.Time < until && !all() && Stage.Running();)
            Step();
        for (const Job* job : jobs)
            job->Check();
        for (StageBot& bot : Bots)
            bot.Next = {};
        Step();    // what the last requests told
    }

private:
    template <typename... Values>
    static void Mix(uint64_t& hash, const Values&... values)
    {
        const auto mix = [&](const auto& value) {
            uint64_t bits = 0;
            std::memcpy(&bits, &value, sizeof(value));
            hash = (hash ^ bits) * 0x100000001B3u;
            hash ^= hash >> 29;
        };
        (mix(values), ...);
    }
};

}
