#pragma once

#include <cstddef>
#include <malloc.h>
#if __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>
#endif

namespace engine
{

// Heap memory in use, in bytes, for tests that look for growth.
inline size_t HeapBytesInUse()
{
#if __has_feature(address_sanitizer)
    return __sanitizer_get_current_allocated_bytes();
#else
    return mallinfo2().uordblks;
#endif
}

} // namespace engine
