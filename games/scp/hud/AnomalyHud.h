#pragma once

#include "games/scp/hud/ScareSheet.h"
#include "games/scp/hud/ScpMoment.h"

namespace Zuvo::Games::Scp
{

/// What the HUD knows about one kind of anomaly. Its file in anomalies/ fills in what it needs.
struct AnomalyHud
{
    // In the game that is about it

    /// What to do about it, now.
    std::string (*Prompt)(const ScpMoment&) = [](const ScpMoment&) { return std::string(); };
    /// How things stand with it, for the lines at the top left.
    std::string (*Status)(const ScpMoment&) = [](const ScpMoment&) { return std::string(); };
    const char* PowerOff = "scp.power.off";    ///< For the same lines: the power is back in {0} seconds.
    /// What it frightens with besides being near, 0..1.
    float (*Threat)(const ScpMoment&) = [](const ScpMoment&) { return 0.0f; };

    // Wherever there is one: the mimic takes shapes

    /// What to do about one in sight or beside the player.
    ScpMoment::Tell Sighting = [](const ScpMoment&, const AnomalyNet&, float) { return std::string(); };
    /// Whether one has to leave before the player can go on.
    bool (*BarsWay)(const ScpMoment&) = [](const ScpMoment&) { return false; };
    /// Whether one frightens by being near.
    bool (*IsScary)(const AnomalyNet&) = [](const AnomalyNet&) { return true; };
    static bool Never(const AnomalyNet&) { return false; }

    // When one gets the player

    const char* ScareSound = "silent.strike";
    /// Draws its face. None: the statue's.
    void (*Face)(Element& on) = nullptr;

    static const AnomalyHud& Of(AnomalyKind kind);
    /// `const bool Known = AnomalyHud::Add(AnomalyKind::Yarn, {.Prompt = Prompt});`
    static bool Add(AnomalyKind kind, const AnomalyHud& known);
};

}
