#pragma once

#include "base/Task.h"
#include "engine/world/Ref.h"

namespace Zuvo::Platform
{

class App;

/// The invitation to come along that a game's HUD posts to the player's feed. One is enough for a visit: later presses only say that
/// it is there.
class FeedInvite : public Tracked
{
public:
    explicit FeedInvite(App& app) : _app(app) {}

    void Post();

private:
    static Task<> Send(App& app, Ref<FeedInvite> invite);

    App& _app;
    bool _posted = false;
};

}
