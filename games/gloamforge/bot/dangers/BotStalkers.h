#pragma once

#include "base/Random.h"
#include "games/gloamforge/bot/work/BotTask.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// The Silent Head and the finale's Elder stand still while somebody looks at them. The bot watches them, glances away now and then as a
/// person would, and keeps its distance from the Elder; one of a party stays with the Elder and never looks away.
class BotStalkers
{
public:
    explicit BotStalkers(BotMind& bot);

    /// Looks at whichever is there. Before everything else: the work goes on under that look.
    void WatchSilent(const Moment& m);
    bool IsWatching() const { return _watchingSilent; }

    // The Elder
    void Update(const Moment& m);
    std::optional<Vec3> ElderAt() const { return _elder; }
    /// True while it backs off.
    bool KeepOffElder(const Moment& m);
    /// True for the one who keeps the Elder in view.
    bool KeepElder(const Moment& m) const;
    /// Whether a target lies by it. The target is let be then, until the Elder has moved on.
    bool LetsBe(const Moment& m, Job job, const Cell& target);
    void Blame(int cell) { _elderSkips.Add(cell); }
    void ForgetSkips() { _elderSkips.Clear(); }

    /// Something has put out a light nearby.
    void NoteDark() { _nextTorch = 0.0; }

private:
    const MobNet* Silent() const;
    std::optional<float> LookToward(const Moment& m, const Vec3& at, bool isElder);
    bool Glances(const Moment& m);
    bool LightUp(const Moment& m, double every);
    bool NearElder(const Cell& c) const;
    bool KeepsElder(const Moment& m) const;
    static float ElderHoldNow(const Moment& m);

    BotMind& _bot;
    Random _random;
    bool _watchingSilent = false;
    std::optional<double> _silentSince;
    double _glanceUntil = 0.0, _nextGlance = 0.0, _nextTorch = 0.0;

    std::optional<Vec3> _elder;
    bool _keeper = false;
    double _keeperLook = 0.0;
    bool _offElder = false;
    Postponed _elderSkips;
    double _elderSkipsLookAt = 0.0;
};

}
