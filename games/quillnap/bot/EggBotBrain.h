#pragma once

#include "games/quillnap/bot/EggBotSelf.h"
#include "games/quillnap/bot/TestWishes.h"
#include "games/quillnap/bot/jobs/BossFight.h"
#include "games/quillnap/bot/jobs/Express.h"
#include "games/quillnap/bot/jobs/ForestErrands.h"
#include "games/quillnap/bot/jobs/Guarding.h"
#include "games/quillnap/bot/jobs/HomeChores.h"
#include "games/quillnap/bot/jobs/Hunting.h"
#include "games/quillnap/bot/jobs/LyingAbout.h"
#include "games/quillnap/bot/jobs/Racing.h"
#include "games/quillnap/bot/jobs/Raiding.h"
#include "games/quillnap/bot/jobs/Riding.h"
#include "games/quillnap/bot/jobs/Secrets.h"
#include "games/quillnap/bot/jobs/Shopping.h"
#include "games/quillnap/bot/jobs/Slingshot.h"
#include "games/quillnap/bot/jobs/Stalls.h"
#include "games/quillnap/bot/jobs/Training.h"

namespace Zuvo::Games::Quillnap
{

/// Decides what a bot does. Twice a second it goes down a ladder of jobs and takes the first that is worth it; in between it does
/// the one it has, and the chores of its farm. Jobs live in families, each of which knows its own.
class EggBotBrain
{
public:
    EggBotBrain(const EggRunner& room, const std::string& userId, const EggBotOptions& options, IEggBotHands& hands)
        : Self(room, userId, options, hands)
    {
    }

    /// A frame. What the bot does with its controls then stands in `Self`.
    void Tick(const EggAgent& me, double clock, float dt);
    /// The room's answer to a request.
    void OnResult(EggRequest request, ActionResult result);
    /// What has happened to the bot.
    void Hear(const EggEvent& e);

    EggBotSelf Self;

    // The farm, and the eggs for it
    Quillnap::HomeChores HomeChores{*this};
    Quillnap::Shopping Shopping{*this};
    Quillnap::Training Training{*this};
    Quillnap::Raiding Raiding{*this};
    Quillnap::Guarding Guarding{*this};
    Quillnap::Riding Riding{*this};
    // Errands
    Quillnap::Stalls Stalls{*this};
    Quillnap::Secrets Secrets{*this};
    Quillnap::ForestErrands ForestErrands{*this};
    Quillnap::LyingAbout LyingAbout{*this};
    Quillnap::Express Express{*this};
    // Events
    Quillnap::Racing Racing{*this};
    Quillnap::Slingshot Slingshot{*this};
    Quillnap::BossFight BossFight{*this};
    Quillnap::Hunting Hunting{*this};

private:
    void Plan();
    void PlanWithEgg();
    /// What is on for a short while only, and so comes before most else.
    bool EventNow();
    bool ErrandNow();
    bool MischiefNow();
    bool PlazaNow();
    bool StayForChores();
    /// The errand that it is on has still some point.
    bool GoesOn();

    void DoChores();
    void Act();

    TestWishes _wishes{*this};
    double _choresFrom = 0.0;                  ///< Not while the farm still loads.
    std::optional<double> _choresSince;        ///< It stays at home for them.
};

}
