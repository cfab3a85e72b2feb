#include "platform/ui/ShareResultButton.h"

#include "engine/world/Tasks.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/social/FeedClient.h"
#include "platform/ui/Ui.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Platform
{

namespace
{

constexpr std::string_view SharedClass = "btn--shared";

Task<> Share(App& app, Ref<Button> button, std::string sessionId)
{
    button->SetEnabled(false);
    std::string problem;
    try
    {
        co_await app.Feed.ShareResultAsync(sessionId);
    }
    catch (const ApiException& failure)
    {
        problem = ErrorText::For(app.Loc, failure);
    }
    if (!problem.empty() && UiRoot::Instance())
        UiRoot::Instance()->Toast(problem, true);
    if (!button)
        co_return;
    button->SetEnabled(!problem.empty());
    if (!problem.empty())
        co_return;
    button->SetText(app.Loc.T("feed.shared"));
    button->AddClass(SharedClass);
}

}

std::shared_ptr<Button> ShareResultButton::Create(App& app, std::string sessionId)
{
    const auto self = std::make_shared<Ref<Button>>();
    auto button = Ui::Button(app.Loc.T("feed.share_result"),
                             [&app, self, sessionId = std::move(sessionId)] { Start(Share(app, *self, sessionId)); }, "btn--ghost");
    *self = button.get();
    button->SetEnabled(false);
    return button;
}

void ShareResultButton::Ready(Button* button)
{
    if (button && !button->HasClass(SharedClass))
        button->SetEnabled(true);
}

}
