#include "games/creative/session/PlotVisit.h"

#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/account/AccountService.h"
#include "platform/core/social/Matchmaking.h"
#include "platform/logic/GameIds.h"
#include "platform/ui/Refusals.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Games::Creative
{

using namespace Platform;

Task<> GoToPlot(App& app, std::string ownerId)
{
    QueueRequest request = Matchmaking::RequestFor(app, Platform::Logic::GameIds::Creative, Matchmaking::Quick);
    request.Target = ownerId.empty() ? app.Account.UserId() : ownerId;
    const bool going = co_await TryOrTell(app, WithoutAnswer(Matchmaking::Queue(app, std::move(request))), 5.0f, EnterTexts);
    if (UiRoot* ui = UiRoot::Instance(); ui && going)
        ui->Toast(app.Loc.T("creative.going"));
}

}
