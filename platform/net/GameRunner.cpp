#include "platform/net/GameRunner.h"

namespace Zuvo::Platform
{

Task<> GameRunner::ServerLoad(const SessionAssignment&)
{
    co_return;
}

Task<> GameRunner::ServerPlayerSaved(std::string)
{
    co_return;
}

Task<> GameRunner::ServerBeforeClose()
{
    co_return;
}

void GameRunner::Created()
{
    WorldSlot<GameRunner>::Set(*this);
}

void GameRunner::MarkStarted()
{
    if (IsServer())
        Started.Raise();
}

void GameRunner::Finish(const GameOutcome& outcome)
{
    if (IsServer())
        Finished.Raise(outcome);
}

}
