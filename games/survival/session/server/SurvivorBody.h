#pragma once

#include "base/Event.h"
#include "games/survival/logic/items/Crafting.h"
#include "games/survival/logic/mission/SurvivalMission.h"
#include "games/survival/session/SurvivalNetState.h"
#include "platform/net/player/MovementRecords.h"

namespace Zuvo::Games::Survival
{

class SurvivalRoom;
class SurvivorAgent;

/// A survivor's body in the mission. Its player asks for actions; here it is checked how near and how fast, and the rules say what
/// comes of them.
///
/// SurvivorBody.cpp is what befalls the body, SurvivorHold.cpp is work that takes time, SurvivorRequests.cpp all else that is
/// asked for.
class SurvivorBody
{
public:
    static constexpr float PickPace = 0.2f, BurnPace = 0.5f, TradePace = 0.4f, PingPace = 2;    ///< Seconds between two requests.

    SurvivorBody(SurvivalRoom& room, SurvivorAgent& agent, Logic::Survivor& survivor);

    Logic::Survivor& Survivor;

    bool IsAlive() const { return Survivor.Vitals.State == LifeState::Alive; }
    void Tick(float dt);
    void Reconnected() { Survivor.Connected = true; }
    void Disconnected();

    // What its player asks for. Requests that come too fast or from too far are dropped without an answer
    void BeginHold(const InteractTarget& target);
    void CancelHold();
    void Trade(uint8_t offer);
    void UpgradeBench();
    void Craft(RecipeId recipe);
    void BurnFromStock(ItemId item);
    void UseItem(ItemId item);
    void DropItem(ItemId item);
    void Strike();
    void Ping(const Vec3& position, PingKind kind);

private:
    Vec3 Position() const;
    void Played(const Platform::InputCmd& cmd, bool sprinted);
    void TickCold(float dt);
    void WatchLife();
    void Mirror();
    void MirrorInventory();

    // Work that takes time
    bool IsNear(const Vec3& place, float extra) const;
    float HoldDuration(const InteractTarget& target) const;
    void ProcessHold(float dt);
    void Complete(const InteractTarget& target);
    ActionResult ReviveHeld(float dt);
    ActionResult WorkOnRadio(float dt);
    void PickUp(int groundId);
    void Fish(int pond);
    void Tend(int plot);
    void HelpScout(int scout);

    void Shoot(ItemId weapon);
    /// Takes the turn when it has come.
    static bool IsDue(float& cooldown, float pace);

    SurvivalRoom& _room;
    SurvivorAgent& _agent;
    Subscription _stepped;

    InteractTarget _hold;
    float _held = 0;                        ///< Seconds.
    float _awaited = 0;                     ///< Seconds since the player, still on the way, asked for it.
    LifeState _life = LifeState::Alive;     ///< At the last step.
    int _slow = 0;                          ///< Per cent.
    struct
    {
        float Strike = 0, Shoot = 0, Ping = 0, Pick = 0, Burn = 0, Trade = 0;
    } _cooldowns;    ///< Seconds left.
};

}
