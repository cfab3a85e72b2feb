#pragma once

#include "engine/web/Json.h"
#include "games/survival/logic/camp/CampSave.h"

namespace Zuvo::Games::Survival
{

/// A camp as the backend keeps it. What the text lacks reads as a new camp has it. Finished runs, difficulty and owner are the
/// backend's own: they are read, never written.
namespace CampJson
{

/// Throws JsonError for a document of another shape: nobody should play on from half a camp, and save that.
Logic::CampSave Parse(const JsonObject& document);
JsonObject ToJson(const Logic::CampSave& camp);

}

}
