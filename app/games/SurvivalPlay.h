#pragma once

#include "app/Names.h"
#include "games/survival/session/SurvivalPlay.h"

namespace Zuvo::App
{

namespace CampPlay = Games::Survival::CampPlay;
namespace ClassPlay = Games::Survival::ClassPlay;

}
