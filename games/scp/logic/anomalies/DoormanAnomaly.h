#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// Waits behind a shut door that somebody walks up to, and holds it and them. It steals a fuse, or takes whoever has none. A
/// look from its own side of the door drives it away.
class DoormanAnomaly final : public Anomaly, public DoormanTraits
{
public:
    static constexpr float StealSeconds = 3.0f;
    static constexpr float GrabReach = 2.2f;    ///< from the door
    static constexpr float SeenReach = 10.0f, SeenHeight = 1.5f;
    static constexpr float LongRest = 7.0f;    ///< seconds after a door that the only person waited out: enough for the next one

    static int Count(const SiteSpec& spec) { return std::min(4, spec.Stage / 10 + 1); }
    static float DreadSeconds(const SiteSpec& spec) { return 8.0f - 3.0f * spec.T; }    ///< until it takes whoever has no fuse
    static float WaitSeconds(const SiteSpec& spec) { return 14.0f - 4.0f * spec.T; }

    DoormanAnomaly() : Anomaly(AnomalyKind::Doorman) {}
    void Tick(SiteMatch& m, float dt) override;
    bool Absent() const override { return State == Away; }
    bool HoldsDoor(int door) const override { return State != Away && door == Door; }

    int Door = -1;
    int Side = 1;    ///< of the door, 1 or -1

private:
    static int SideOf(const SiteDoor& door, const Vec3& p);
    // A single player can't send others ahead: there is one fewer. For a single person, with bots or without, a door that was waited out
    // stays free for a moment.
    bool Rests(const SiteMatch& m) const;
    static bool IsForOne(const SiteMatch& m);
    static bool JustLeft(const SiteMatch& m, int door);
    bool Arrive(SiteMatch& m);
    void Wait(SiteMatch& m);
    void Hold(SiteMatch& m);
    bool Seen(const SiteMatch& m) const;
    static Vec3 StoreSpot(SiteMatch& m);
    void Leave(const SiteMatch& m, float seconds);

    SitePlayer* _held = nullptr;
    int _left = -1;             ///< The last door.
    float _heldSince = 0.0f;    ///< match `Time`
    float _until = 0.0f;        ///< match `Time`
};

}
