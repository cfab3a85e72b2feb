#pragma once

#include <deque>
#include <set>

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/net/NetManager.h"
#include "engine/world/HeldClock.h"
#include "engine/world/World.h"
#include "games/mystery/bot/BotMind.h"
#include "games/mystery/logic/StationMap.h"
#include "games/mystery/session/MysteryAgent.h"
#include "games/mystery/session/MysteryRunner.h"
#include "games/mystery/session/MysteryStatue.h"
#include "games/mystery/session/server/MysteryRoom.h"
#include "platform/Await.h"
#include "platform/core/MotorInput.h"

namespace Zuvo::Games::Mystery::Testing
{

using namespace Platform;

/// A whole match of bots on a game server, without their clients, so that minutes pass in moments. Each sees what the server would
/// show it.
class FastMatch
{
public:
    /// With a newcomer, the first player is somebody who plays for the first time.
    explicit FastMatch(int players, std::string session, bool withNewcomer = false, std::string mapId = "mystery.polar-station")
    {
        _net.ListenAddress = "127.0.0.1";
        _net.Port = 0;
        EXPECT_TRUE(_net.StartServer());
        _net.LoadScene("MysteryMap");
        Frame();
        Session = MysteryRunner::Instance();
        Session->Finished.Always([this](const GameOutcome& outcome) { Outcome = outcome; });
        _assignment = {.SessionId = std::move(session), .MapId = std::move(mapId), .Capacity = 8};
        for (int i = 0; i < players; ++i)
            _assignment.ExpectedPlayers.push_back("bot" + std::to_string(i + 1));
        Platform::Testing::Await(World, Session->ServerLoad(_assignment));
        Session->ServerBegin(_assignment);
        for (const std::string& name : _assignment.ExpectedPlayers)
        {
            // The server holds the objects itself; a client's number only says whose eyes are meant.
            PlayerIdentity& player = _players.emplace_back(PlayerIdentity{.UserId = name, .DisplayName = name});
            Session->ServerPlayerJoined(player);
            player.ClientId = 100 + _players.size();
            _bots.emplace_back(*this, static_cast<int>(_players.size()), player.ClientId);
        }
        _bots[0].IsNew = withNewcomer;
    }

    /// Until it is over.
    void Play(double mostSeconds = 900)
    {
        for (int i = static_cast<int>(mostSeconds * FrameRate); i > 0 && !Outcome; --i)
        {
            const bool met = IsMeeting(Match().Phase());
            for (Bot& bot : _bots)
                bot.Play();
            Frame();
            Meetings += !met && IsMeeting(Match().Phase());
            if (Meetings == 1)
                FirstThrowsOut = Ejected(MysteryRole::Crew) + Ejected(MysteryRole::Saboteur) > 0;
        }
    }

    /// Voted out.
    int Ejected(MysteryRole role) const
    {
        return static_cast<int>(
            std::ranges::count_if(Match().Players(), [role](const MysteryPlayer& p) { return p.Role == role && p.State == PlayerState::Ejected; }));
    }

    MysteryRoom& Room() const { return *Session->Room(); }
    const MysteryMatch& Match() const { return Room().Match; }

    int Meetings = 0;
    bool FirstThrowsOut = false;    ///< The first meeting.
    int Votes = 0;            ///< For somebody.
    std::optional<GameOutcome> Outcome;

private:
    static constexpr int FrameRate = 30;

    class Bot final : public IBotRequests, public IMotorInput
    {
    public:
        Bot(FastMatch& match, int seat, uint64_t client)
            : _match(match), _seat(seat), _client(client),
              _mind(*this, static_cast<uint64_t>(seat) * 7919 + std::hash<std::string>()(match._assignment.SessionId))
        {
            Agent().Motor()->SetInput(std::shared_ptr<IMotorInput>(std::shared_ptr<void>(), this));
        }

        bool IsNew = false;    ///< Stands and reads before each thing that is new to them, and never runs.

