#pragma once

#include <concepts>
#include <cstddef>
#include <memory>
#include <type_traits>

namespace Zuvo::Games::Scp::Logic
{

/// "Does this door let things through?", asked by id. An empty one says yes to every door. It only refers to the function
/// that it is made from, so use it as a parameter and keep none.
class DoorTest
{
public:
    constexpr DoorTest() = default;
    constexpr DoorTest(std::nullptr_t) {}

    template <class F>
        requires(!std::same_as<std::remove_cvref_t<F>, DoorTest> && std::is_invocable_r_v<bool, const F&, int>)
    DoorTest(const F& open)
        : _context(std::addressof(open)), _ask([](const void* f, int door) -> bool { return (*static_cast<const F*>(f))(door); })
    {
    }

    bool operator()(int door) const { return _ask == nullptr || _ask(_context, door); }

private:
    const void* _context = nullptr;
    bool (*_ask)(const void*, int) = nullptr;
};

}
