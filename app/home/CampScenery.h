#pragma once

namespace Zuvo
{
class Object;
}

namespace Zuvo::Shell::CampScenery
{

/// The clearing at night, with everything but its fire: below `place`, which stands at the world's origin. Sets the world's
/// light and fog as well.
void Build(Object& place);

}
