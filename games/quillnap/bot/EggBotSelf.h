#pragma once

#include <functional>
#include <optional>
#include <string>

#include <fmt/format.h>

#include "games/quillnap/bot/EggBotNav.h"
#include "games/quillnap/bot/EggBotOptions.h"
#include "games/quillnap/bot/EggBotSkill.h"
#include "games/quillnap/bot/EggBotTally.h"
#include "games/quillnap/bot/EggBotView.h"
#include "games/quillnap/bot/Job.h"
#include "platform/logic/SimRandom.h"

namespace Zuvo::Games::Quillnap
{

/// How a bot asks for things: by the same requests as a person's controls.
class IEggBotHands
{
public:
    virtual ~IEggBotHands() = default;
    virtual void Ask(EggRequest request, int arg) = 0;
    /// Three pets at the altar.
    virtual void Offer(int petA, int petB, int petC) = 0;
    /// Eggs of three incubators at the laboratory.
    virtual void LabOffer(int slotA, int slotB, int slotC) = 0;
};

/// What all families of jobs share: who the bot is, what it sees, its legs and hands, and the job that it has.
///
/// Times are the bot's own clock in seconds, unless they come from the view.
class EggBotSelf
{
public:
    EggBotSelf(const EggRunner& room, std::string userId, const EggBotOptions& options, IEggBotHands& hands);

    const std::string UserId;
    const EggBotOptions Options;
    const EggBotSkill Skill;
    EggBotView View;
    EggBotNav Nav;
    EggBotTally Tally;
    Platform::Logic::SimRandom Random;
    IEggBotHands& Hands;

    // This frame
    void Begin(const EggAgent& me, double clock, float dt);
    double Clock = 0.0;
    double StaySeconds = 0.0;      ///< Until the run is over; infinite for a pool bot.
    Vec3 Move = Zero;              ///< What the bot does with its stick,
    std::optional<float> Look;     ///< its camera
    bool Jump = false;             ///< and its jump button.

    // The job
    Job Current() const { return _job; }
    const std::string& Why() const { return _why; }
    bool Is(Job job) const { return _job == job; }
    double Age() const { return Clock - _since; }
    /// The same job goes on, whatever the reason.
    void Set(Job job, std::string why);
    /// Only if it is still the current one. The bot thinks anew at once.
    void Finish(Job job, std::string_view why);
    void PlanNow() { NextPlan = 0.0; }
    double NextPlan = 0.0;
    /// In the middle of something: an egg half taken, a vault half open. Jobs set it, and lose it when they end.
    bool Busy = false;
    /// It won't leave what it does for things that lie about.
    bool Engaged() const;

    // On foot
    /// True when it is there.
    bool Walk(const Vec3& goal, float arrive, const BotWay& way = {});
    void Stand();
    void Head(const Vec3& way);
    void LookAt(const Vec3& p) { Look = HeadingOf(p - View.Position); }
    void Glance();
    /// People hesitate: not when it matters, and good players less.
    bool Hesitates() const { return Clock < _pauseUntil; }
    void MaybeHesitate();
    float DistanceTo(const Vec3& p) const;
    float TripTo(const Vec3& p) const { return BotGround::TripLength(View.Position, p); }
    /// Metres a second with free hands: on the mount that it has or would take.
    float TripSpeed() const;
    float CarrySpeed(float rideFactor) const { return Economy::RunSpeed(View.SpeedStat, true, false, rideFactor, false); }
    float FrameStep() const { return _frameStep; }
    /// Speed factor of the mount that it rides, or would take for a longer way.
    float PlannedRideFactor() const;

    // Asking
    /// False when it has asked too much lately: then nothing was sent.
    bool Ask(EggRequest request, int arg = 0);
    bool Spend();
    /// Errands ask once, wait for the answer, and ask from a stand.
    bool AskErrand(EggRequest request, int arg = 0, double answerWithin = 2.5);
    bool MayAskErrand(double answerWithin = 2.5) const;
    void ErrandAsked(EggRequest request);
    void ErrandAnswered(EggRequest request);
    /// Counts a refusal that may pass. False when it was one too many.
    bool TryAgain(int tries) { return ++_tries < tries; }
    void ForgetErrand();
    bool StoodStill() const { return Clock - _stillSince >= SettleSeconds; }
    bool HomeSettled() const { return _homeSince && Clock - *_homeSince >= SettleSeconds; }
    double HomeFor() const { return _homeSince ? Clock - *_homeSince : 0.0; }

    static constexpr double SettleSeconds = 0.35;    ///< Standing, before it asks.
    static constexpr float BossRadius = 2.3f;        ///< Radius of a rift's boss.

    template <typename... Args>
    void Say(fmt::format_string<Args...> text, Args&&... args) const
    {
        if (Options.Debug)
            Log(fmt::format(text, std::forward<Args>(args)...));
    }

private:
    static void Log(const std::string& line);

    Job _job = Job::Wait;
    std::string _why = "start";
    double _since = 0.0;

    float _frameStep = 0.0f;       ///< Metres that it runs in this frame.
    Vec3 _lastPosition = Zero;
    double _stillSince = 0.0;
    std::optional<double> _homeSince;
    double _pauseUntil = -1.0, _nextPause = 0.0;
    float _glance;
    double _nextGlance = 0.0;

    float _tokens = 6.0f;
    double _tokensAt = 0.0;
    std::optional<double> _askedAt;    ///< While an errand's answer is due.
    EggRequest _asked{};
    double _answeredAt = -100.0;
    int _tries = 0;
};

}
