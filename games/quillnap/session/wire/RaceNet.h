#pragma once

#include <array>

#include "games/quillnap/logic/events/NitroRace.h"
#include "games/quillnap/session/wire/Units.h"

namespace Zuvo::Games::Quillnap
{

struct RacerNet
{
    uint64_t Agent = 0;      ///< its player; 0 for one who has left
    uint8_t NextRing = 0;
    uint8_t Place = 0;       ///< from 1; 0 until finished
    uint8_t Out = 0;         ///< 1 + why; 0 while in the race
    uint8_t Person = 0;
    float Seconds = 0.0f;
    uint16_t Samples = 0;    ///< paid
    uint8_t Tokens = 0;
    uint8_t Standing = 0;    ///< from 1, among those who run or have finished

    static RacerNet Of(const Logic::Racer& racer, uint64_t agent);

    bool Finished() const { return Place != 0; }
    bool IsOut() const { return Out != 0; }
    bool Running() const { return !Finished() && !IsOut(); }
    Logic::RaceOut OutWhy() const { return Wire::KindOf<Logic::RaceOut>(Out - 1, 4); }

    bool operator==(const RacerNet&) const = default;
};
static_assert(sizeof(RacerNet) == 24);

struct RaceNet
{
    static constexpr int Slots = 8;
    static constexpr float StandingMargin = 1.0f;    ///< metres nearer to the next ring, to pass somebody

    uint8_t Stage = 0;
    uint8_t Count = 0;
    uint8_t Finishers = 0;
    uint16_t Number = 0;
    uint64_t Starter = 0;
    double CalledAt = 0.0;
    double StartsAt = 0.0;
    double EndsBy = 0.0;
    double OverAt = 0.0;
    double NextAllowedAt = 0.0;
    std::array<RacerNet, Slots> Racers{};    ///< the first `Count`

    /// `before`: what clients know now. Standings change only when somebody is clearly ahead.
    static RaceNet Of(const Logic::NitroRace& race, const Wire::AgentOf& agentOf, const Wire::PlayerOf& playerOf,
                      const RaceNet& before);

    Logic::RaceStage StageKind() const { return Wire::KindOf<Logic::RaceStage>(Stage, 4); }
    bool Active() const { return StageKind() != Logic::RaceStage::None; }
    bool Joining() const { return StageKind() == Logic::RaceStage::Joining; }
    bool Running() const { return StageKind() == Logic::RaceStage::Running; }
    bool Over() const { return StageKind() == Logic::RaceStage::Over; }
    double SecondsLeft(double serverTime) const;
    double CooldownLeft(double serverTime) const { return Wire::SecondsUntil(NextAllowedAt, serverTime); }
    bool MayCall(double serverTime) const { return !Active() && serverTime >= NextAllowedAt; }

    /// An empty one past the last.
    RacerNet Racer(int i) const { return i >= 0 && i < Count && i < Slots ? Racers[i] : RacerNet{}; }
    /// -1 for players who don't race.
    int IndexOf(uint64_t agent) const;
    /// Waiting for the start, or running.
    bool InIt(uint64_t agent) const { return (Joining() || Running()) && IndexOf(agent) >= 0 && Racer(IndexOf(agent)).Running(); }
    /// -1 for players who don't run.
    int NextRingOf(uint64_t agent) const;
    /// The first with that place; an empty one for none.
    RacerNet InPlace(int place) const;
    int StillRunning() const;
    static Vec3 RingAt(int ring);

    bool operator==(const RaceNet&) const = default;

private:
    void Rank(const Logic::NitroRace& race, const Wire::PlayerOf& playerOf, const RaceNet& before);
    void RankFinishers();
    void RankRunners(const Logic::NitroRace& race, const Wire::PlayerOf& playerOf, const RaceNet& before);
};
static_assert(sizeof(RaceNet) == 248);

}
