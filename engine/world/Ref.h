#pragma once

#include <cstdint>
#include <vector>

namespace Zuvo
{

/// What a Ref can point to. Main thread only, like everything in the world.
class Tracked
{
public:
    Tracked(const Tracked&) = delete;
    Tracked& operator=(const Tracked&) = delete;

protected:
    Tracked()
    {
        if (Free.empty())
        {
            _slot = static_cast<uint32_t>(Generations.size());
            Generations.push_back(0);
            return;
        }
        _slot = Free.back();
        Free.pop_back();
    }
    ~Tracked()
    {
        ++Generations[_slot];
        Free.push_back(_slot);
    }

private:
    template <typename T>
    friend class Ref;

    inline static std::vector<uint32_t> Generations;
    inline static std::vector<uint32_t> Free;

    uint32_t _slot;
};

/// Points to an object or component somebody else owns, and reads as absent once that is destroyed. Costs a compare to
/// test: keep it, copy it, and ask it again after every wait.
template <typename T>
class Ref
{
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : _target(target)
    {
        if (target)
        {
            _slot = Base(target)._slot;
            _generation = Tracked::Generations[_slot];
        }
    }
    Ref(T& target) : Ref(&target) {}
    template <typename Derived>
        requires std::is_convertible_v<Derived*, T*>
    Ref(const Ref<Derived>& other) : Ref(static_cast<T*>(other.Get()))
    {
    }

    T* Get() const { return _target && Tracked::Generations[_slot] == _generation ? _target : nullptr; }
    explicit operator bool() const { return Get() != nullptr; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    bool operator==(const Ref& other) const { return Get() == other.Get(); }
    bool operator==(const T* other) const { return Get() == other; }

private:
    static const Tracked& Base(const Tracked* target) { return *target; }

    T* _target = nullptr;
    uint32_t _slot = 0;
    uint32_t _generation = 0;
};

}
