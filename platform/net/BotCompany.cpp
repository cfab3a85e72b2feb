/*
 * Takes a snapshot of who is connected and derives from it how a bot shares work and whom it stays
 * near. Now does the counting, then calls Nearest, which relies on the asking player being set
 * already. The counts and the stored distance don't follow later changes, but Nearest with a
 * filter walks the live players again.
 */
#include "platform/net/BotCompany.h"

#include "platform/core/App.h"
#include "platform/core/social/ChatClient.h"
#include "platform/net/client/SessionCoordinator.h"

namespace Zuvo::Platform
{

namespace
{

/// Metres over the ground.
float Between(const NetPlayer& a, const NetPlayer& b)
{
    const Vec3 way = a.Owner().Position() - b.Owner().Position();
    return std::hypot(way.x, way.z);
}

}

BotCompany BotCompany::Now(const NetPlayer* me)
{
    BotCompany company;
    company._me = me;
    for (const NetPlayer* player : NetPlayer::All())
        if (player->Connected && !(player == me && IsPerson(*player)))
        {
            const bool isPerson = IsPerson(*player);
            ++(isPerson ? company.People : company.Bots);
            // Ordering by user id gives each bot its own place without any messages, as long as
            // all see the same players.
            company._before += !isPerson && me && player->UserId->View() < me->UserId->View();
        }
    company._nearest = company.Nearest([](const NetPlayer&) { return true; });
    if (company._nearest && me)
        company._distance = Between(*company._nearest, *me);
    return company;
}

const NetPlayer* BotCompany::Nearest(const std::function<bool(const NetPlayer&)>& counts) const
{
    const NetPlayer* nearest = nullptr;
    float least = 1e9f;
    for (const NetPlayer* player : NetPlayer::All())
    {
        if (player == _me || !player->Connected || !IsPerson(*player) || !counts(*player))
            continue;
        // Without an asking player all distances are 0, so the first person who counts is
        // returned.
        const float distance = _me ? Between(*player, *_me) : 0.0f;
        if (distance >= least)
            continue;
        least = distance;
        nearest = player;
    }
    return nearest;
}

int BotCompany::ShareOf(int whole) const
{
    if (!HasPeople() || Bots == 0)
        return whole;
    const int common = BotsShareOf(whole);
    // The remainder goes to the first bots in id order. With 7 pieces and 2 bots, 3 are common:
    // one bot gets 2, the other 1.
    return common / Bots + (_before < common % Bots ? 1 : 0);
}

void BotCompany::CallOut(std::string_view phrase)
{
    App* const app = App::Instance();
    const SessionCoordinator* const session = SessionCoordinator::Instance();
    if (app && session && session->Current())
        app->Chat.Send("session:" + session->Current()->SessionId, "QUICK", std::string(phrase), Clock::Real());
}

}
