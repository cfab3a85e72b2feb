#pragma once

#include "engine/ui/TextField.h"

namespace Zuvo::Platform
{

/// Enter in one of these fields does what the form's button does. On phones it still ends typing: there the typing bar leads on.
void EnterSends(std::initializer_list<TextField*> fields, const std::function<void()>& send);

}
