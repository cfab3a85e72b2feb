#include "platform/ui/session/FeedInvite.h"

#include "engine/world/Tasks.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/social/FeedClient.h"
#include "platform/ui/Refusals.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Platform
{

namespace
{

void SayPosted(const App& app)
{
    if (UiRoot* ui = UiRoot::Instance())
        ui->Toast(app.Loc.T("feed.invite_posted"));
}

}

void FeedInvite::Post()
{
    if (_posted)
        return SayPosted(_app);
    Start(Send(_app, *this));
}

Task<> FeedInvite::Send(App& app, Ref<FeedInvite> invite)
{
    const bool posted = co_await TryOrTell(app, WithoutAnswer(app.Feed.InviteAsync({})));
    if (!posted)
        co_return;
    if (invite)
        invite->_posted = true;
    SayPosted(app);
}

}
