#pragma once

#include "base/ThreadSeconds.h"
#include "games/parkour/BotInput.h"
#include "games/quillnap/bot/EggBotBrain.h"
#include "games/quillnap/bot/EggBotPilot.h"
#include "games/quillnap/bot/FarmShelf.h"
#include "games/quillnap/session/Valley.h"
#include "platform/core/LaunchArgs.h"

namespace Zuvo::Games::Quillnap::Testing
{

/// Holds the controls of the player at a client, by the game's own bot, and notes how it fares.
class BotPlayer final : public Component
{
public:
    void Update() override
    {
        EggRunner* const room = EggRunner::Instance();
        EggAgent* const me = EggAgent::Local();
        if (!room || !room->ClientWorldReady() || !me)
            return;
        if (!Pilot)
        {
            Platform::LaunchArgs::Set(Options);
            Pilot = std::make_unique<EggBotPilot>(*room);
            Platform::LaunchArgs::Set({});
        }
        me->Motor()->SetInput(_hands);
        const double start = ThreadSeconds();
        _hands->Think(*Pilot, Clock::Delta());
        ThoughtFor += ThreadSeconds() - start;
        ++Frames;
        Note();
    }

    const EggBotSelf& Self() const { return Pilot->Brain()->Self; }
    bool IsHere() const { return Pilot && Pilot->Brain(); }

    std::vector<std::string> Options;        ///< That its process was started with.
    std::unique_ptr<EggBotPilot> Pilot;
    double ThoughtFor = 0.0;                 ///< Seconds that its process was busy with it,
    int Frames = 0;                          ///< in this many frames.
    std::array<double, JobCount> Spent{};    ///< Seconds with each job.

    /// The longest that it got nowhere: it neither moved, nor shot, nor trained.
    struct Standstill
    {
        double Seconds = 0.0;
        std::string Where;
    } Longest;

private:
    void Note()
    {
        if (!IsHere())
            return;
        const EggBotSelf& self = Self();
        Spent[static_cast<size_t>(self.Current())] += Clock::Delta();
        const double achieved = self.Tally.Shots + self.Tally.TrainedSeconds;
        if (glm::distance(_at, self.View.Position) > 1.0f || std::exchange(_achieved, achieved) != achieved)
        {
            _at = self.View.Position;
            _since = self.Clock;
        }
        else if (const double seconds = self.Clock - _since; seconds > Longest.Seconds)
            Longest = {seconds, fmt::format("{} ({}) at {:.0f}, {:.0f}", NameOf(self.Current()), self.Why(), _at.x, _at.z)};
    }

    const std::shared_ptr<Parkour::Testing::BotInput> _hands = std::make_shared<Parkour::Testing::BotInput>();
    Vec3 _at = Zero;
    double _since = 0.0, _achieved = 0.0;
};

/// A room full of bots, each at a client of its own, so that it sees what a player's phone is told. All clocks run ahead together:
/// hours pass in minutes.
class BotValley : private FarmShelf, public Valley
{
public:
    static constexpr double FrameSeconds = 1.0 / 30;
    /// 150 ms away, 30 ms more or less, and every twentieth packet is lost.
    static constexpr NetConditions FarAway{.DelayMs = 150, .JitterMs = 30, .LossPercent = 5};

    BotValley() : Valley({.SessionId = "evening", .MapId = std::string(ValleyLayout::MapId), .Capacity = 8}, 0, &FarmShelf::Client()) {}

    BotPlayer& AddBot(const std::string& userId, const FarmState& farm = FarmState::Fresh(), std::vector<std::string> options = {},
                      std::optional<NetConditions> network = {})
    {
        Put(userId, farm);
        Identity(userId).IsBot = true;
        World& client = Enter(userId, network).Here;
        Object& mind = client.Create("Bot");
        client.Keep(mind);
        BotPlayer& bot = *Bots.emplace_back(&mind.Add<BotPlayer>());
        options.insert(options.end(), {"-zuvo-bot-seconds", "100000"});
        bot.Options = std::move(options);
        return bot;
    }

    /// Stands where the farm is: nobody holds the phone.
    void AddPerson(const std::string& userId)
    {
        Put(userId, FarmState::Fresh());
        Identity(userId).InputType = "touch";
        ASSERT_TRUE(Join(userId));
    }

    void Frame()
    {
        Clock::Skip(FrameSeconds);
        Here.Frame(FrameSeconds);
        for (const auto& thief : Thieves)
            thief->Here.Frame(FrameSeconds);
        std::this_thread::sleep_for(std::chrono::microseconds(200));    // The shelf answers on threads of its own.
    }
    bool Until(const std::function<bool()>& condition, double seconds)
    {
        for (int i = static_cast<int>(seconds / FrameSeconds); i > 0 && !condition(); --i)
            Frame();
        return condition();
    }
    void Pass(double seconds)
    {
        Until([] { return false; }, seconds);
    }

    std::vector<BotPlayer*> Bots;
};

}
