#pragma once

#include <memory>

#include "games/gloamforge/bot/BotMind.h"

namespace Zuvo::Games::Gloamforge
{

/// Plays a stage as a person who knows the game does: gathers and crafts by day, fetches crystals as they wake, gets away from what it
/// can't fight. It reads what its client is told, and asks the server as a player's controls do.
///
/// Here is a frame of it. What it does in one stands with its concerns; BotMind.h lists them.
class CraftBotPilot final : public Platform::IBotPilot
{
public:
    explicit CraftBotPilot(CraftRunner& runner);

    void Tick(Platform::BotHands& hands, float dt) override;
    std::string Outcome() const override { return _outcome; }

    const BotMind& Mind() const { return *_mind; }
    /// 0 to 1, by the user's id.
    static float SkillOf(std::string_view userId);

private:
    bool Attach();
    Moment Look(Platform::BotHands& hands) const;
    void Play(const Moment& m);
    bool RestIfDown();
    void Feel(const Moment& m);
    void ForgetSkips();
    void Finish();
    void TestSwitches(const Moment& m);

    void OnResult(ActionResult result, uint32_t request);
    void OnStageEvent(const StageEventNet& event);
    void OnMine(const StageEventNet& event);

    CraftRunner& _runner;
    const std::unique_ptr<BotMind> _mind;
    std::string _outcome;
    std::vector<Subscription> _listening;
    bool _isReady = false;               ///< Has read the island.

    bool _wasDown = false;
    DayPart _part = DayPart::Day;
    Vec3 _lastFeet = Zero;
    int _lastArrows = 0;
    std::vector<DebugCommand> _commands;    ///< Still to send.
};

}
