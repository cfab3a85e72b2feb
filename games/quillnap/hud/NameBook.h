#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>

namespace Zuvo::Games::Quillnap
{

class EggRunner;

/// The names of all who have been in the room: news often comes when the player it is about has just left.
class NameBook
{
public:
    /// Now and then.
    void Meet(const EggRunner& room);

    /// Empty for anyone who was never here.
    const std::string& Of(uint64_t agent) const;
    /// In the latest race, by their place.
    const std::string& OfFinisher(int place) const;

private:
    static constexpr int Places = 8;

    std::map<uint64_t, std::string> _names;
    std::array<uint64_t, Places> _finishers{};
    int _race = -1;
};

}
