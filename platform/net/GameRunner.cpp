#include "platform/net/GameRunner.h"

namespace Zuvo::Platform
{

namespace
{

struct NoRoom final : GameRoom
{
    void Tick() override {}
    // A runner without a room thus admits new players by default.
    bool HasSeat() const override { return true; }
    void PlayerJoined(const PlayerIdentity&) override {}
    void PlayerLeft(const PlayerIdentity&) override {}
};

}

Task<> GameRunner::ServerLoad(const SessionAssignment&)
{
    co_return;
}

void GameRunner::Created()
{
    WorldSlot<GameRunner>::Set(*this);
}

void GameRunner::Update()
{
    if (IsSpawned())
        Answering().Tick();
}

GameRoom& GameRunner::Answering() const
{
    // One object can serve all runners, as it holds no state.
    static NoRoom none;
    GameRoom* const room = ServerRoom();
    return room ? *room : none;
}

void GameRunner::MarkStarted()
{
    // On clients the call passes without effect, so shared game code may make it on either side.
    if (IsServer())
        Started.Raise();
}

void GameRunner::Finish(const GameOutcome& outcome)
{
    if (IsServer())
        Finished.Raise(outcome);
}

}
