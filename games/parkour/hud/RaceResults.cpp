#include "games/parkour/hud/RaceResults.h"

#include "base/Text.h"
#include "games/parkour/RunnerAgent.h"
#include "games/parkour/world/Confetti.h"
#include "games/parkour/world/ParkourWorld.h"
#include "platform/audio/AudioDirector.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/net/player/NetPlayer.h"

namespace Zuvo::Games::Parkour
{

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
    _panel.AddButtons({}, !session.Playtest);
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
    camera->Target = nullptr;
    camera->Owner().SetPose(session.Layout()->Finish() + Vec3(0.0f, 2.0f, 1.8f), Euler(9.0f, 180.0f, 0.0f));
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
