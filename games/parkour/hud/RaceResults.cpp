#include "games/parkour/hud/RaceResults.h"

#include "base/Text.h"
#include "engine/world/Tasks.h"
#include "games/parkour/RunnerAgent.h"
#include "games/parkour/world/Confetti.h"
#include "games/parkour/world/ParkourWorld.h"
#include "platform/audio/AudioDirector.h"
#include "platform/core/ApiClient.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/net/player/NetPlayer.h"
#include "platform/ui/Refusals.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Games::Parkour
{

using namespace Platform;

namespace
{

Task<> Publish(App& app, std::string levelId, Ref<Element> button)
{
    if (button)
        button->SetEnabled(false);
    const bool done = co_await Platform::Tell(app, WithoutAnswer(app.Api.Post<JsonObject>("/v1/levels/" + levelId + "/submit")));
    if (UiRoot* ui = UiRoot::Instance(); done && ui)
        ui->Toast(app.Loc.T("level.submitted"));
    else if (button)
        button->SetEnabled(true);
}

}

RaceResults::RaceResults(App& app, const ParkourRunner& session, Element& hud, const std::map<int, std::string>& names, const StandingNet* mine)
    : _app(app), _panel(app, hud, 4)
{
    LookBack(session);
    if (AudioDirector* audio = AudioDirector::Instance())
        audio->Stinger(!mine || !mine->Finished ? "lose" : mine->Place == 1 ? "win" : "fanfare", 0.8f);

    Element& panel = _panel.Root();
    panel.Add(Ui::Label(app.Loc.T("parkour.results"), "title"));
    Element& list = panel.Add(Ui::Scroll());
    list.Style().FlexShrink(1);
    for (const StandingNet& standing : session.Standings)
        list.Add(Ui::Label(LineOf(standing, names), "result", &standing == mine ? "result--me" : ""));
    _panel.AddRewards();
    _panel.Rewarded.Always([](const RewardDto& rewards)
    {
        if (AudioDirector* audio = AudioDirector::Instance(); audio && rewards.Progress && rewards.Progress->NewBestTime)
            audio->Play("chime", 0.8f);
    });
    const SessionCoordinator* coordinator = SessionCoordinator::Instance();
    const SessionJoinDto* current = coordinator ? coordinator->Current() : nullptr;
    if (!session.Playtest || !mine || !mine->Finished || !current || !current->MapId.starts_with(ParkourRunner::LevelMapPrefix))
    {
        _panel.AddButtons({}, !session.Playtest);
        return;
    }
    const auto button = std::make_shared<Ref<Element>>();
    const std::string levelId = current->MapId.substr(ParkourRunner::LevelMapPrefix.size());
    Element& row = _panel.AddButtons({{app.Loc.T("level.publish_now"), [&app, levelId, button] { Start(Publish(app, levelId, *button)); }, true}}, false);
    *button = row.Child(0);
}

void RaceResults::LookBack(const ParkourRunner& session) const
{
    for (const NetPlayer* player : NetPlayer::All())
    {
        const RunnerAgent* agent = player->Owner().Get<RunnerAgent>();
        const StandingNet* standing = agent ? session.StandingOf(agent->RunnerIndex) : nullptr;
        if (standing && standing->Finished && player->Animator())
            player->Animator()->Emote = Emote::Cheer;
    }
    ThirdPersonCamera* camera = _app.CurrentCamera();
    if (!camera)
        return;
    // Close to the finishers whom the server lines up, so that they stand beside the panel. On players' courses it lines nobody up.
    const float behind = session.Layout()->UserMade ? 1.8f : 0.8f;
    camera->Target = nullptr;
    camera->Owner().SetPose(session.Layout()->Finish() + Vec3(0.0f, 2.0f, behind), Euler(9.0f, 180.0f, 0.0f));
    if (ParkourWorld* world = session.CourseWorld())
        ThrowConfetti(world->Owner(), session.Layout()->Finish() - Forward * 5.0f);
}

std::string RaceResults::LineOf(const StandingNet& standing, const std::map<int, std::string>& names) const
{
    const Loc& loc = _app.Loc;
    const auto found = names.find(standing.RunnerIndex);
    const std::string place = loc.Number(standing.Place), name = found == names.end() ? "" : Isolate(found->second);
    return standing.Finished ? loc.T("parkour.result_line", {place, name, loc.Duration(standing.Time)})
                             : loc.T("parkour.result_dnf", {place, name, loc.Number(standing.Checkpoints)});
}

}
