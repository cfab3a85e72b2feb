#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"

namespace Zuvo::Games::Scp::Logic
{

/// The beast of the maze. It smashes lamps as it roams, follows noises, roars at whoever it sees and charges, but is slow round
/// corners.
class ProwlerAnomaly final : public Anomaly, public ProwlerTraits
{
public:
    static constexpr float Height = 1.9f, Radius = 0.55f;
    static constexpr float TakeReach = 1.2f;
    static constexpr float SightRange = 11.0f, SightHalfAngle = 80.0f;
    static constexpr float CloseSense = 2.6f;       ///< also behind its back and in the dark
    static constexpr float ThroughWalls = 0.55f;    ///< share of a noise's radius
    static constexpr float RoamSpeed = 1.7f;
    static constexpr float ListenSeconds = 2.6f, SmashSeconds = 1.3f;
    static constexpr float CornerTurn = 60.0f;    ///< degrees in three steps slow a charge down
    static constexpr float CornerSpeed = 2.1f;

    static float StalkSpeed(const SiteSpec& spec) { return 2.5f + 0.8f * spec.T; }
    static float ChargeSpeed(const SiteSpec& spec) { return 6.2f + spec.T; }
    static float CornerSeconds(const SiteSpec& spec) { return 0.55f - 0.15f * spec.T; }
    static float RoarSeconds(const SiteSpec& spec) { return 1.2f - 0.4f * spec.T; }
    static float ChaseMemory(const SiteSpec& spec) { return 3.0f + 1.5f * spec.T; }    ///< seconds without sight
    static float AwaySeconds(const SiteSpec& spec) { return 14.0f - 6.0f * spec.T; }
    static float SmashChance(const SiteSpec& spec) { return 0.3f + 0.3f * spec.T; }    ///< for each lit cell that it enters

    ProwlerAnomaly() : Anomaly(AnomalyKind::Prowler) {}
    void Tick(SiteMatch& m, float dt) override;
    bool Absent() const override { return State == Away; }

private:
    SitePlayer* See(SiteMatch& m) const;
    void Roar(SiteMatch& m, SitePlayer& p);
    void Charge(SiteMatch& m, SitePlayer* seen, float dt);
    void Corner(const SiteMatch& m, float turned);
    void Stalk(SiteMatch& m, float dt);
    void Listen(const SiteMatch& m);
    void Roam(SiteMatch& m, float dt);
    bool SmashesHere(SiteMatch& m);
    static Vec3 SomewhereElse(SiteMatch& m, const Vec3& from);
    void GoAway(const SiteMatch& m);
    void Reappear(SiteMatch& m);

    SitePlayer* _prey = nullptr;
    Vec3 _lastSeen{};
    std::optional<Vec3> _goal;
    float _until = 0.0f;                        ///< match `Time` that ends a `State` with a length
    float _seenAt = 0.0f, _slowUntil = 0.0f;    ///< match `Time`
    float _turn1 = 0.0f, _turn2 = 0.0f;    ///< degrees of the two steps before
    int _cell = -1;                        ///< entered last, and the one whose lamps it smashes
};

}
