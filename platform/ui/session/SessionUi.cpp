#include "platform/ui/session/SessionUi.h"

#include "engine/world/Object.h"
#include "platform/core/App.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/ui/UiRoot.h"
#include "platform/ui/session/CheatMenu.h"
#include "platform/ui/session/LoadingCover.h"
#include "platform/ui/session/NameTags.h"

namespace Zuvo::Platform
{

void InstallSessionUi(App& app)
{
    NameTags::Ensure(app.Root, app);
    app.Root.Add<LoadingCover>(app);
    CheatMenu::Install(app);
    SessionCoordinator::Instance()->PlayAgainRefused.Always([](const std::string& why)
    {
        if (UiRoot* ui = UiRoot::Instance())
            ui->Toast(why, true, 5.0f);
    });
}

}
