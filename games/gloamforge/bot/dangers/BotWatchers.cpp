/*
 * Keeps the bot's look off Watchers that are not hunting it. IsInLine tells beforehand whether a
 * yaw would meet one, and Guard corrects the look wanted for the frame, so it belongs after
 * whatever sets that look. In the far isles pitch counts too: Guard first looks further down, then
 * turns aside, and leaves the result in _pitch for SendPitch. Elsewhere it only turns. A Watcher
 * that hunts the bot is left out of all this, since it may be faced and fought.
 */
#include "games/gloamforge/bot/dangers/BotWatchers.h"

#include "games/gloamforge/bot/BotMind.h"
#include "platform/logic/Flat.h"

namespace Zuvo::Games::Gloamforge
{

using Platform::Logic::Flat::DistanceXZ;
using Platform::Logic::Flat::LengthXZ;

namespace
{

constexpr float WatcherKeepOff = 15.0f;                        ///< Degrees between a look and a Watcher.
constexpr float WatcherOnUs = 3.5f;                            ///< Metres; an angry one that is nearer is after the bot.
constexpr float PitchSteps[]{18.0f, 40.0f, 60.0f, 80.0f};      ///< Looks down, the first being comfortable.
constexpr float BuildPitch = 70.0f;

bool SeesWatcher(const Moment& m, const MobNet& mob)
{
    // Either the head or the middle of the body in view is enough.
    return m.World.LineOfSight(m.Eye(), mob.Position() + Up * Gaze::WatcherHead) || BotSenses::InSight(m, mob);
}

}

// Whom it hunts

void BotWatchers::NoteAngry(uint16_t watcher)
{
    _myWatcher = watcher;
    _myWatcherSince = _bot.Now();
    _bot.Say("a Watcher hunts me (creature {})", watcher);
}

bool BotWatchers::MyWatcher(const MobNet& mob, const Vec3& feet) const
{
    if (mob.Kind != MobKind::Watcher)
        return false;
    // The one noted by NoteAngry counts at any distance, and also while stunned. Any other must be
    // angry and within 3.5 m.
    if (mob.Id == _myWatcher)
        return mob.State == MobState::Angry || mob.State == MobState::Stunned;
    return mob.State == MobState::Angry && Flat::DistanceXZ(mob.Position(), feet) <= WatcherOnUs;
}

void BotWatchers::ForgetWatcher(double now)
{
    constexpr double NotBefore = 2.0;
    // Zero stands for no Watcher. The 2 s give the creature's state time to show the anger that
    // was noted.
    if (_myWatcher == 0 || now - _myWatcherSince < NotBefore)
        return;
    const MobNet* const mob = _bot.FindMob(_myWatcher);
    if (mob && (mob->State == MobState::Angry || mob->State == MobState::Stunned))
        return;
    _bot.Say("the Watcher (creature {}) hunts me no more", _myWatcher);
    _myWatcher = 0;
}

bool BotWatchers::IsInLine(const Moment& m, float yaw)
{
    if (m.Spec.Realm != Realm::FarIsles)
        return WatcherInLine(m, yaw).has_value();
    if (m.Me.Pumpkin || IsleWatchers(m).empty())
        return false;
    const float base = BasePitch(m);
    // In the way only if no pitch step gets past, since Guard can still look further down. While
    // building, the steps become 70, 70, 70 and 80.
    return std::ranges::all_of(PitchSteps, [&](float pitch) { return InCone(yaw, std::max(pitch, base)); });
}

void BotWatchers::Guard(const Moment& m)
{
    std::optional<float> yaw = BotAim::YawOf(m.Hands);
    if (!yaw)
        yaw = _bot.Aim.Yaw();
    // The far isles are handled even without a yaw, because the pitch has to be set in any case.
    if (m.Spec.Realm == Realm::FarIsles)
        GuardIsleWatchers(m, yaw);
    else if (yaw)
        GuardWatchers(m, *yaw);
}

// Anywhere else

/// The bearing of the Watcher that a look would meet.
std::optional<float> BotWatchers::WatcherInLine(const Moment& m, float yaw) const
{
    constexpr float WatcherRange = 33.0f, Overhead = 0.3f;
    std::optional<float> toward;
    // Starting at 15 degrees makes this both the limit and the best so far: one 20 degrees off is
    // ignored, and of two at 12 and 5 the second is returned.
    float least = WatcherKeepOff;
    for (const MobNet& mob : _bot.Runner.Mobs)
    {
        if (mob.Kind != MobKind::Watcher || mob.State == MobState::Crumble || MyWatcher(mob, m.Feet))
            continue;
        const float distance = Flat::DistanceXZ(m.Feet, mob.Position()), bearing = HeadingOf(mob.Position() - m.Feet);
        const float off = std::abs(DeltaAngle(yaw, bearing));
        if (distance < Overhead || distance > WatcherRange || off >= least || !SeesWatcher(m, mob))
            continue;
        toward = bearing;
        least = off;
    }
    return toward;
}

void BotWatchers::GuardWatchers(const Moment& m, float yaw) const
{
    constexpr float WatcherAside = 30.0f;
    constexpr int Turns = 3;
    std::optional<float> met = WatcherInLine(m, yaw);
    if (!met)
        return;
    for (int turn = 0; met && turn < Turns; ++turn)
    {
        // With a Watcher at bearing 90 the look goes to 120 or 60. That is twice the 15 degrees
        // needed, but it may meet another one, hence the new check.
        yaw = *met + (DeltaAngle(*met, yaw) >= 0.0f ? WatcherAside : -WatcherAside);
        met = WatcherInLine(m, yaw);
    }
    // If three turns have not found a free yaw, the bot turns its back on the last one met.
    m.Hands.Look = Wrap(met ? *met + 180.0f : yaw, 360.0f);
}

// The far isles

float BotWatchers::BasePitch(const Moment& m) const
{
    return _bot.Building.BuildsNow(m.Now) ? BuildPitch : PitchSteps[0];
}

const std::vector<BotWatchers::Seen>& BotWatchers::IsleWatchers(const Moment& m)
{
    constexpr float StareSlack = 3.0f, Overhead = 0.3f;
    constexpr size_t Most = 8;
    // Worked out once per moment, however many callers ask. Blockers, InCone and Stares read _seen
    // and _stareFar, so this has to be called before them in each frame.
    if (std::exchange(_seenAt, m.Now) == m.Now)
        return _seen;
    _seen.clear();
    _stareFar = Gaze::StareFarFor(&m.Spec, CraftWeather::FogNow(m.Spec, m.Clock), m.Clock.Part == DayPart::Day);
    for (const MobNet& mob : _bot.Runner.Mobs)
    {
        if (mob.Kind != MobKind::Watcher || mob.State == MobState::Crumble || _seen.size() >= Most || MyWatcher(mob, m.Feet))
            continue;
        const Vec3 way = mob.Position() + Up * Gaze::WatcherHead - m.Eye();
        const float distance = glm::length(way), across = Flat::LengthXZ(way);
        if (distance < WatcherOnUs || across < Overhead || distance > _stareFar + StareSlack || !SeesWatcher(m, mob))
            continue;
        _seen.push_back({HeadingOf(way), std::atan2(way.y, across) * RadToDeg, mob.Position()});
    }
    return _seen;
}

/// The bearings of those whose eyes a look with that pitch could meet.
std::vector<float> BotWatchers::Blockers(float pitch) const
{
    constexpr float Tolerance = 31.0f;    // the server's, and a margin
    std::vector<float> bearings;
    for (const Seen& seen : _seen)
        if (std::abs(seen.Elevation + pitch) <= Tolerance)
            bearings.push_back(seen.Bearing);
    return bearings;
}

bool BotWatchers::InCone(float yaw, float pitch) const
{
    return std::ranges::any_of(Blockers(pitch), [&](float bearing) { return std::abs(DeltaAngle(yaw, bearing)) < WatcherKeepOff; });
}

bool BotWatchers::Stares(const Moment& m, float yaw, float pitch) const
{
    return std::ranges::any_of(_seen, [&](const Seen& seen) {
        // The game's own rule for a look, with 1 m added to the range. It backs up the rougher
        // test of InCone.
        return Gaze::LooksAt(m.World, {m.Eye(), yaw, pitch}, seen.Feet, _stareFar + 1.0f, Gaze::StareUsesPitch(&m.Spec));
    });
}

std::optional<float> BotWatchers::FreeYaw(float wanted, std::span<const float> bearings, float keepOff)
{
    constexpr float Step = 5.0f;
    // Tries both sides in growing steps, so the smallest turn wins. Wanted 90 with a bearing at 95
    // and 15 to keep: 90, 95, 85 and 100 fail, and 80 is free.
    for (float turn = 0.0f; turn <= 180.0f; turn += Step)
        for (const float yaw : {wanted + turn, wanted - turn})
            if (std::ranges::none_of(bearings, [&](float bearing) { return std::abs(DeltaAngle(yaw, bearing)) < keepOff; }))
                return Wrap(yaw, 360.0f);
    return std::nullopt;
}

void BotWatchers::GuardIsleWatchers(const Moment& m, std::optional<float> yaw)
{
    constexpr float StraightDown = 89.0f;
    const float base = BasePitch(m);
    // Set before the early return, so that a steeper pitch from an earlier frame does not linger.
    _pitch = base;
    if (m.Me.Pumpkin || !yaw || IsleWatchers(m).empty())
        return;
    // First choice: keep the yaw, which the work at hand may need, and only look further down.
    for (const float step : PitchSteps)
        if (const float pitch = std::max(step, base); !InCone(*yaw, pitch) && !Stares(m, *yaw, pitch))
        {
            _pitch = pitch;
            return;
        }
    // Only when no pitch helps does the bot turn aside, again with the most comfortable pitch
    // first.
    for (const float step : PitchSteps)
    {
        const float pitch = std::max(step, base);
        const std::optional<float> free = FreeYaw(*yaw, Blockers(pitch), WatcherKeepOff);
        if (!free || Stares(m, *free, pitch))
            continue;
        m.Hands.Look = free;
        _pitch = pitch;
        return;
    }
    _pitch = StraightDown;
}

void BotWatchers::SendPitch(const Moment& m)
{
    constexpr double PitchResend = 1.5, ChangeAfter = 0.1;
    constexpr float Change = 2.0f;
    // Measured against the last pitch sent, so small changes add up until they reach 2 degrees.
    // Such a change goes out 0.1 s after the last message at the earliest; otherwise the pitch is
    // repeated every 1.5 s.
    const bool changed = !_sentPitch || std::abs(*_sentPitch - _pitch) >= Change;
    if (m.Now - _pitchSentAt < (changed ? ChangeAfter : PitchResend))
        return;
    m.Me.LookRpc(static_cast<int8_t>(RoundToInt(_pitch)));
    _sentPitch = _pitch;
    _pitchSentAt = m.Now;
}

}
