#pragma once

#include <optional>
#include <string>
#include <vector>

namespace Zuvo
{

/// Android only: calls a static method of a class in phone/java, with the activity and these texts. Throws std::runtime_error with
/// what Java threw. Main thread only: on others Java doesn't find the app's classes.
void CallJava(const char* owner, const char* method, const std::vector<std::string>& texts = {});
/// The same for a method that returns a String. None for null.
std::optional<std::string> AskJava(const char* owner, const char* method, const std::vector<std::string>& texts = {});

}
