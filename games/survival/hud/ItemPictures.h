#pragma once

#include "engine/ui/Element.h"
#include "games/survival/logic/items/ItemId.h"

/// Small pictures of what survivors carry. They need no words, which wouldn't fit.
namespace Zuvo::Games::Survival::ItemPictures
{

/// As large as its place; presses go to what lies below.
std::shared_ptr<Element> Make(Logic::ItemId item);

}
