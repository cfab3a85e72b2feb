#include "platform/net/Roles.h"

int main(int count, char** arguments)
{
    Zuvo::Device::SetHeadless(true);
    return Zuvo::Platform::Testing::Main(count, arguments);
}
