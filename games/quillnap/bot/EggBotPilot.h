#pragma once

#include <memory>

#include "engine/world/Ref.h"
#include "games/quillnap/bot/EggBotSelf.h"
#include "platform/net/BotPilot.h"

namespace Zuvo::Games::Quillnap
{

class EggBotBrain;

/// A thief of the valley without a person: it sees what its client is told, and asks as a person's controls do.
///
/// It joins brain and room: turns the brain's wishes into requests, hands it the answers, and tells at the end how it went.
class EggBotPilot final : public Platform::IBotPilot, public IEggBotHands
{
public:
    explicit EggBotPilot(EggRunner& room);
    ~EggBotPilot() override;

    void Tick(Platform::BotHands& hands, float dt) override;
    /// The bot plays on when it is done.
    std::string Outcome() const override { return _isDone ? Line() : std::string(); }
    /// What it has achieved so far, each number with its name.
    std::string Line() const;

    /// None before its player has come.
    const EggBotBrain* Brain() const { return _brain.get(); }

private:
    void Ask(EggRequest request, int arg) override;
    void Offer(int petA, int petB, int petC) override;
    void LabOffer(int slotA, int slotB, int slotC) override;

    void Attach(EggAgent& me);
    void OnMessage(EggMessage message, int value) const;
    bool IsTimeUp(double clock) const;

    const EggBotOptions _options = EggBotOptions::FromLaunch();
    EggRunner& _room;
    Ref<EggAgent> _me;
    std::unique_ptr<EggBotBrain> _brain;
    std::vector<Subscription> _listening;
    std::optional<double> _startedAt, _rebornAt;
    bool _isDone = false;
};

}
