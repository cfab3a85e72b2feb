#pragma once

#include <vector>

#include "games/survival/hud/SurvivalWords.h"
#include "games/survival/hud/Warnings.h"

namespace Zuvo::Games::Survival
{

/// Puts into words what the server answers this player, and what it tells everybody.
class SurvivalNews
{
public:
    SurvivalNews(const Platform::App& app, const SurvivalWords& say, SurvivalRunner& session, Warnings& warnings);

    /// Answers come through the player's body, which may come and go.
    void Follow(SurvivorAgent* me);

    std::string TextOf(const Feedback& told) const;
    static bool IsBad(const Feedback& told);

private:
    void OnFeedback(const Feedback& told);
    void OnGems(int more);
    void OnPing(const Vec3& place, PingKind kind) const;
    std::string WalkerText(const Feedback& told) const;

    void OnScout(ScoutAsk ask, ActionResult result, int scout) const;
    void OnTrade(ActionResult result, int offer) const;
    void TellIfFull(ItemId item, int count) const;
    void OnBench(ActionResult result) const;
    void OnGrind(int scrap) const;
    void OnFish(FishOutcome outcome, ItemId item, int count);
    void OnTend(TendResult result, ItemId item, int count) const;
    void OnShot(ShotResult result) const;
    void OnFire(ActionResult result) const;

    const Platform::App& _app;
    const SurvivalWords& _say;
    SurvivalRunner& _session;
    Warnings& _warnings;
    Ref<SurvivorAgent> _me;
    std::vector<Subscription> _everybody, _mine;
    bool _toldCast = false;
    GemReason _gemsFor{};    ///< Why the next gems come.
};

}
