#include "games/scp/logic/site/SiteClock.h"

#include <algorithm>

namespace Zuvo::Games::Scp::Logic
{

float SiteClock::BlackoutLength(const SiteSpec& spec, int phase)
{
    if (phase < spec.FirstBlackoutPhase)
        return 0.0f;
    return std::min(spec.MaxBlackout,
                    spec.BlackoutSeconds + spec.BlackoutGrowth * static_cast<float>(phase - spec.FirstBlackoutPhase));
}

float SiteClock::BlackoutStart(const SiteSpec& spec, int phase)
{
    const float latest = std::max(10.0f, spec.PhaseSeconds - BlackoutLength(spec, phase) - 6.0f);
    uint64_t h = static_cast<uint64_t>(static_cast<uint32_t>(phase + 1)) * 0x9E3779B97F4A7C15u ^ spec.Seed;
    h = (h ^ (h >> 31)) * 0xBF58476D1CE4E5B9u;
    return 10.0f + (latest - 10.0f) * (static_cast<float>(h >> 40) * 0x1p-24f);
}

SiteClockReading SiteClock::Read(const SiteSpec& spec, float elapsed, float gateChargeAt)
{
    SiteClockReading now;
    now.Elapsed = std::max(0.0f, elapsed);
    now.Phase = static_cast<int>(now.Elapsed / spec.PhaseSeconds);
    now.Remaining = std::max(0.0f, spec.TimeLimit - now.Elapsed);
    now.Breached = now.Elapsed >= spec.ReleaseAfter;
    now.Light = spec.Power;

    if (const float length = BlackoutLength(spec, now.Phase); length > 0.0f)
    {
        const float start = BlackoutStart(spec, now.Phase);
        const float t = now.Elapsed - spec.PhaseSeconds * static_cast<float>(now.Phase);
        now.Blackout = t >= start && t < start + length;
        now.Flicker = t >= start - FlickerSeconds && t < start;
        now.BlackoutLeft = now.Blackout ? start + length - t : 0.0f;
    }

    if (spec.ChargeDark && gateChargeAt >= 0.0f && elapsed >= gateChargeAt && elapsed < gateChargeAt + spec.GateSeconds)
    {
        now.Blackout = true;
        now.Flicker = false;
        now.BlackoutLeft = gateChargeAt + spec.GateSeconds - elapsed;
    }
    if (now.Blackout)
        now.Light = spec.NightLight;
    return now;
}

}
