#include "games/gloamforge/logic/stage/StageFeature.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

StageFeature::StageFeature(CraftStage& stage) : Stage(stage), Spec(stage.Spec), Gen(stage.Gen) {}

CellRule StageFeature::OffLava() const
{
    return [&stage = Stage](const Cell& c) { return stage.Walking.KeepsOutOfLava(c); };
}

CellRule StageFeature::InTheDark() const
{
    return
        [&stage = Stage](const Cell& c) { return stage.World().LitCell(c.Offset(0, 1, 0)) || stage.Walking.KeepsOutOfLava(c); };
}

}
