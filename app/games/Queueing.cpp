#include "app/games/Queueing.h"

namespace Zuvo::App
{

Task<> QueueFor(App& app, QueueRequest request)
{
    co_await Matchmaking::Queue(app, std::move(request));
}

}
