#include "platform/ui/session/Leaving.h"

#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Platform
{

void Leaving::Now()
{
    if (SessionCoordinator* session = SessionCoordinator::Instance())
        session->Leave();
}

void Leaving::Ask(std::string_view body)
{
    const Loc& loc = App::Instance()->Loc;
    UiRoot::Instance()->Modal(loc.T("session.leave_title"), loc.T(body),
                              {{loc.T("common.cancel"), nullptr}, {loc.T("session.leave"), Now, true}});
}

}
