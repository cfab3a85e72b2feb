#include "app/games/Places.h"

#include "app/Refusals.h"
#include "app/games/Queueing.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/account/AccountService.h"
#include "platform/logic/GameIds.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::App
{

namespace
{

constexpr RefusalText Texts[] = {
    {"NOT_PARTY_LEADER", "party.leader_starts"}, {"MEMBERS_NOT_READY", "party.not_ready"}, {"PLOT_CLOSED", "creative.plot_closed"}};

}

Task<> Places::GoToPlot(App& app, std::string ownerId)
{
    QueueRequest request = RequestFor(app, Logic::GameIds::Creative, "QUICK");
    request.Target = ownerId.empty() ? app.Account.UserId() : ownerId;
    const bool going = co_await Tell(app, QueueFor(app, std::move(request)), 5.0f, Texts);
    if (UiRoot* ui = UiRoot::Instance(); ui && going)
        ui->Toast(app.Loc.T("creative.going"));
}

}
