#pragma once

namespace Zuvo
{

/// How often this program has asked for memory since it began.
int AllocationCount();

}
