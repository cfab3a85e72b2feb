#pragma once
#define __ANDROID_API__ 26
