#pragma once

#include <functional>
#include <memory>
#include <string>

#include "app/games/StagedPlay.h"

namespace Zuvo
{
class Element;
}

/// The stages of a game as buttons, to choose one.
namespace Zuvo::App::StageList
{

std::string Title(const Loc& loc, const StagedPlay& play);
/// Scrolls to the stage that comes next. `choose` hears what is tapped.
std::shared_ptr<Element> Build(App& app, const StagedPlay& play, std::function<void(int stage)> choose);

/// What makes a stage special, in a word; empty for most.
std::string Mark(const Loc& loc, const StagedPlay& play, int stage);
/// Over the block-crafting game's stages from `first` to `last`: which pickaxe they need and where they lie.
std::string GroupTitle(const Loc& loc, int first, int last);

}
