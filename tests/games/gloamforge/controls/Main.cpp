#include "platform/net/Roles.h"

int main(int count, char** arguments)
{
    return Zuvo::Platform::Testing::Main(count, arguments);
}
