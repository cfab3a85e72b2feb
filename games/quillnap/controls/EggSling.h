#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/world/Ref.h"
#include "games/quillnap/logic/events/Sling.h"
#include "games/quillnap/session/LocalShots.h"
#include "platform/core/TurnInput.h"

namespace Zuvo::Games::Quillnap
{

class EggAgent;
class EggRunner;
struct EggEvent;

/// The player's slingshot: picks what to shoot at, turns the player there, and shows each shot before the room has judged it.
class EggSling
{
public:
    static constexpr float TurnStep = 0.03f;    ///< Share of a whole stick.

    void Begin(EggAgent& me, std::shared_ptr<Platform::TurnInput> turn);

    /// At that target of `SlingTargets`, or with a negative number at the best one in front. True when a shot flies or the player
    /// turns for one.
    bool TryFire(int target = -1);
    /// Each frame.
    void Tick();
    void StopAiming();

    /// There is something to shoot at where the player is.
    bool Works() const;
    /// The same for the button, which comes and goes less often.
    bool Shown() const;
    bool CanFire() const;
    /// What the player is turning to, or -1.
    int AimingAt() const { return IsTurning() ? _aim->Target : -1; }
    /// What can be hit now.
    std::span<const Logic::SlingTarget> Targets();

    // The room's word on the shots shown before
    /// Its event with that number; shots of others change nothing.
    void Judge(const EggEvent& shot, int eventCount);
    /// It didn't happen: no event will come.
    void Refused() { TakeOldest(); }
    std::optional<LocalShot> Answered(int eventCount) const;

private:
    struct Aim
    {
        int Target;
        float Bearing;
        double Since;                    ///< This and the next by `Clock::Real`.
        std::optional<double> DoneAt;    ///< Once it has fired.
    };

    /// None without a living room.
    const EggRunner* Room() const;
    bool HandsTied() const;
    bool IsTurning() const { return _aim && !_aim->DoneAt; }
    float OffBearing(float facing) const;
    const Logic::SlingTarget* Find(int target) const;
    /// At any angle, the one that takes the shortest turn.
    const Logic::SlingTarget* NearestTurn() const;
    void FireAhead();
    void AimAt(int target, float bearing);
    void FireAimed();
    void Shoot(int target, bool shown = true);
    std::optional<LocalShot> TakeOldest();

    Ref<EggAgent> _me;
    std::shared_ptr<Platform::TurnInput> _turn;
    std::vector<Logic::SlingTarget> _targets;
    double _readyAt = -10.0;
    std::optional<Aim> _aim;

    std::deque<LocalShot> _waiting;      ///< For the room's word, oldest first.
    int _judged = -1;                    ///< Number of the last event about a shot of this player.
    std::optional<LocalShot> _match;     ///< The shot it was about.
};

}
