#pragma once

#include <functional>
#include <queue>
#include <string>

#include "base/Event.h"
#include "base/Task.h"
#include "engine/world/Ref.h"
#include "platform/net/BotPilot.h"

namespace Zuvo::Games::Creative
{

class CreativeAgent;
class CreativeRunner;

/// Builds by a script, and reports how the server answered. Which one depends on the session:
///
/// - a challenge: a small tower, in a lane of its own;
/// - its own island: places, turns, undoes, removes, and waits until all is saved;
/// - that island again in the same process: counts whether everything is still there;
/// - with "-zuvo-bot-pair-role host" or "guest": one lets the other build on its island, and takes it back.
class CreativeBotPilot final : public Platform::IBotPilot, public Tracked
{
public:
    explicit CreativeBotPilot(CreativeRunner& runner);

    void Tick(Platform::BotHands& hands, float dt) override;
    std::string Outcome() const override { return _outcome; }

private:
    void Enter(std::string phase);
    double InPhase() const;
    void End(std::string outcome);

    void Challenge(CreativeAgent& me);
    void Host(CreativeAgent& me);
    void Guest(CreativeAgent& me);
    void Rejoin();
    void Builder(CreativeAgent& me);
    void WriteScript();
    static Task<> Grant(Ref<CreativeBotPilot> pilot, Ref<CreativeAgent> me, std::string userId, bool allow);

    CreativeRunner& _runner;
    const std::string _pairRole;
    std::string _phase = "start";
    double _phaseAt = -1.0;
    double _next = 0.0;
    std::string _outcome;
    Subscription _answers;

    std::queue<std::function<void(CreativeAgent&)>> _script;
    int _resultsSeen = 0, _placedOk = 0;

    // Guest: refusals and blocks before, with and after the right to build
    int _deniedBefore = 0, _builtAsEditor = 0, _deniedAfter = 0;

    // Host
    bool _granted = false, _revoked = false;
    int _hostBlocksAtGrant = -1;
    bool _apiBusy = false;
};

}
