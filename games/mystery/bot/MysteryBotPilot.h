#pragma once

#include <string>

#include "base/Event.h"
#include "games/mystery/bot/BotMind.h"
#include "platform/net/BotPilot.h"

namespace Zuvo::Games::Mystery
{

class MysteryClient;
class MysteryRunner;

/// Plays a whole match like a person. It knows no more than one: it shows its mind what its client sees, and acts through the same
/// controls.
class MysteryBotPilot final : public Platform::IBotPilot, private IBotRequests
{
public:
    explicit MysteryBotPilot(MysteryRunner&);

    void Tick(Platform::BotHands& hands, float dt) override;
    std::string Outcome() const override;

private:
    void Report(const BotSight& s) const;
    void Hear(const MysteryClient& client, int speaker, const std::string& line);

    void Say(ChatChannel channel, const Phrase& phrase) override;
    void Vote(int target) override;
    void Sabotage(SabotageKind kind) override;

    BotMind _mind;
    double _nextReport = 0.0;
    bool _listens = false;
    Subscription _listening;
};

}
