#pragma once

#include <functional>
#include <memory>

#include "games/scp/bot/Bot.h"

namespace Zuvo::Games::Scp
{

/// What there is to know about one anomaly, and what it can change of a bot's play. One that nobody wrote down changes nothing.
class Lesson
{
public:
    virtual ~Lesson() = default;

    // Everything that looks like the anomaly, in every game: the mimic takes shapes

    /// In each step, for each of them.
    virtual void Meet(Bot&, const AnomalyNet&) {}
    /// Whether the bot must run from this one.
    virtual bool Chases(const Bot&, const AnomalyNet&) const { return false; }
    /// What the bot gets away from when this one chases it.
    virtual Vec3 DangerOf(const Bot&, const AnomalyNet& anomaly) const { return anomaly.Position(); }
    /// Whether the bot had better walk round this one.
    virtual bool IsInTheWay(const AnomalyNet&) const { return false; }

    // In the anomaly's own game, in the order of a step

    virtual void Hear(Bot&, const SiteEventNet&) {}
    struct Lights
    {
        bool Flashlight, NightVision;
    };
    /// What to see by. Nothing shines on an empty battery.
    virtual Lights Wanted(const Bot&, bool isDark) { return {isDark, false}; }
    virtual void React(Bot&) {}
    /// Begins or keeps what can't wait, even while the bot runs away. False when there is nothing.
    virtual bool Urgent(Bot&) { return false; }
    /// The same for what is worth a detour as long as nothing chases the bot.
    virtual bool Chance(Bot&) { return false; }
    /// Once the bot knows where it walks.
    virtual void Act(Bot&) {}
};

/// All lessons of one bot.
class Lessons
{
public:
    using Maker = std::function<std::unique_ptr<Lesson>()>;

    Lessons();

    Lesson& On(AnomalyKind kind) const { return *_lessons[static_cast<size_t>(kind)]; }

    /// `const bool Learned = Lessons::Add<YarnLesson>(AnomalyKind::Yarn);`
    template <typename T>
    static bool Add(AnomalyKind kind)
    {
        Makers()[static_cast<size_t>(kind)] = [] { return std::make_unique<T>(); };
        return true;
    }

private:
    static constexpr size_t Kinds = 256;    ///< As many as its byte can tell apart.

    static std::array<Maker, Kinds>& Makers();

    std::array<std::unique_ptr<Lesson>, Kinds> _lessons;
};

}
