#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// A small pot that comes out of the vase and crumbles after a minute or so. Potlings cling to players and slow them; the
/// third one on a player takes them. Players swat them.
class PotlingAnomaly final : public Anomaly, public PotlingTraits
{
public:
    static constexpr float ClingReach = 0.85f;
    static constexpr float SightRange = 10.0f, DarkSight = 3.5f;
    static constexpr float RoamSpeed = 2.2f;
    static constexpr float EmergeSeconds = 1.4f;
    static constexpr float ScatterSeconds = 2.5f;
    static constexpr float PounceRange = 3.0f, PounceSpeed = 7.5f, PounceSeconds = 0.6f, PounceCooldown = 2.5f;
    static constexpr float ChatterEvery = 1.0f, ChatterNoise = 8.0f;    ///< while it clings
    static constexpr float SwatEvery = 0.6f, SwatNoise = 5.0f;
    static constexpr float SeekShare = 0.6f;    ///< of its roaming that leads towards players

    static float Speed(const SiteSpec& spec) { return 4.2f + 1.3f * spec.T; }
    static float LifeSeconds(const SiteSpec& spec) { return 70.0f + 30.0f * spec.T; }
    static float PrySeconds(const SiteSpec& spec) { return 3.0f - 1.5f * spec.T; }

    PotlingAnomaly() : Anomaly(AnomalyKind::Potling) {}
    void Tick(SiteMatch& m, float dt) override;
    bool Absent() const override { return State == Crumbled; }

    /// Begins its life on the vase's rim.
    void Climb(const SiteMatch& m, const Vec3& vase);
    void Swat(SiteMatch& m, SitePlayer& by);

    /// Keeps every player's `Clung` right.
    static void Recount(SiteMatch& m);
    static int Count(const SiteMatch& m);
    /// Which potling a player's swat would hit, or null.
    static PotlingAnomaly* SwatTarget(const SiteMatch& m, const SitePlayer& p);

    float BornAt = 0.0f;             ///< match `Elapsed`
    SitePlayer* Victim = nullptr;    ///< to whom it clings

private:
    // Life.
    uint8_t Aged(const SiteMatch& m) const;
    std::optional<Vec3> Sense(SiteMatch& m);
    void Roam(SiteMatch& m, float dt);
    std::optional<Vec3> PickGoal(SiteMatch& m) const;
    void Hunt(SiteMatch& m, float dt);
    bool PryAhead(SiteMatch& m);
    void Rest(const SiteMatch& m, float seconds);

    // Clinging.
    bool TryLatch(SiteMatch& m);
    uint8_t FreeSlot(const SiteMatch& m) const;
    void Hold(SiteMatch& m);
    void Scatter(SiteMatch& m);
    void Crumble(SiteMatch& m);

    std::optional<Vec3> _goal;
    bool _sighted = false;    ///< it hunts a player whom it sees
    float _until = 0.0f;      ///< match `Time` that ends a `State` with a length
    float _nextChatter = 0.0f, _restUntil = 0.0f, _pounceUntil = 0.0f, _pounceReadyAt = 0.0f;    ///< match `Time`
    int _door = -1;    ///< being pried open
    uint8_t _afterPrying = Roaming;
};

}