        void Play()
        {
            constexpr float Dt = 1.0f / FrameRate;
            MysteryRoom& room = _match.Room();
            const MysteryViewNet view = MysteryViewNet::From(_match.Match().ViewFor(_seat), 0, 8);
            std::vector<Figure> people, statues;
            for (const MysteryAgent* each : MysteryAgent::All())
                if (each != &Agent() && room.CanSee(_client, *each))
                    people.push_back({each->Seat, each->Owner().Position()});
            for (const MysteryStatue* each : MysteryStatue::All())
                if (room.CanSeeStatue(_client, *each))
                    statues.push_back({each->VictimSeat, each->Owner().Position()});
            const Vec3 place = Agent().Owner().Position();
            const Reach reach = Reach::From(place, view, people, statues);
            _hands.Clear();
            if (!IsNew || !Reads(view, reach, !statues.empty()))
                _mind.Think({Dt, Clock::Time(), view, place, reach, _held > 0.0f, people, statues}, _hands);
            _hands.Sprint &= !IsNew;
            Act(reach, Dt);
        }

        void Hear(int speaker, const Phrase& phrase, bool isTyped) { _mind.Hear(speaker, phrase, isTyped); }

        void Say(ChatChannel channel, const Phrase& phrase) override
        {
            if (_match.Room().Chat(Agent(), channel, phrase.Pack()) != MysteryResult::Ok || channel != ChatChannel::Meeting)
                return;
            _accused = phrase.Kind == PhraseKind::Saw ? phrase.Seat : 0;
            if (std::exchange(_match._spokenAt, _match.Meetings) != _match.Meetings && !_match._bots[0].IsNew)
                EXPECT_EQ(_match.Match().ViewFor(_seat).Meeting->CalledBy, _seat) << "who has called the others says why";
            for (Bot& bot : _match._bots)
                if (&bot != this)
                    bot.Hear(_seat, phrase, IsNew);
        }
        void Vote(int target) override
        {
            EXPECT_EQ(_match.Room().Vote(Agent(), target), MysteryResult::Ok);
            _match.Votes += target != SkipVote;
            if (const int accused = std::exchange(_accused, 0))
                EXPECT_EQ(target, accused) << "a vote follows what was said aloud";
        }
        void Sabotage(SabotageKind kind) override { _match.Room().Sabotage(Agent(), kind); }

        Vec2 Move() override { return {0.0f, glm::length(_hands.Move)}; }
        bool SprintHeld() override { return _hands.Sprint; }
        bool ConsumeJump() override { return false; }
        float CameraYaw() override { return HeadingOf(_hands.Move); }

    private:
        static constexpr double ReadingSeconds = 20.0;

        bool Reads(const MysteryViewNet& view, const Reach& reach, bool seesStatue)
        {
            const std::string things[] = {fmt::format("phase {}", int(view.Phase)), fmt::format("state {}", int(view.State)),
                                          fmt::format("spot {}", reach.Spot), fmt::format("sabotage {}", int(view.Sabotage)),
                                          seesStatue ? "statue" : ""};
            for (const std::string& thing : things)
                if (_known.insert(thing).second)
                    _readsUntil = Clock::Time() + ReadingSeconds;
            return Clock::Time() < _readsUntil;
        }

        MysteryAgent& Agent() const { return *MysteryAgent::Find(_seat); }

        void Act(const Reach& reach, float dt)
        {
            MysteryRoom& room = _match.Room();
            if (_hands.UsePressed && reach.Victim >= 0)
                room.Freeze(Agent(), reach.Victim);
            _held = _hands.InteractHeld && (reach.Spot >= 0 || reach.Statue >= 0) ? _held + dt : 0.0f;
            if (_held > 0.35f && reach.Statue >= 0)
                room.Report(Agent(), reach.Statue);
            else if (reach.Spot >= 0)
                if (const Spot& spot = StationMap::Current().Spots[static_cast<size_t>(reach.Spot)]; _held >= room.WorkSeconds(spot))
                {
                    room.CompleteWork(Agent(), spot, _held);
                    _held = 0.0f;
                }
        }

        FastMatch& _match;
        int _seat;
        uint64_t _client;
        BotMind _mind;
        BotHands _hands;
        float _held = 0.0f;    ///< Seconds.
        int _accused = 0;      ///< By this bot, at this table.
        std::set<std::string> _known;
        double _readsUntil = 0.0;
    };

    void Frame()
    {
        Clock::Skip(1.0 / FrameRate);
        World.Frame(1.0 / FrameRate);
    }

public:
    Zuvo::World World;
    MysteryRunner* Session = nullptr;

private:
    NetManager& _net = World.Create("Network").Add<NetManager>();
    SessionAssignment _assignment;
    std::deque<PlayerIdentity> _players;
    std::deque<Bot> _bots;
    int _spokenAt = 0;    ///< The last meeting at which somebody spoke.
};

}
