#pragma once

#include "games/scp/logic/anomalies/Anomaly.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/logic/anomalies/PerPlayer.h"

namespace Zuvo::Games::Scp::Logic
{

/// Sits in its terminal, watches through the cameras and turns the site against whoever it sees: tesla gates, gas and locked
/// doors, each for some of its power. Holding the terminal reboots it.
class AiAnomaly final : public Anomaly, public AiTraits
{
public:
    /// What it says, three variants each.
    enum Line { LineSpotted, LineLock, LineTesla, LineGas, LineBack, LineSmashed, LinePower };

    static constexpr float TrackSpeed = 140.0f;    ///< degrees a second, of a camera that follows somebody
    static constexpr float LoseAfter = 1.5f;       ///< a camera's patience
    static constexpr float Fresh = 0.6f;           ///< anybody seen this lately can be tricked
    static constexpr float RebootReach = 1.7f, RebootHold = 4.0f;
    static constexpr float MaxPower = 100.0f, StartPower = 35.0f;
    static constexpr float LockCost = 20.0f, TeslaCost = 30.0f, GasCost = 55.0f;
    static constexpr float TeslaReach = 4.5f, LockReach = 5.5f;    ///< from the player to the gate or door

    static float PowerRate(const SiteSpec& spec) { return 3.5f + 4.5f * spec.T; }    ///< a second
    static float RebootSeconds(const SiteSpec& spec) { return 22.0f - 8.0f * spec.T; }
    static float LockSeconds(const SiteSpec& spec) { return 7.0f + 5.0f * spec.T; }
    static float TeslaCharge(const SiteSpec& spec) { return 1.6f - 0.6f * spec.T; }
    static float TeslaCooldown(const SiteSpec& spec) { return 8.0f - 3.0f * spec.T; }
    static float GasAlarm(const SiteSpec& spec) { return 4.0f - 1.2f * spec.T; }

    AiAnomaly() : Anomaly(AnomalyKind::Ai) {}
    void Tick(SiteMatch& m, float dt) override;
    void Smashed(SiteMatch& m, SitePlayer& p, int camera) override;

    float Power = 0.0f;

private:
    struct Camera
    {
        SitePlayer* Follows = nullptr;
        float LostAt = -1.0f;    ///< match `Elapsed`; -1 while it sees them
    };

    void Reboots(SiteMatch& m, float dt);
    void Cameras(SiteMatch& m, float dt);
    void Follow(SiteMatch& m, const SiteCamera& camera, float dt);
    void Sweep(SiteMatch& m, const SiteCamera& camera);
    static void Idle(SiteMatch& m, const SiteCamera& camera);

    bool SeenLately(const SiteMatch& m, const SitePlayer& p);
    void Trick(SiteMatch& m);
    bool Tesla(SiteMatch& m, const SitePlayer& p);
    bool Gas(SiteMatch& m, const SitePlayer& p);
    bool Lock(SiteMatch& m, const SitePlayer& p);
    /// Short of a silence between lines, unless it matters.
    void Say(SiteMatch& m, Line line, bool always = false);

    // Moments of the match's `Elapsed`.
    float _rebootUntil = -1.0f, _rebootReady = 0.0f;
    float _nextDecision = 0.0f, _nextLine = -100.0f;
    PerPlayer<float> _seenAt{-100.0f};
    std::vector<float> _doorReady;    ///< by door, from when it may be locked again

    PerPlayer<float> _atTerminal;    ///< seconds
    std::vector<Camera> _cameras;    ///< by camera
    bool _wasBlackout = false;
};

}
