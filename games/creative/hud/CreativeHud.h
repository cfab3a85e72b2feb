#pragma once

#include <memory>
#include <optional>

#include "engine/world/Component.h"
#include "games/creative/session/BuildResult.h"
#include "platform/ui/TouchControls.h"

namespace Zuvo::Platform
{
class App;
}

namespace Zuvo::Games::Creative
{

class BlockPalette;
class BuildTips;
class ChallengeResults;
class CreativeAgent;
class CreativeLocalControls;
class CreativeRunner;
class HudCorner;
class PeoplePanel;

/// What lies over the building game: whose island it is or what the challenge is about, the kinds of blocks, who is here, and in the
/// end the results. It holds nothing of the game itself.
class CreativeHud final : public Component
{
public:
    CreativeHud(CreativeRunner& runner, Platform::App& app);
    ~CreativeHud() override;

    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    void BuildColumn();
    void BuildTouch();
    void FindControls();
    void ShowTitle();
    void ShowState();
    void OnResult(BuildResult result);

    CreativeRunner& _runner;
    Platform::App& _app;
    const std::shared_ptr<Element> _root = Platform::Ui::Column("hud");
    Ref<Label> _title, _phase, _role, _save, _count;
    Ref<Button> _peopleButton;

    std::unique_ptr<Platform::TouchControls> _touch;
    std::unique_ptr<HudCorner> _corner;
    std::unique_ptr<BlockPalette> _palette;
    std::unique_ptr<BuildTips> _tips;
    std::unique_ptr<PeoplePanel> _people;
    std::unique_ptr<ChallengeResults> _results;
    Ref<Element> _crosshair, _help;

    Ref<CreativeLocalControls> _controls;
    Subscription _answers;
    std::optional<BuildResult> _lastToast;
    double _lastToastAt = 0.0;
    double _nextTitle = 0.0, _nextState = 0.0;
    bool _taskTold = false;    ///< What the challenge wants built.
};

}
