#pragma once

namespace Zuvo
{

/// Tests wait for things to happen, not for time to pass; limits only end what never comes. They are so many times what an idle
/// machine needs, for this one may be busy with others, or slowed down by a sanitizer.
inline constexpr double Patience = 10.0;

}
