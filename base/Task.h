#pragma once

#include <boost/asio/awaitable.hpp>

namespace Zuvo
{

/// Work that waits: `Task<int> Load() { co_await Delay(1500ms); co_return 7; }`. It starts when awaited, resumes on the
/// thread it was started on, and outlives whoever started it: after each wait ask the `Ref` whether its owner still lives.
/// engine/world/Tasks.h starts one and has the things to wait for.
template <typename T = void>
using Task = boost::asio::awaitable<T>;

}
