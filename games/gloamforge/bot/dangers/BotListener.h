#pragma once

#include "games/gloamforge/bot/work/BotTask.h"

namespace Zuvo::Games::Gloamforge
{

struct BotMind;

/// The blind hunter of the deep dark, which follows sounds. The bot lies low while it can be heard, leaves work beside it alone, gets away
/// when it comes near, and steps off the line of its roar.
class BotListener
{
public:
    explicit BotListener(BotMind& bot);

    /// True when the bot should be quiet.
    bool Sense(const Moment& m);
    /// Nothing is dug or put down meanwhile.
    bool Hushed() const { return _hushSince.has_value(); }

    std::optional<Vec3> At() const { return _listener ? std::optional(_listenerAt) : std::nullopt; }
    bool Hunts() const;
    bool Cornered(double now) const { return now < _corneredUntil; }

    /// Whether a target lies by it. The target is let be then, until it has moved on.
    bool LetsBe(const Moment& m, Job job, const Cell& target);
    void Blame(int cell) { _listenerSkips.Add(cell); }
    void ForgetSkips() { _listenerSkips.Clear(); }

    /// True while it gets away.
    bool Evade(const Moment& m);
    void NoteRoar(const StageEventNet& event);
    void RoarIsOver() { _roaring = false; }
    /// True while it is off the roar's line, or on its way there.
    bool DodgeRoar(const Moment& m);
    void Forget() { _evading = _roaring = false; }

    /// How far a point is from the line of a roar, which reaches beyond its aim.
    static float OffLine(const Vec3& from, const Vec3& to, const Vec3& p);

private:
    bool Find(const Moment& m);
    void LieLow(const Moment& m, float distance);
    void StopLyingLow();
    bool NearListener(const Cell& c) const;
    bool EarNear(const Moment& m) const;
    bool BeginEvading(const Moment& m, float distance);
    bool WalkHome(const Moment& m);
    void StopEvading();
    float Keep() const { return Hunts() ? 10.0f : 7.0f; }

    BotMind& _bot;
    bool _listener = false;
    Vec3 _listenerAt = Zero;
    MobState _listenerState{};
    bool _listenerNoted = false;
    Postponed _listenerSkips;
    double _listenerSkipsLookAt = 0.0;

    std::optional<double> _hushSince;
    double _hushOffUntil = 0.0;

    bool _evading = false;
    double _evadeSince = 0.0, _evadeOffUntil = 0.0, _evadePlanAt = 0.0;
    double _corneredUntil = 0.0;

    bool _roaring = false;
    Vec3 _roarFrom = Zero, _roarTo = Zero;
    double _roarUntil = 0.0;
};

}
