#pragma once

#include <bitset>
#include <cstdint>
#include <optional>
#include <set>
#include <string>

#include "games/townlife/logic/TownWork.h"

namespace Zuvo::Games::TownLife::Logic
{

/// The lantern festival of one session. Now and then it begins; whoever is there fills the hooks round the fountain together, in
/// time or not at all. Times are seconds of the session's clock.
class Festival
{
public:
    static constexpr int Hooks = LanternHooks;
    static constexpr double Duration = 180.0;
    static constexpr double Rest = 240.0;
    static constexpr double RestAlone = Rest + 240.0;    ///< Six lanterns are a long way for one: company may still come.
    static constexpr double LitSeconds = 30.0;

    /// When a festival that could begin at `next` with company really begins. `people`: how many are there.
    static double StartFor(double next, int people) { return next + (people == 1 ? RestAlone - Rest : 0.0); }

    Festival(double now, double firstWait) : _nextStart(now + firstWait) {}

    /// The new phase, when it changes. `people`: how many are there.
    std::optional<FestivalPhase> Tick(double now, int people);

    enum class Hanging : uint8_t
    {
        Refused,    ///< No festival, no such hook, or it holds one.
        Hung,
        LitAll      ///< It was the last one.
    };
    Hanging Hang(int hook, const std::string& userId, double now);
    bool IsHung(int hook) const { return hook >= 0 && hook < Hooks && _hooks[static_cast<size_t>(hook)]; }

    FestivalPhase Phase() const { return _phase; }
    /// End of the latest phase that had one.
    double PhaseEndsAt() const { return _phaseEndsAt; }
    /// At the earliest, and with company.
    double NextStart() const { return _nextStart; }
    // This festival's; until the next one, those of the last that succeeded
    int Lit() const { return static_cast<int>(_hooks.count()); }
    /// User ids of those who have hung one or more.
    const std::set<std::string>& Hangers() const { return _hangers; }

private:
    void Empty();

    std::bitset<Hooks> _hooks;
    std::set<std::string> _hangers;
    double _nextStart;
    FestivalPhase _phase = FestivalPhase::Idle;
    double _phaseEndsAt = 0.0;
};

}
